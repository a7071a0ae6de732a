"""The eight views by which the city's looks and its drawing budgets are judged."""
from dataclasses import dataclass


@dataclass
class Viewpoint:
    name: str
    eye: tuple
    at: tuple
    hour: float = 14


VIEWPOINTS = [
    Viewpoint("plaza", (0, 1.8, -70), (0, 18, 10)),
    Viewpoint("suyumbike", (64, 1.8, 230), (24, 24, 290)),
    Viewpoint("south_road", (4, 1.8, -122), (0, 3, -200)),
    Viewpoint("palace", (361, -12.2, 346), (425, 6, 267)),
    Viewpoint("embankment", (360, -12.2, 534), (460, -11, 540)),
    Viewpoint("bridge", (2476, 2.8, 840), (2460, 18, 938)),
    Viewpoint("baumana", (400, -12.2, -642.4), (470, -9, -700), hour=23),
    Viewpoint("district", (2725, -12.2, -2425), (2725, -8, -2325)),
]
