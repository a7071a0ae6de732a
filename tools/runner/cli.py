import argparse
import fcntl
import os
import time
from dataclasses import replace

from . import costs, forecast, isolation
from .paths import BUILD
from .process import Failure
from .runs import RUNS
from .stage import GRACE_SECONDS, Stage

YIELDING_NICENESS = 10
START_SPACING_SECONDS = 1


def hold_back_from_midnight(run):
    left = forecast.DAY - forecast.seconds_into_moscow_day(time.time())
    if run.same_day and left < run.limit + 3 * GRACE_SECONDS:
        print(f"{run.name}: waiting {left:.0f} s for Moscow midnight to pass", flush=True)
        time.sleep(left + 2)


def take_turn_to_start():
    """A run is busiest while it loads the city and hashes its passwords. Dozens doing so at once
    would outlast the 8 s that a game gives its sign-in."""
    with open(BUILD / "start.lock", "w") as turn:
        fcntl.flock(turn, fcntl.LOCK_EX)
        time.sleep(START_SPACING_SECONDS)


def play(run):
    hold_back_from_midnight(run)
    take_turn_to_start()
    if run.yields:
        os.nice(YIELDING_NICENESS)
    started = time.monotonic()
    with Stage(run) as stage:
        try:
            stage.play()
        except Failure as failure:
            print(f"FAILED {run.name}: {failure}\n  logs and pictures: {stage.folder}")
            return 1
    cost = costs.record(run, time.monotonic() - started)
    print(f"passed {run.name} in {cost.seconds} s, on {cost.load / costs.CORE:.2f} cores")
    return 0


def main():
    parser = argparse.ArgumentParser(description="Plays the game's built-in smoke tests.")
    parser.add_argument("names", nargs="*", metavar="NAME")
    parser.add_argument("--list", action="store_true", help="print the runs, one name a line")
    parser.add_argument("--ctest", action="store_true", help="print the runs as a CTest file")
    parser.add_argument("--pictures", action="store_true",
                        help="let the players draw, also in a run that needs no graphics")
    parser.add_argument("--weigh", action="store_true",
                        help="copy what the latest passes of those runs, or of all, cost into"
                             f" {costs.TABLE.name}")
    arguments = parser.parse_args()

    if arguments.list:
        print(*RUNS, sep="\n")
        return 0
    if arguments.ctest:
        for run, cost in costs.of(RUNS.values()):
            print(f'add_test({run.name} "${{ScenarioTool}}" {run.name})\n'
                  f"set_tests_properties({run.name} PROPERTIES LABELS scenario TIMEOUT 3600"
                  f" PROCESSORS {cost.share} COST {cost.urgency})")
        return 0

    unknown = [name for name in arguments.names if name not in RUNS]
    if unknown:
        parser.error(f"no such run: {', '.join(unknown)}")
    if arguments.weigh:
        costs.update_table(RUNS.values(), [RUNS[name] for name in arguments.names or RUNS])
        return 0
    if not arguments.names:
        parser.error("name a run; see --list")
    if isolation.is_entered():
        run = RUNS[arguments.names[0]]
        return play(replace(run, name=run.name + "-pictures", gl=True) if arguments.pictures else run)
    options = ["--pictures"] if arguments.pictures else []
    return int(any([isolation.run_isolated([*options, name]) for name in arguments.names]))
