"""The words that the table of runs is written in.

A step is anything that can be called with the `Stage`, so a run that needs more than these steps
can put a function of its own among them.
"""
from dataclasses import dataclass, field
from typing import Optional

from .backend import hero


@dataclass
class Run:
    name: str
    flag: str
    """Without "-zolvan-"."""
    marker: str
    """The word of its verdict lines: ZOLVAN_<marker>_PASSED."""
    limit: int
    """Seconds that one process may take."""
    steps: list
    room: bool = False
    gl: bool = False
    same_day: bool = False
    """Held back when it could cross Moscow midnight."""
    env: dict = field(default_factory=dict)
    yields: bool = False
    """It would keep cores busy, so it runs at a lower priority than those that watch a clock."""


@dataclass
class Game:
    """Starts a process with the run's flag, and does not wait for it.

    Values in `env` may be functions of the stage.
    """
    mode: Optional[str] = None
    hosts: bool = False
    flags: tuple = ()
    reaches: Optional[str] = None
    """A check or marker that it must log, and would not if its mode word or a flag were mistyped."""
    name: Optional[str] = None
    """Of its log; the mode by default."""
    player: Optional[str] = None
    """Whose account and folders it uses; its own name by default."""
    state: dict = field(default_factory=hero)
    env: dict = field(default_factory=dict)
    launch: bool = False
    """Signed in through the launcher's hand-off."""
    fixture: Optional[str] = None
    """The name of a one-shot file with its login and password."""
    endpoints: bool = False
    phone: bool = False
    """The device query answers that it is a phone."""
    answers: dict = field(default_factory=dict)
    """Patterns of its log lines, each with a function from the match to input commands."""
    gl: Optional[bool] = None
    program: str = "zolvan"
    gives_verdict: bool = True

    def __call__(self, stage):
        return stage.start_game(self)


def Host(mode="host", **options):
    return Game(mode, hosts=True, **options)


def Phone(reaches, mode="android", **options):
    """Signed in by the launcher, unless it has a fixture."""
    return Game(mode, phone=True, launch="fixture" not in options, reaches=reaches, **options)


@dataclass
class Server:
    """Starts a plain dedicated server and waits until clients can join."""
    flags: tuple = ()
    arguments: tuple = ()
    """Passed on as they are."""
    env: dict = field(default_factory=dict)
    program: str = "zolvan"

    def __call__(self, stage):
        return stage.start_server(self)


@dataclass
class Await:
    """Waits for a new line with ZOLVAN_<marker>: see `Stage.await_line`."""
    marker: str
    by: Optional[str] = None
    """The name of the process that must log it; the one started last by default."""

    def __call__(self, stage):
        return stage.await_line("ZOLVAN_" + self.marker, self.by or stage.newest.name)


def Then(stage):
    """Waits until the newest game has passed and the service holds its last save."""
    stage.await_verdict(stage.games[-1])
    stage.await_released(stage.games[-1].account)


def preview(name):
    """A scene for a person to look at. It must get ready, stay up, and quit cleanly when asked."""
    marker = name.upper()
    return Run(f"{name}-preview", f"{name}-preview", marker, 60, room=True, steps=[
        Host(None, gives_verdict=False), Await(f"{marker}_PREVIEW_READY"),
        lambda stage: stage.pause(3)])


SCREEN = (1280, 720)


def screen_point(x, y):
    """From pixels with y from the top, as the game asks, to what its input script takes."""
    return f"{float(x) / SCREEN[0]:.5f} {1 - float(y) / SCREEN[1]:.5f}"


def tap(match):
    return ["tap " + screen_point(match[1], match[2])]


def keys(*commands):
    return lambda match: [f"key {command}" for command in commands]
