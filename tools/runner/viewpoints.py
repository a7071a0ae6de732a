"""The views by which the city's looks and its drawing budgets are judged, all on a Saturday."""
from dataclasses import dataclass


@dataclass
class Viewpoint:
    name: str
    eye: tuple
    at: tuple
    hour: float = 14


VIEWPOINTS = [
    Viewpoint("plaza", (-9, 1.8, -62), (0, 17, 20)),
    Viewpoint("suyumbike", (52, 1.8, 238), (24, 22, 290)),
    Viewpoint("south_road", (4, 1.8, -122), (0, 3, -200)),
    Viewpoint("palace", (388, -12.2, 352), (425, 4, 285), hour=8.5),
    Viewpoint("embankment", (360, -12.2, 534), (460, -11, 540)),
    Viewpoint("bridge", (2476, 2.8, 840), (2460, 18, 938)),
    Viewpoint("baumana", (400, -12.2, -642.4), (470, -9, -700), hour=23),
    Viewpoint("profsoyuznaya", (283, -12.2, -436), (330, -12, -472), hour=22),
    Viewpoint("district", (2230, -12.2, 3772), (2255, -2, 3880)),
]
