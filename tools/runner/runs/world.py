from ..backend import hero, item
from ..steps import Await, Game, Host, Run, Server

MEDKIT = 1
SAVER = hero(balance=50_000, items=[item(MEDKIT)])

RUNS = [
    Run("stream", "stream-smoke", "STREAM", 300,
        [Host(), Await("STREAM_HOST_READY"), Game("client", state=SAVER)]),
    Run("stream-capture", "stream-smoke", "STREAM", 300, [Server(), Game("capture")], gl=True),
    Run("stream-failure", "stream-smoke", "STREAM", 300,
        [Server(), Game("failure", env={"ZOLVAN_FAIL_CHUNK": "Chunk_Background"})]),
    Run("world", "world-smoke", "WORLD", 240,
        [Host(state=SAVER), Await("WORLD_HOST_READY"), Game("client", state=SAVER)]),
    Run("world-room", "world-smoke", "WORLD", 240, [Server(), Game("room")], room=True),
    Run("world-capture", "world-smoke", "WORLD", 240, [Server(), Game("capture", state=SAVER)],
        gl=True),
    Run("world-lod", "world-smoke", "WORLD", 240, [Server(), Game("lod", state=SAVER)], gl=True),
    Run("climate", "climate-smoke", "CLIMATE", 180, [Server(), Game("client")], gl=True),
]
