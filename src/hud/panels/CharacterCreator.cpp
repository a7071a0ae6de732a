/*
 * Lets the player edit a draft of a character and hands it to the identity, which keeps the stored
 * profile. A choice changes the draft and then calls Refresh, which sets captions, locks and
 * summary from the draft, the identity and the deadline of a running submission. The identity's
 * change signal leads to the same Refresh. Opening loads a stored profile into the draft, while
 * Update offers the window once and ends a wait that has run out.
 */
#include "hud/panels/CharacterCreator.h"

#include "engine/core/Text.h"
#include "game/characters/appearance/CharacterLookCatalog.h"
#include "game/characters/appearance/CharacterLookPresentation.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkPlayer.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr Vec2 WindowSize{1180, 880};
constexpr double AnswerSeconds = 8;
constexpr const char* StartCaption = "Начать жизнь в городе 407";

} // namespace

using namespace UiKit;

// Without an identity the panel stays empty: no shortcut, window or subscription is made, and
// Update returns at once.
CharacterCreator::CharacterCreator(CompactCityHud& hud)
    : HudPanel(hud), identity(Own<NetworkIdentity>())
{
    if (!identity)
        return;
    AddMenuShortcut("Герой", [this] { Open(); });
    SceneObject& window = BuildWindow("CharacterCreator", WindowSize);
    Title(window, "ВАШ ГЕРОЙ В ZOLVAN", {0, 385}, {1080, 55}, 30);
    BuildPortrait(window);

    Label(window, "Имя и фамилия · 3–24 буквы", {210, 300}, {640, 36}, 22).color = UiTheme::Muted;
    name = InputField(window, "HeroName", {210, 244}, {630, 64}, 27, NetworkIdentity::LongestName);
    // The draft gets the name without outer spaces, while the field keeps what was typed. Refresh
    // then decides anew whether the draft can be submitted.
    name->Changed.Subscribe(*this, [this](const std::string& typed) {
        draft.name = Text::Trim(typed);
        Refresh();
    });

    appearanceTab = Button(window, "Внешность", {44, 165}, {296, 50}, [this] { ShowPage(false); });
    skillsTab = Button(window, "Навыки", {374, 165}, {296, 50}, [this] { ShowPage(true); });
    BuildAppearancePage(window);
    BuildSkillsPage(window);

    summary = Label(window, {}, {210, -262}, {650, 125}, 20);
    summary->color = UiTheme::Muted;
    // The summary can contain the player's own name, which has to appear as typed and not be read
    // as markup.
    summary->style.markup = false;
    confirm = Button(window, StartCaption, {210, -369}, {630, 62}, [this] { Submit(); });
    Select(*confirm, true);
    Button(window, "Позже / закрыть", {-355, -369}, {390, 62}, [this] { Close(); });

    identity->Changed.Subscribe(*this, &CharacterCreator::Refresh);
}

// Both pages fill the same area of the window, so exactly one of them may be active.
void CharacterCreator::ShowPage(bool skills)
{
    SetActive(appearancePage, !skills);
    SetActive(skillsPage, skills);
    Select(*appearanceTab, !skills);
    Select(*skillsTab, skills);
}

void CharacterCreator::Update(bool free)
{
    if (!identity)
        return;
    // Decided once, in the first frame in which the player is free and no modal is open. The flag
    // is set for an existing character too, so the window does not open by itself later.
    if (!offered && free && Player().IsOwner() && !Player().ModalOpen()) {
        offered = true;
        if (!identity->Created())
            Open();
    }
    // No end of the wait was seen in time, so the controls are unlocked for another try.
    if (pendingUntil && Clock::Unscaled() > *pendingUntil) {
        pendingUntil.reset();
        Refresh();
    }
}

void CharacterCreator::Refresh()
{
    // Once nothing can be customized any more there is no answer left to wait for. Any other
    // change, such as a new notice, leaves the wait running until its deadline.
    if (!identity->CanCustomize())
        pendingUntil.reset();
    for (int look = 0; look < CharacterDraft::LookCount; ++look) {
        lookButtons[look]->SetCaption(CharacterDraft::LookCaption(draft, look));
        lookButtons[look]->interactable = LookEditable();
    }
    for (int stat = 0; stat < CharacterDraft::StatCount; ++stat)
        statLabels[stat]->text = CharacterDraft::StatCaption(draft, stat);
    for (const auto& button : pointButtons)
        button->interactable = StatsEditable();
    name->interactable = StatsEditable();
    confirm->interactable = CanSubmit();
    confirm->SetCaption(ConfirmCaption());
    summary->text = Summary();
}

void CharacterCreator::OnOpened()
{
    // A stored profile replaces the draft, and with it choices that were not submitted. Without
    // one, the draft keeps what was chosen before the window was closed.
    if (const auto& profile = identity->Profile()) {
        draft = CharacterDraft::From(*profile);
        name->SetValue(profile->name);
    }
    pendingUntil.reset();
    ShowPage(false);
    if (portrait) {
        portrait->SetShown(true);
        portrait->Dress(draft);
    }
}

