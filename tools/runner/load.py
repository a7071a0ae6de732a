"""Steers the twelve processes of the load test through their status and command files."""
import json

from .backend import newcomer
from .process import Failure
from .steps import Game

PORT = 7771
"""Not the game's own, which a test that ignored its port would use."""

NAMES = ["Алсу", "Булат", "Вера", "Гузель", "Дамир", "Ева", "Жанна", "Зуфар", "Ильнур", "Камиль"]
CLIENTS = [f"client{index}" for index in range(len(NAMES))]
REACHES = {"server": "SERVER_WORLD_READY", "client": "CONTRACT_SURVIVES_RECONNECT",
           "duplicate": "DUPLICATE_NEVER_SPAWNED"}


class Control:
    def __init__(self, stage):
        self.stage = stage
        self.folder = stage.folder / "control"
        self.folder.mkdir()
        self.last_command = 0

    def start(self, label, role, env=None, **options):
        env = {"ZOLVAN_SMOKE_PORT": PORT, "ZOLVAN_LOAD_DIR": self.folder,
               "ZOLVAN_LOAD_ID": label, **(env or {})}
        return Game(role, name=label, state=newcomer(), env=env, reaches=REACHES[role],
                    **options)(self.stage)

    def status(self, label):
        path = self.folder / f"{label}.status.json"
        return json.loads(path.read_text()) if path.exists() else {}

    def await_status(self, labels, **wanted):
        self.stage.wait_for(
            lambda: all(wanted.items() <= self.status(label).items() for label in labels),
            f"{wanted} from {', '.join(labels)}", 180)

    def command(self, labels, action, value=""):
        self.last_command += 1
        for label in labels:
            draft = self.folder / f"{label}.command.tmp"
            draft.write_text(json.dumps({"id": self.last_command, "action": action, "value": value}))
            draft.replace(self.folder / f"{label}.command.json")
        self.await_status(labels, command=self.last_command)


def steer_load_test(stage):
    control = Control(stage)
    control.start("server", "server", hosts=True)
    control.await_status(["server"], ready=True)
    for label, name in zip(CLIENTS, NAMES):
        control.start(label, "client", {"ZOLVAN_LOAD_NAME": name})
    control.await_status(CLIENTS, ready=True, players=len(CLIENTS), owners=1)
    control.await_status(["server"], authenticated=len(CLIENTS), players=len(CLIENTS))

    stage.await_verdict(control.start("duplicate", "duplicate", player=CLIENTS[0]))
    control.command(CLIENTS, "chat", "roll")
    control.command(CLIENTS, "verify-chat", "roll")
    control.command(CLIENTS, "move")
    control.command(CLIENTS, "work")
    control.command(CLIENTS, "reconnect")
    control.await_status(CLIENTS, players=len(CLIENTS), owners=1)
    control.command(CLIENTS, "stop")
    control.command(["server"], "stop")

    for label, name in zip(CLIENTS, NAMES):
        stored = stage.backend.load(stage.accounts[label])
        if (stored["profile"]["name"], stored["balance"]) != (name, 10000):
            raise Failure(f"{label} was not saved with its name and its one reward")
