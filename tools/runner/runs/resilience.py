from .. import faults, sanitized
from ..steps import Game, Run, Server, Then


def resilience_run(name, *steps):
    return Run(name, "resilience-smoke", "RESILIENCE", 300, list(steps))


def sanitized_run(name, step):
    """It starts no game, so it has neither flag nor marker."""
    return Run(name, flag="", marker="", limit=1800, steps=[step], yields=True)


def joins(host, mode="stroll", reaches="WALKED"):
    return Game(mode, name=host, env={"ZOLVAN_GAME_HOST": host}, reaches=reaches)


RUNS = [
    resilience_run("outage", Server(), faults.outage),
    resilience_run("shutdown", Server(), faults.shutdown),
    resilience_run("shutdown-together", Server(), faults.shutdown_together),
    resilience_run("shutdown-unsaved", Server(), faults.shutdown_without_service),
    resilience_run("lossy", Server(), faults.lossy),
    resilience_run("full-server", faults.full_server),
    # The server also gets the room's flag, over which this one wins.
    Run("legacy-map", "joining-smoke", "JOINING", 120, room=True,
        steps=[Server(flags=["legacy-map"]), Game("legacy", reaches="ON_LEGACY_MAP")]),
    # The game knows "localhost" itself. It takes "127.1" for a name, and asks the system.
    Run("host-name", "joining-smoke", "JOINING", 120, room=True, steps=[
        Server(), joins("localhost"), Then, joins("127.1"), Then,
        joins("nowhere.invalid", "lost", "TOLD_ON_LOGIN_PANEL")]),
    sanitized_run("hostile", sanitized.fuzz),
    sanitized_run("sanitizers", sanitized.foundation_tests),
]
