from dataclasses import dataclass
from typing import Optional

from runner.process import Failure

DECIMALS = {"s": 2, "ms": 2, "%": 2, "kB/s": 2, "kB": 1, "MiB": 1, "triangles": 0, "calls": 0}


@dataclass
class Figure:
    name: str
    value: float
    unit: str
    limit: Optional[float] = None

    @property
    def missed(self):
        return self.limit is not None and self.value > self.limit

    def __str__(self):
        limit = "" if self.limit is None else f"at most {self.limit:g}"
        return (f"{self.name:<34} {self.value:>9.{DECIMALS[self.unit]}f} {self.unit:<10} "
                f"{limit:<15} {'MISSED' if self.missed else ''}").rstrip()


def reported(process, name, unit, limit=None):
    """A figure that the probe in that process has logged."""
    match = process.find(rf"^ZOLVAN_BENCH_FIGURE {name} (\S+)")
    if not match:
        raise Failure(f"{process.name} did not report {name}")
    return Figure(name, float(match[1]), unit, limit)
