from ..backend import newcomer
from ..steps import Await, Game, Host, Run, Server, Then


def wait_for_an_offline_sale(stage):
    """The first run ends soon after its first sale, and the next falls due a minute later."""
    stage.pause(60)


RUNS = [
    Run("courier", "courier-smoke", "COURIER", 130, room=True,
        steps=[Host(), Await("COURIER_HOST_READY"), Game("client")]),
    Run("inventory", "inventory-smoke", "INVENTORY", 100, room=True,
        steps=[Host(), Await("INVENTORY_HOST_READY"), Game("client")]),
    Run("business", "business-smoke", "BUSINESS", 240, steps=[
        Host(state=newcomer()), Then, wait_for_an_offline_sale, Host("reload", player="host")]),
    Run("taxi", "taxi-smoke", "TAXI", 250, [Host()]),
    Run("taxi-client", "taxi-smoke", "TAXI", 250, [Server(), Game("client")]),
    Run("first-delivery", "public-first-delivery", "DELIVERY", 480,
        [Server(), Game(state=newcomer())]),
]
