/*
 * Shows the character's growth on two pages of one window and sends the player on to where the
 * chosen goals are advanced. ShowPage activates one page and Refresh then redraws only that one.
 * From the path page, FollowPersonalPath leads to the skills, to the work panel or to a gym on the
 * map.
 */
#include "hud/panels/DevelopmentPanel.h"

#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/progression/NetworkProgression.h"
#include "hud/cards/PersonalJourney.h"
#include "hud/cards/PlaceRouter.h"

namespace Zolvan {

using namespace UiKit;

DevelopmentPanel::DevelopmentPanel(CompactCityHud& hud) : HudPanel(hud)
{
    AddMenuShortcut("Развитие", [this] { Open(); });
    // Without progression the shortcut is still added, but there is no window and both pages stay
    // empty. ShowPage relies on this when it returns early without a view.
    const auto progression = Own<NetworkProgression>();
    if (!progression)
        return;
    SceneObject& window = BuildWindow("Development", {1000, 940});
    title = Title(window, "Развитие персонажа", {0, 418}, {870, 55}, 30);
    pathTab = Button(window, "Личный путь", {-230, 350}, {440, 56}, [this] { ShowPage(false); });
    skillsTab = Button(window, "Навыки", {230, 350}, {440, 56}, [this] { ShowPage(true); });
    skills.emplace(Cover(window, "Skills").Object(), *progression);
    path.emplace(Cover(window, "PersonalPath").Object(), *progression, *hud.Find<PersonalJourney>(),
                 [this] { FollowPersonalPath(); });
    Button(window, "Закрыть", {0, -433}, {320, 50}, [this] { Close(); });
}

void DevelopmentPanel::ShowPage(bool showSkills)
{
    if (!View())
        return;
    skills->Page().SetActive(showSkills);
    path->Page().SetActive(!showSkills);
    Select(*skillsTab, showSkills);
    Select(*pathTab, !showSkills);
    title->text = showSkills ? "РАЗВИТИЕ / НАВЫКИ" : "РАЗВИТИЕ / ЛИЧНЫЙ ПУТЬ";
    Refresh();
}

void DevelopmentPanel::OpenOnGoal(int goal)
{
    // Selected before opening, so that the path page is first drawn with the right group.
    if (path)
        path->SelectGroupOf(goal);
    Open();
}

void DevelopmentPanel::Refresh()
{
    if (skills->Page().ActiveSelf())
        skills->Refresh();
    else
        path->Refresh();
}

void DevelopmentPanel::FollowPersonalPath()
{
    // City goals are advanced through skills, so they only turn the page. The other groups lead
    // out of this panel.
    switch (path->SelectedGroup()) {
    case PersonalPathPage::Group::City:
        return ShowPage(true);
    case PersonalPathPage::Group::Career:
        return hud.OpenWork();
    case PersonalPathPage::Group::Boxing:
        return RouteToGym(true);
    case PersonalPathPage::Group::Shooting:
        return RouteToGym(false);
    }
}

void DevelopmentPanel::RouteToGym(bool boxing)
{
    const auto lifestyle = Own<NetworkLifestyle>();
    if (!lifestyle || !lifestyle->catalog)
        return;
    const CityVenue* current = lifestyle->Current();
    // In a gym the mark goes to the training spot inside it; from anywhere else it goes to the
    // entrance of the nearest gym.
    const bool inGym = current && current->kind == VenueKind::Gym;
    const CityVenue* gym = inGym ? current : hud.Find<PlaceRouter>()->NearestVenue(VenueKind::Gym);
    if (!gym)
        return;

    // One object is made on first use and moved for later routes, so that choosing another goal
    // adds no second destination.
    if (!destination)
        destination = CreateWorldObject("PersonalJourneyDestination");
    const auto spot = boxing ? NetworkProgression::BoxingSpot : NetworkProgression::ShootingSpot;
    destination->SetPosition(inGym ? spot(*gym) : gym->entrance);
    ShowOnMap(*destination, boxing ? "Бокс · спортзал" : "Тир · спортзал");
}

} // namespace Zolvan
