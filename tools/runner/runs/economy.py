from ..backend import newcomer
from ..steps import Await, Game, Host, Run, Server, Then


def wait_for_an_offline_sale(stage):
    """The first run ends soon after its first sale, and the next falls due a minute later."""
    stage.pause(60)


RUNS = [
    Run("courier", "courier-smoke", "COURIER", 130, room=True,
        steps=[Host(reaches="RECONNECT_NO_OLD_REWARD"), Await("COURIER_HOST_READY"), Game("client", reaches="RECONNECT_SINGLE_WALLET_EVENT")]),
    Run("inventory", "inventory-smoke", "INVENTORY", 100, room=True,
        steps=[Host(reaches="RECONNECTED_USE_ONCE"), Await("INVENTORY_HOST_READY"), Game("client", reaches="RECONNECT_PRIVACY")]),
    Run("business", "business-smoke", "BUSINESS", 240, steps=[
        Host(state=newcomer(), reaches="PENDING_CARGO_PAID_ONCE"), Then, wait_for_an_offline_sale, Host("reload", player="host", reaches="EXACT_OFFLINE_PAYOUT")]),
    Run("taxi", "taxi-smoke", "TAXI", 250, [Host(reaches="TELEPORT_CANNOT_COMPLETE_ORDER")]),
    Run("taxi-client", "taxi-smoke", "TAXI", 250, [Server(), Game("client", reaches="WALKING_RESTORED")]),
    Run("first-delivery", "public-first-delivery", "DELIVERY", 480,
        [Server(), Game(state=newcomer())]),
]
