from ..steps import Game, Host, Phone, Run, Server

RUNS = [
    Run("npc", "npc-smoke", "NPC", 200, [Host(reaches="FRIDAY_GATHERING_VISIBLE")]),
    Run("npc-thirdperson", "npc-smoke", "NPC", 200,
        [Host(flags=("thirdperson-review",), reaches="NPC_RECOVERY")], gl=True),
    Run("npc-phone", "npc-smoke", "NPC", 200,
        [Server(), Phone("ANDROID_FRIDAY_COMPANIES", fixture="npc-fixture.json")]),
    Run("bus", "bus-smoke", "BUS", 150, gl=True, steps=[
        Server(),
        Game("client", reaches="BUSES_HIDDEN_ON_DISCONNECT")]),
    Run("bus-phone", "bus-smoke", "BUS", 150,
        [Server(), Phone("BUSES_HIDDEN_ON_DISCONNECT")], gl=True),
]
