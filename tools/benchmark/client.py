"""One client beside a release server. Its probe does the measuring."""
import json
from dataclasses import asdict

from runner.steps import Game, Server
from runner.viewpoints import VIEWPOINTS

from .figure import reported


def _play(stage, mode, **options):
    Server(program="zolvan-server")(stage)
    client = Game(mode, **options)(stage)
    stage.await_verdict(client)
    return client


def frame(stage):
    client = _play(stage, "frame", gl=True)
    yield reported(client, "join", "s", 2)
    yield reported(client, "client_frame", "ms", 4)
    yield reported(client, "client_frame_allocation", "kB")
    yield reported(client, "hud_frame", "ms", 1)
    yield reported(client, "citizens_100", "ms", 2)
    yield reported(client, "prepare_2000", "ms", 2)


def views(stage):
    viewpoints = json.dumps([asdict(view) for view in VIEWPOINTS])
    client = _play(stage, "views", gl=True, env={"ZOLVAN_BENCH_VIEWPOINTS": viewpoints})
    for view in VIEWPOINTS:
        yield reported(client, f"{view.name}_performance_triangles", "triangles", 150_000)
        yield reported(client, f"{view.name}_performance_draws", "calls", 300)
        yield reported(client, f"{view.name}_beautiful_triangles", "triangles", 500_000)
        yield reported(client, f"{view.name}_beautiful_draws", "calls")


def drawing(stage):
    # With shaders from the driver's cache the same frame costs 8 % more.
    client = _play(stage, "drawing", gl=True,
                   env={"ZOLVAN_DRAW": "small", "LIBGL_ALWAYS_SOFTWARE": 1,
                        "MESA_SHADER_CACHE_DISABLE": "true"})
    yield reported(client, "plaza_drawing", "ms")
    yield reported(client, "club_drawing", "ms", 60)


def streaming(stage):
    client = _play(stage, "time", gl=True)
    yield reported(client, "tile_build", "ms", 100)
    yield reported(client, "teleport", "s", 2)
    yield reported(client, "stream_frame", "ms", 4)


def memory(stage):
    client = _play(stage, "memory")
    yield reported(client, "client_memory", "MiB", 200)
    yield reported(client, "client_memory_growth", "MiB", 1)
    yield reported(client, "client_heap_growth", "MiB", 0.1)
