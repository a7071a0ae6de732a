/*
 * Keeps the list of smoke tests and starts those that the command line asks for. FlaggedMode turns
 * the flags into a mode, or into nothing when the test is not wanted; StartFlagged then finds or
 * creates the object, attaches the script and calls Begin.
 */
#include "scenarios/harness/SmokeRegistry.h"

#include "engine/core/Application.h"
#include "engine/core/CommandLine.h"
#include "engine/scene/Objects.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "scenarios/harness/SmokeScript.h"

namespace Zolvan {
namespace {

struct Entry {
    SmokeSetup setup;
    SmokeRegistry::Attach attach;
};

std::vector<Entry>& Entries()
{
    // Created on first use, because tests add themselves during static initialisation, whose order
    // across source files is not fixed.
    static std::vector<Entry> entries;
    return entries;
}

/// The mode that the command line starts the test in; empty when it does not start it.
std::optional<std::string> FlaggedMode(const SmokeSetup& setup)
{
    const bool allowed = !setup.objectName.empty() || Application::IsDevelopmentBuild();
    const bool fallsBack = !setup.fallbackFlag.empty() && !CommandLine::Has(setup.flag);
    // The fallback counts only when the main flag is absent; with both given, the main one and the
    // word after it decide.
    const std::string& flag = fallsBack ? setup.fallbackFlag : setup.flag;
    if (allowed && CommandLine::Has(flag)) {
        const auto word = CommandLine::After(flag);
        if (word && setup.modeWord != ModeWord::None)
            return word;
        // A flag that lacks its required word does not start the test by itself; the flags below
        // still can.
        if (setup.modeWord != ModeWord::Required)
            return setup.defaultMode;
    }
    // The release flag alone works without regard to allowed.
    if ((allowed && std::ranges::any_of(setup.otherFlags, CommandLine::Has)) ||
        (!setup.releaseFlag.empty() && CommandLine::Has(setup.releaseFlag)))
        return setup.defaultMode;
    return std::nullopt;
}

} // namespace

bool SmokeRegistry::Add(SmokeSetup setup, Attach attach)
{
    Entries().push_back({std::move(setup), attach});
    return true;
}

void SmokeRegistry::StartFlagged()
{
    for (const auto& [setup, attach] : Entries()) {
        const auto mode = FlaggedMode(setup);
        if (!mode)
            continue;
        SceneObject& object = setup.objectName.empty()
                                  ? Objects::FindOnly<NetworkConnectionUI>().Object()
                                  : SceneObject::Create(setup.objectName);
        attach(object, *mode).Begin(setup, *mode);
    }
}

std::vector<std::string> SmokeRegistry::Flags()
{
    std::vector<std::string> flags;
    for (const Entry& entry : Entries()) {
        flags.push_back(entry.setup.flag);
        if (!entry.setup.fallbackFlag.empty())
            flags.push_back(entry.setup.fallbackFlag);
        if (!entry.setup.releaseFlag.empty())
            flags.push_back(entry.setup.releaseFlag);
        flags.insert(flags.end(), entry.setup.otherFlags.begin(), entry.setup.otherFlags.end());
    }
    std::ranges::sort(flags);
    return flags;
}

} // namespace Zolvan
