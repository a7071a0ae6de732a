/*
 * Settles which account service and game host this process uses, and which addresses are
 * acceptable at all. On creation each comes from the environment, or else from the build.
 * Development endpoints can replace both later, after checks that refuse the local machine. The
 * URLs handed out for calls carry no trailing slash.
 */
#include "game/session/backend/BackendSettings.h"

#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "engine/core/Text.h"
#include "engine/os/IpAddress.h"
#include "engine/os/Url.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr const char* BackendUrlVariable = "ZOLVAN_BACKEND_URL";
constexpr int LongestHostName = 253;
constexpr int LongestLabel = 63;

bool IsDnsLabel(const std::string& label)
{
    // Decoded first so that the limit of 63 counts characters and not bytes, which differ for
    // letters outside ASCII.
    const std::u32string characters = Text::Decode(label);
    const auto allowed = [](char32_t c) {
        return Text::IsLetterOrDigit(c) || c == U'-' || c == U'_';
    };
    return !characters.empty() && characters.size() <= LongestLabel &&
           Text::IsLetterOrDigit(characters.front()) && std::ranges::all_of(characters, allowed);
}

bool IsLoopbackHost(const std::string& host)
{
    const std::optional<IpAddress> address = IpAddress::Parse(host);
    return address ? address->IsLoopback() : Text::EqualsIgnoringCase(host, "localhost");
}

/// The paths of the calls begin with a slash of their own.
std::string WithoutTrailingSlash(const std::string& url)
{
    // A string of slashes alone finds nothing, and npos + 1 wraps to 0, which gives an empty
    // string.
    return url.substr(0, url.find_last_not_of('/') + 1);
}

} // namespace

std::string BackendSettings::DefaultBackendUrl()
{
    return WithoutTrailingSlash(Application::Build().backendUrl);
}

const std::string& BackendSettings::DefaultGameHost()
{
    return Application::Build().gameHost;
}

bool BackendSettings::CanRunServer()
{
    return Application::Build().mayServe;
}

std::string BackendSettings::ServerCredential()
{
    // A build that may not serve gets an empty credential whatever the environment holds, and
    // BackendHttp then answers server calls with 401 without sending them.
    return CanRunServer() ? Environment::Get("GAME_SERVER_CREDENTIAL").value_or("") : "";
}

bool BackendSettings::AllowedUrl(const std::string& url)
{
    const std::optional<Url> parsed = Url::Parse(url);
    if (!parsed || parsed->hasUserInfo)
        return false;
    if (parsed->scheme == "https")
        return true;

    const std::optional<IpAddress> address = IpAddress::Parse(parsed->host);
    // Plain http needs a literal loopback or private IPv4 address. A host name does not qualify,
    // not even localhost.
    return parsed->scheme == "http" && address && (address->IsLoopback() || address->IsPrivateV4());
}

bool BackendSettings::ValidGameHost(const std::string& host)
{
    if (Text::Length(host) > LongestHostName)
        return false;
    // Anything that parses as an address is decided here and never tried as a name, so IPv6 is
    // refused.
    if (const std::optional<IpAddress> address = IpAddress::Parse(host))
        return address->isV4 && host != "0.0.0.0" && host != "255.255.255.255";
    if (host == "localhost")
        return true;

    std::vector<std::string> labels = Text::Split(host, '.');
    const bool dotted = labels.size() > 1;
    // A closing dot leaves an empty last label, which would fail the check below.
    if (host.ends_with('.'))
        labels.pop_back();
    return dotted && std::ranges::all_of(labels, IsDnsLabel);
}

std::string BackendSettings::ServerUrl() const
{
    // The environment is read at each call and wins over backendUrl, even after development
    // endpoints were set.
    return WithoutTrailingSlash(Environment::Get(BackendUrlVariable).value_or(backendUrl));
}

std::string BackendSettings::CharacterStateUrl(const std::string& characterId) const
{
    return ServerUrl() + "/internal/characters/" + characterId + "/state";
}

bool BackendSettings::SetDevelopmentEndpoints(const std::string& backend, const std::string& game)
{
    // The order matters: AllowedUrl has shown that the URL parses before the result is
    // dereferenced.
    if (!AllowedUrl(backend) || IsLoopbackHost(Url::Parse(backend)->host))
        return false;
    if (!ValidGameHost(game) || game == "127.0.0.1" || game == "localhost")
        return false;

    // Both values are checked before either is stored, so a refusal leaves the old pair whole.
    backendUrl = WithoutTrailingSlash(backend);
    gameHost = game;
    return true;
}

void BackendSettings::OnCreated()
{
    backendUrl =
        WithoutTrailingSlash(Environment::Get(BackendUrlVariable).value_or(DefaultBackendUrl()));
    gameHost = Environment::Get("ZOLVAN_GAME_HOST").value_or(DefaultGameHost());
}

} // namespace Zolvan