void CharacterCreator::OnClosed()
{
    if (portrait)
        portrait->SetShown(false);
}

// Without a look catalog and its preview the portrait stays unset and the rest of the window works
// without it, which is why each use of it is checked.
void CharacterCreator::BuildPortrait(SceneObject& window)
{
    const auto looks = OwnChild<CharacterLookPresentation>();
    if (!looks || !looks->catalog || !looks->catalog->preview)
        return;
    portrait.emplace(CreateWorldObject("CharacterPortrait"), looks->catalog);
    const Vec2 size{CharacterPortrait::Width, CharacterPortrait::Height};
    UiImage& picture = Fill(Box(window, "Portrait", {-355, 15}, size), Color::White, 16);
    picture.texture = portrait->Picture();
    picture.takesHits = false;
}

void CharacterCreator::BuildAppearancePage(SceneObject& window)
{
    appearancePage = Box(window, "AppearanceOptions", {}, WindowSize);
    for (int look = 0; look < CharacterDraft::LookCount; ++look) {
        // Two columns with rows 78 apart: look 5 goes to the right column, x 374, in the third
        // row, y 84 - 156 = -72.
        const Vec2 position{look % 2 == 0 ? 44 : 374, 84 - 78 * (look / 2)};
        UiButton& button = Button(
            appearancePage, fmt::format("AppearanceOption{}", look), position, {296, 66},
            [this, look] { CycleLook(look); }, Anchor::Center, 20);
        button.Background().color = UiTheme::Field;
        lookButtons.push_back(button);
    }
}

void CharacterCreator::BuildSkillsPage(SceneObject& window)
{
    skillsPage = Box(window, "StartingSkills", {}, WindowSize);
    // The labels are indexed by stat, but each stat adds two point buttons, minus before plus, so
    // those of stat 1 are at 2 and 3.
    for (int stat = 0; stat < CharacterDraft::StatCount; ++stat) {
        const float y = float(84 - 78 * stat);
        Inset(skillsPage, "Stat", {210, y}, {630, 66});
        statLabels.push_back(LeftLabel(skillsPage, {}, {140, y}, {440, 52}, 23));
        pointButtons.push_back(
            Button(skillsPage, "−", {412, y}, {60, 50}, [this, stat] { AdjustStat(stat, -1); }));
        pointButtons.push_back(
            Button(skillsPage, "+", {486, y}, {60, 50}, [this, stat] { AdjustStat(stat, 1); }));
    }
}

// Depends on the identity's permission and not on whether a character exists, so an existing one
// may still change its look.
bool CharacterCreator::LookEditable() const
{
    return identity->CanCustomize() && !pendingUntil;
}

// Stats, and the name field that shares this lock, are fixed as soon as the character exists.
bool CharacterCreator::StatsEditable() const
{
    return !identity->Created() && !pendingUntil;
}

bool CharacterCreator::CanSubmit() const
{
    return LookEditable() && NetworkIdentity::Valid(draft);
}

void CharacterCreator::CycleLook(int look)
{
    if (!LookEditable())
        return;
    CharacterDraft::CycleLook(draft, look);
    // Refresh does not touch the portrait, so a changed look has to be put on it here.
    if (portrait)
        portrait->Dress(draft);
    Refresh();
}

void CharacterCreator::AdjustStat(int stat, int amount)
{
    if (!StatsEditable())
        return;
    CharacterDraft::AdjustStat(draft, stat, amount);
    Refresh();
}

void CharacterCreator::Submit()
{
    if (!CanSubmit())
        return;
    // The deadline locks the whole form, so a second press fails CanSubmit. Sent at second 100,
    // the draft can be sent again once the clock has passed 108.
    pendingUntil = Clock::Unscaled() + AnswerSeconds;
    identity->Create(draft);
    Refresh();
}

// The running wait comes first, as it may concern a new character as well as an existing one.
std::string_view CharacterCreator::ConfirmCaption() const
{
    if (pendingUntil)
        return "Сохраняем…";
    if (!identity->CanCustomize())
        return "Персонаж сохранён";
    return identity->Created() ? "Сохранить внешность" : StartCaption;
}

// Has three forms: name and notice when nothing can be changed, the single update of the look for
// an existing character, and the points left for a new one.
std::string CharacterCreator::Summary() const
{
    if (!identity->CanCustomize())
        return fmt::format("{} · внешность сохранена на сервере\n{}", identity->DisplayName(),
                           identity->Notice());
    const std::string rules =
        identity->Created()
            ? "Внешность можно обновить один раз.\nИмя, деньги и навыки сохранятся."
            : fmt::format(
                  "Начальные навыки · осталось очков: {}.\nВнешность и имя выбираются один раз.",
                  CharacterDraft::PointsLeft(draft));
    return fmt::format("{}\nВсе три комплекта одежды бесплатны.\n{}", rules, identity->Notice());
}

} // namespace Zolvan
