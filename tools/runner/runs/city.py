"""Tours of the city by one player. Each is played once from a desktop and once as a phone."""
from ..steps import Await, Game, Host, Phone, Run, Server, keys, tap


def tour(name, limit, reaches, phone_reaches=None, gl=False, before=(Server(),), answers=None):
    flag, marker = f"{name}-smoke", name.upper()
    client = Game("client", reaches=reaches)
    phone = Phone(phone_reaches or reaches, answers=answers or {})
    return [Run(name, flag, marker, limit, [*before, client], gl=gl),
            Run(f"{name}-phone", flag, marker, limit, [*before, phone], gl=gl)]


CAR_ON_BRIDGE = [Host("server", flags=["server"], reaches="SERVER_BRIDGE_CAR_READY",
                      gives_verdict=False),
                 Await("MILLENNIUM_CHECK SERVER_BRIDGE_CAR_READY")]

CONVENIENCE_INPUT = {
    "CONVENIENCE_INPUT walk": keys("W 0.6"),
    "CONVENIENCE_INPUT camera": keys("Right 0.6"),
    "CONVENIENCE_INPUT journal": keys("K"),
    "CONVENIENCE_INPUT modal": keys("W 1.5"),
    "CONVENIENCE_INPUT drive": keys("W 1.5"),
    "CONVENIENCE_INPUT brake": keys("S 0.6"),
    r"CONVENIENCE_TAP (\d+) (\d+)": tap,
}

RUNS = [
    *tour("architecture", 180, "SIX_BUILDING_STYLES_STREAMED", "CAPTURE residential", gl=True),
    Run("world-presentation", "world-presentation-smoke", "PRESENTATION", 400,
        [Host(None, reaches="ALL_31_VEHICLES_SPAWNED")], gl=True),
    Run("world-presentation-phone", "world-presentation-client", "PRESENTATION", 400, gl=True,
        steps=[
        Server(),
        Game(phone=True, fixture="world-presentation-fixture.json", endpoints=True,
             reaches="ANDROID_MUTED")]),
    Run("districts", "districts-smoke", "DISTRICTS", 850, [Host(reaches="OLD_CENTRE_PRESERVED")]),
    Run("districts-client", "districts-smoke", "DISTRICTS", 850,
        [Server(), Game("client", reaches="OLD_CENTRE_PRESERVED")]),
    Run("districts-client-phone", "districts-smoke", "DISTRICTS", 850,
        [Server(), Phone("CHECK FIXTURE", fixture="districts-fixture.json")]),
    *tour("surface", 240, "WORLD_REMAINS_PLAYABLE"),
    *tour("dialogue", 240, "DISCONNECT_CLOSES_DIALOGUE"),
    *tour("crowd", 180, "MUSIC_CORNER", "CAPTURE street"),
    *tour("millennium", 360, "NO_ORPHAN_BRIDGE", "CAPTURE map", before=CAR_ON_BRIDGE),
    Run("palace", "palace-smoke", "PALACE", 540, [Host(reaches="COURIER_ROUTE_PRESERVED")]),
    Run("palace-client", "palace-smoke", "PALACE", 540,
        [Server(), Game("client", reaches="COURIER_ROUTE_PRESERVED")]),
    Run("palace-client-phone", "palace-smoke", "PALACE", 540,
        [Server(), Phone("COURIER_ROUTE_PRESERVED")]),
    *tour("baumana", 240, "DESTINATIONS_SURVIVE_UNLOAD"),
    *tour("convenience", 250, "CAR_ACCELERATES", "TOUCH_OPENS_JOURNAL_IN_CAR",
          before=[Server(), Await("REAL_WEATHER_UPDATED")], answers=CONVENIENCE_INPUT),
    *tour("kaban", 280, "JOURNAL_SURVIVES_UNLOAD", "CAPTURE map"),
    *tour("week", 420, "CALENDAR_RESET_ON_DISCONNECT"),
    *tour("suyumbike", 240, "TOWER_RELOADED_ONCE", gl=True),
    *tour("river", 180, "BOATS_HIDDEN_ON_DISCONNECT", "CAPTURE autumn", gl=True),
]
