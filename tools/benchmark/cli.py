import argparse

from runner import isolation
from runner.process import Failure
from runner.stage import Stage
from runner.steps import Run

from . import client, server, service

LIMIT_SECONDS = 600

# Each group's function, and the probe that its games run: see src/scenarios/bench/.
GROUPS = {
    "idle": (server.idle, "server"),
    "load": (server.load, "crowd"),
    "service": (service.calls, None),
    "frame": (client.frame, "frame"),
    "streaming": (client.streaming, "streaming"),
    "memory": (client.memory, "streaming"),
    "drawing": (client.drawing, "frame"),
    "views": (client.views, "frame"),
}


def measure(group):
    """Prints the group's figures, and returns whether all of them were taken and met."""
    figures, probe = GROUPS[group]
    met = True
    with Stage(Run(f"bench-{group}", f"bench-{probe}", "BENCH", LIMIT_SECONDS, [])) as stage:
        try:
            stage.start_service()
            for figure in figures(stage):
                print(figure, flush=True)
                met &= not figure.missed
        except Failure as failure:
            print(f"FAILED {group}: {failure}\n  logs: {stage.folder}")
            return False
    return met


def main():
    parser = argparse.ArgumentParser(
        description="Prints the game's figures beside their limits, and fails when one is missed.")
    parser.add_argument("groups", nargs="*", metavar="GROUP",
                        help=f"{', '.join(GROUPS)}; all of them by default")
    groups = parser.parse_args().groups or list(GROUPS)
    if unknown := [group for group in groups if group not in GROUPS]:
        parser.error(f"no such group: {', '.join(unknown)}")
    if isolation.is_entered():
        return int(not measure(groups[0]))
    return int(any([isolation.run_isolated([group]) for group in groups]))
