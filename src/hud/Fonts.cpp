#include "hud/Fonts.h"

#include "engine/core/Text.h"
#include "engine/ui/text/Font.h"
#include "hud/HudFontRefresh.h"

namespace Zolvan {
namespace {

/// Every character of the game's own texts.
std::string InterfaceCharacters()
{
    std::string characters = "ЁёӘәӨөҮүҖҗҢңҺһ\u00A0₽·•…«»—–−×→←↑↓›►▼○✓≠°№";
    for (const auto& [first, last] : {std::pair(U' ', U'~'), std::pair(U'А', U'я')})
        for (char32_t character = first; character <= last; ++character)
            Text::Append(characters, character);
    return characters;
}

} // namespace

void AddHudFontRefresh(SceneObject& object)
{
    HudFontRefresh& refresh = object.Add<HudFontRefresh>();
    refresh.interfaceFont = std::make_shared<Font>("Interface", InterfaceCharacters());
    // Players may type anything, so what is drawn comes from the font that takes in any character.
    refresh.displayFont = Font::Default();
}

} // namespace Zolvan
