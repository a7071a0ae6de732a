"""The release server, idle and under growing load."""
import statistics
import time

from runner import isolation
from runner.stage import GAME_PORT
from runner.steps import Game, Server

from . import meters
from .figure import Figure, reported

SETTLE_SECONDS = 3
SAMPLE_SECONDS = 15
TRAFFIC_SECONDS = 5
CROWDS = (1, 4, 16)
FULL = CROWDS[-1]
CARS = ("car-0", "city-fleet-Sedan1", "city-fleet-Sedan2", "city-fleet-Sedan3")


def idle(stage):
    start = time.monotonic()
    server = Server(program="zolvan-server")(stage)
    yield Figure("server_ready", time.monotonic() - start, "s", 2)
    stage.pause(SETTLE_SECONDS)
    yield Figure("server_idle_cpu", meters.cpu_percent(stage, server, SAMPLE_SECONDS), "%", 1)
    yield Figure("server_idle_memory", meters.resident_mib(server), "MiB")
    stage.stop(server)

    probe = Game("citizens", hosts=True, flags=["server"], program="zolvan-server")(stage)
    stage.await_verdict(probe)
    yield reported(probe, "server_citizens", "ms", 0.1)


def load(stage):
    server = Server(program="zolvan-server", arguments=["-zolvan-bench-server", "frames"])(stage)
    for size in CROWDS:
        while len(stage.games) < size:
            _add_player(stage)
        stage.pause(SETTLE_SECONDS)
        for name, value, unit, limit in _measure(stage, server):
            yield (Figure(name, value, unit, limit) if size == FULL
                   else Figure(f"{name}_{size}", value, unit))


def _add_player(stage):
    """Every fourth one drives."""
    drivers, place = divmod(len(stage.games), 4)
    player = stage.start_game(Game(
        CARS[drivers] if place == 3 else "walk", name=f"player{len(stage.games)}",
        env={"ZOLVAN_BENCH_NUMBER": len(stage.games) - drivers}, gives_verdict=False))
    stage.wait_for(lambda: player.find("^ZOLVAN_BENCH_MOVING"), f"{player.name} to move")


def _percentile_99(lines, marker):
    times = [float(word) for line in lines if line.startswith("ZOLVAN_BENCH_" + marker)
             for word in line.split()[1:]]
    return statistics.quantiles(times, n=100)[-1]


def _measure(stage, server):
    first_line = len(server.lines)
    yield "server_cpu", meters.cpu_percent(stage, server, SAMPLE_SECONDS), "%", 7
    lines = server.lines[first_line:]
    yield "server_memory", meters.resident_mib(server), "MiB", 45
    yield "server_frame_p99", _percentile_99(lines, "FRAME_MS"), "ms", 5
    yield "server_frame_cpu_p99", _percentile_99(lines, "CPU_MS"), "ms", None
    if isolation.is_private():
        yield "client_down", max(meters.udp_rates_from(GAME_PORT, TRAFFIC_SECONDS)) / 1000, "kB/s", 3
