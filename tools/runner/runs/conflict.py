from ..steps import Await, Game, Host, Run, Server

DUEL = ("combat-duel",)

RUNS = [
    Run("combat", "combat-smoke", "COMBAT", 210, [Server(), Game("client")]),
    Run("combat-duel", "combat-smoke", "COMBAT", 210,
        [Server(), Game("client", flags=DUEL), Game("android", flags=DUEL, launch=True)]),
    Run("health", "health-smoke", "HEALTH", 100,
        [Host(), Await("HEALTH_HOST_READY_UNCONSCIOUS"), Game("client")], room=True),
    Run("release-health", "release-health-smoke", "HEALTH", 100, room=True, steps=[
        Host(None, name="host", program="zolvan-server",
             env={"ZOLVAN_BACKEND_URL": lambda stage: stage.backend.url})]),
]
