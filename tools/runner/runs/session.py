from ..steps import Await, Game, Host, Run, Server, Then


def unused_ticket(stage):
    return stage.backend.ticket(stage.account("replay"))


RUNS = [
    Run("network", "smoke", "SMOKE", 90, [Host(), Await("SMOKE_HOST_READY"), Game("client")],
        room=True),
    Run("door", "door-smoke", "DOOR", 90, [Host(), Await("DOOR_HOST_READY_OPEN"), Game("client")],
        room=True),
    Run("persistence", "persistence-smoke", "PERSISTENCE", 75, room=True, steps=[
        Server(),
        Game("cancel"), Then,
        Game("reject"), Then,
        Game("replay", env={"ZOLVAN_TEST_TICKET": unused_ticket}), Then,
        Game("earn", launch=True), Then,
        Game("restore", player="earn", launch=True), Then,
        Game("fresh", launch=True)]),
]
