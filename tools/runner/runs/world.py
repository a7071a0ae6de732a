from ..backend import hero, item
from ..steps import Await, Game, Host, Phone, Run, Server

MEDKIT = 1
SAVER = hero(balance=50_000, items=[item(MEDKIT)])

RUNS = [
    Run("stream", "stream-smoke", "STREAM", 300, [
        Host(reaches="HOST_RECONNECTED"), Await("STREAM_HOST_READY"),
        Game("client", state=SAVER, reaches="RECONNECT_SAFE_SPAWN")]),
    Run("stream-phone", "stream-smoke", "STREAM", 300, [Server(), Phone("RECONNECT_SAFE_SPAWN")]),
    Run("stream-capture", "stream-smoke", "STREAM", 300, gl=True, steps=[
        Server(),
        Game("capture", reaches="CAPTURE road")]),
    Run("stream-failure", "stream-smoke", "STREAM", 300, [
        Server(),
        Game("failure", env={"ZOLVAN_FAIL_CHUNK": "Chunk_Background"}, reaches="STREAM_FALLBACK")]),
    Run("world", "world-smoke", "WORLD", 240, [
        Host(state=SAVER, reaches="LATE_RECONNECT"), Await("WORLD_HOST_READY"),
        Game("client", state=SAVER, reaches="RECONNECT_SINGLE_CAMERA")]),
    Run("world-phone", "world-smoke", "WORLD", 240, [Server(), Phone("android_plaza")]),
    Run("world-room", "world-smoke", "WORLD", 240, room=True, steps=[
        Server(),
        Game("room", reaches="SERVER_SELECTED_STARTER_ROOM")]),
    Run("world-capture", "world-smoke", "WORLD", 240, gl=True, steps=[
        Server(),
        Game("capture", state=SAVER, reaches="04-kremlin-territory")]),
    Run("world-lod", "world-smoke", "WORLD", 240, gl=True, steps=[
        Server(),
        Game("lod", state=SAVER, reaches="WORLD_LOD_VIEW")]),
    Run("climate", "climate-smoke", "CLIMATE", 180, gl=True, steps=[
        Server(),
        Game("client", reaches="CLIMATE_CLEANUP")]),
    Run("climate-phone", "climate-smoke", "CLIMATE", 180,
        [Server(), Phone("CLIMATE_CLEANUP")], gl=True),
]
