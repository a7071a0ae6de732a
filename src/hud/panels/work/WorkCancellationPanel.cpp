/*
 * Asks for confirmation before the active contract is dropped. Ask stores the contract's id and
 * opens the window, Refresh checks that this very contract is still active, and Confirm checks
 * once more before it sends the cancel request. If the contract ends or changes meanwhile, the
 * next refresh goes back through hud.OpenWork().
 */
#include "hud/panels/work/WorkCancellationPanel.h"

#include "game/economy/business/NetworkBusiness.h"
#include "game/economy/work/WorkRoutes.h"
#include "game/shared/Money.h"

namespace Zolvan {

WorkCancellationPanel::WorkCancellationPanel(CompactCityHud& hud)
    : WorkView(hud, "WorkCancellation", {980, 530})
{
    SceneObject& card = *View();
    UiKit::Title(card, "ОТКАЗАТЬСЯ ОТ КОНТРАКТА?", {0, 190}, {890, 60}, 28).color = {0.95f, 0.72f,
                                                                                     0.55f};
    text = UiKit::Label(card, {}, {0, 20}, {870, 225}, 23);
    UiKit::Button(card, "Продолжить работу", {-225, -185}, {420, 65}, [&hud] { hud.OpenWork(); });
    confirm = UiKit::Button(card, "Да, отказаться", {225, -185}, {420, 65}, [this] { Confirm(); });
    confirm->Background().color = UiTheme::Danger;
}

void WorkCancellationPanel::Ask()
{
    const WorkContract* contract = Business().ActiveWork();
    if (!contract || !ExchangeFree())
        return;
    // Keeps the id, not the pointer, so later checks can tell this contract from one that replaced
    // it.
    order = contract->id;
    text->text = fmt::format("{}\n\nНаграда {} монет не будет выдана.\n"
                             "Пройденные этапы этого заказа будут потеряны.\n"
                             "Уже заработанные монеты останутся у тебя.",
                             WorkRoutes::Name(contract), Money::Rubles(contract->reward));
    Open();
}

void WorkCancellationPanel::Refresh()
{
    confirm->interactable = ExchangeFree();
    if (!StillActive())
        hud.OpenWork();
}

bool WorkCancellationPanel::StillActive() const
{
    // The first test keeps ActiveWork() from being dereferenced without a contract.
    return Business().ContractActive() && Business().ActiveWork()->id == order;
}

void WorkCancellationPanel::Confirm()
{
    // The state may have changed since the last refresh set the button, so the conditions are
    // tested again.
    if (!IsOpen() || !ExchangeFree() || !StillActive())
        return;
    Request("cancel", order);
    hud.OpenWork();
}

} // namespace Zolvan
