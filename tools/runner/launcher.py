"""Tries ./play as its user would: with a second player, ended by Ctrl-C, killed, and started again.
Whenever somebody has joined, the account service dies."""
import os
import re
import signal
import socket
import sqlite3
import subprocess

from . import backend, isolation
from .paths import ROOT
from .process import LOG_TIME, Failure
from .stage import FATAL_LINE, GAME_PORT


def _joined(data, login):
    log = data / "logs" / f"{login}.game.log"
    return log.exists() and "ZOLVAN_CHUNK_LOADED" in log.read_text()


def _service():
    """The process that listens on the service's port."""
    listing = subprocess.check_output(
        [isolation.system_tool("ss"), "-Hltnp", f"sport = :{backend.PORT}"], text=True)
    found = re.search(r"pid=(\d+)", listing)
    return found and int(found[1])


def _kill_service(stage):
    killed = _service()
    os.kill(killed, signal.SIGKILL)
    stage.wait_for(lambda: _service() not in (None, killed), "the service to be started again", 20)


def _require_clean_logs(data):
    for log in (data / "logs").glob("*.log"):
        lines = LOG_TIME.sub("", log.read_text(errors="replace")).splitlines()
        for line in filter(FATAL_LINE.match, lines):
            raise Failure(f"{log.name}: {line}")


def _require_ports_free():
    for kind, port in ((socket.SOCK_STREAM, backend.PORT), (socket.SOCK_DGRAM, GAME_PORT)):
        with socket.socket(type=kind) as probe:
            probe.setsockopt(socket.SOL_SOCKET, socket.SO_REUSEADDR, kind == socket.SOCK_STREAM)
            try:
                probe.bind(("127.0.0.1", port))
            except OSError as error:
                raise Failure(f"./play left a process on port {port}") from error


def play_repeatedly(stage):
    stage.stop(stage.service)
    data = stage.folder / "home" / "data"

    def start(login):
        (data / "logs" / f"{login}.game.log").unlink(missing_ok=True)
        play = stage.start_tool(login, [ROOT / "play", login], "home")
        stage.wait_for(lambda: _joined(data, login), f"{login} to join")
        _kill_service(stage)
        return play

    def leave(play):
        stage.interrupt(play)
        _require_clean_logs(data)

    first, second = start("first"), start("second")
    leave(second)
    leave(first)
    _require_ports_free()
    stage.kill(start("first"))
    leave(start("first"))
    _require_ports_free()

    if not (data / "logs" / "server.log.last").exists():
        raise Failure("a new ./play did not keep the last one's logs")
    with sqlite3.connect(data / "world.db") as world:
        if world.execute("SELECT count(*) FROM accounts").fetchone() != (2,):
            raise Failure("a new ./play did not continue the last one's character")
