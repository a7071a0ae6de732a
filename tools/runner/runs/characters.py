from ..steps import Await, Game, Host, Run, Server, Then

RUNS = [
    Run("room", "room-smoke", "ROOM", 60, [Host(None, name="host")], room=True),
    Run("vehicle", "vehicle-smoke", "VEHICLE", 360,
        [Host(), Await("VEHICLE_HOST_SEATED"), Game("client")]),
    Run("vehicle-capture", "vehicle-smoke", "VEHICLE", 360, gl=True, steps=[
        Server(), Game("capture")]),
]
