from ..steps import Game, Host, Run, Server

RUNS = [
    Run("npc", "npc-smoke", "NPC", 200, [Host()]),
    Run("npc-thirdperson", "npc-smoke", "NPC", 200,
        [Host(flags=("thirdperson-review",))], gl=True),
    Run("npc-phone", "npc-smoke", "NPC", 200,
        [Server(), Game("android", fixture="npc-fixture.json")]),
    Run("bus", "bus-smoke", "BUS", 150, [Server(), Game("client")], gl=True),
]
