"""Things that go wrong around a running game, and what the service must hold afterwards."""
import json
import os
import signal
import subprocess

from . import isolation
from .process import Failure
from .steps import Game, Server

OUTAGE_SECONDS = 40
FIRST_GOAL_REWARD = 10000
LOSS_PERCENT = {"udp": 20, "tcp": 10}
"""Of the game's datagrams, and of the calls to the service."""

# A connection's opening packets are spared: the system repeats those only after 1, 3 and 7 s, which
# would fail one sign-in in thirty by the dice alone.
LOSS_RULES = """
table inet lossy {{
    counter {protocol}_seen {{}}
    counter {protocol}_dropped {{}}
    chain {protocol}_input {{
        type filter hook input priority 0;
        meta l4proto != {protocol} accept
        tcp flags syn accept
        counter name {protocol}_seen
        numgen random mod 100 < {percent} counter name {protocol}_dropped drop
    }}
}}
"""


class Earner:
    """A player who has joined, and claims the first goal's reward on cue."""

    def __init__(self, stage, mode):
        self.stage = stage
        self.game = Game(mode)(stage)
        await_cue(stage, self.game, "earn")
        stage.await_saved(self.game.account)
        self.version = self.stored()["version"]

    def stored(self):
        return self.stage.backend.load(self.game.account)

    def earn(self):
        give_cue(self.stage, self.game, "earn")
        self.stage.wait_for(lambda: self.game.find("CHECK EARNED"), f"{self.game.name}'s reward")

    def await_save(self):
        self.stage.wait_for(lambda: self.stored()["version"] > self.version,
                            f"{self.game.name} to be saved", 60)

    def require_saved_once(self):
        stored = self.stored()
        require_reward(stored)
        if stored["version"] != self.version + 1:
            raise Failure(f"{self.game.name} was saved {stored['version'] - self.version} times")


def await_cue(stage, game, cue):
    stage.wait_for(lambda: game.find(f"AWAITS {cue}$"), f"{game.name} to be ready to {cue}")


def give_cue(stage, game, cue):
    await_cue(stage, game, cue)
    (game.folder / "data" / cue).touch()


def require_reward(stored):
    found = stored["balance"], stored.get("living", {}).get("goals")
    if found != (FIRST_GOAL_REWARD, 1):
        raise Failure(f"{stored['name']} is stored with the balance and goals {found}")


def outage(stage):
    leaver, stayer = Earner(stage, "leaving"), Earner(stage, "staying")
    stage.kill(stage.service)
    leaver.earn()
    stayer.earn()
    stage.await_verdict(leaver.game)
    stage.pause(OUTAGE_SECONDS)

    stage.start_service()
    leaver.await_save()
    stayer.await_save()
    stage.await_verdict(Game("returning", player="leaving")(stage))
    give_cue(stage, stayer.game, "leave")
    stage.await_verdict(stayer.game)
    stage.stop(stage.server)
    leaver.require_saved_once()
    stayer.require_saved_once()


def shutdown(stage):
    """A frozen service keeps the change unsaved for certain. Once it thaws, it also finds the
    attempt that timed out, so the same save reaches it twice."""
    player = Earner(stage, "evicted")
    os.kill(stage.service.pid, signal.SIGSTOP)
    player.earn()
    stage.await_line("ZOLVAN_SAVE_PENDING", by="server")

    stage.ask_to_quit(stage.server)
    stage.await_verdict(player.game)
    stage.pause(2)
    if stage.server.status is not None:
        raise Failure("the server quit with a change unsaved")
    os.kill(stage.service.pid, signal.SIGCONT)
    stage.await_clean_exit(stage.server)
    player.require_saved_once()


def shutdown_together(stage):
    """As when the computer is shut down."""
    player = Earner(stage, "evicted")
    player.earn()
    stage.ask_to_quit(stage.service)
    stage.ask_to_quit(stage.server)
    stage.await_verdict(player.game)
    stage.await_clean_exit(stage.server)
    stage.await_clean_exit(stage.service)
    stage.start_service()
    player.require_saved_once()


def shutdown_without_service(stage):
    player = Earner(stage, "evicted")
    stage.kill(stage.service)
    player.earn()
    stage.ask_to_quit(stage.server)
    stage.wait_for(lambda: stage.server.status is not None, "the server to give up", 90)
    if stage.server.status != 1:
        raise Failure(f"the server lost a change, and exited with status {stage.server.status}")


def lossy(stage):
    if not isolation.is_private():
        raise Failure("packets can be dropped only in a network of the run's own (unshare -rn)")
    nft = isolation.system_tool("nft")
    for protocol, percent in LOSS_PERCENT.items():
        rules = LOSS_RULES.format(protocol=protocol, percent=percent)
        subprocess.run([nft, "--file", "-"], input=rules, text=True, check=True)

    game = Game("lossy", reaches="RETURNED")(stage)
    await_cue(stage, game, "leave")
    stage.await_saved(game.account)
    give_cue(stage, game, "leave")
    stage.await_verdict(game)
    stage.stop(stage.server)
    require_reward(stage.backend.load(game.account))

    listing = json.loads(subprocess.check_output([nft, "--json", "list", "counters"]))["nftables"]
    packets = {row["counter"]["name"]: row["counter"]["packets"] for row in listing[1:]}
    for protocol in LOSS_PERCENT:
        dropped, seen = packets[f"{protocol}_dropped"], packets[f"{protocol}_seen"]
        print(f"lossy: {dropped} of {seen} {protocol} packets were dropped")
    if packets["udp_dropped"] * 100 < packets["udp_seen"] * LOSS_PERCENT["udp"] * 3 / 4:
        raise Failure("the network lost too few packets to prove anything")


def full_server(stage):
    Server(env={"ZOLVAN_MAX_PLAYERS": 1})(stage)
    holder = Earner(stage, "leaving")
    surplus = Game("surplus")(stage)
    await_cue(stage, surplus, "retry")
    holder.earn()
    stage.await_verdict(holder.game)
    holder.await_save()
    give_cue(stage, surplus, "retry")
