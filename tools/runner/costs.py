"""What each run costs, so that CTest can start the longest first and fill the machine evenly.

Most runs sleep, and many fit on one core. Every pass records its cost, and `tools/scenario --weigh`
copies those records into the table.
"""
import json
import resource
from pathlib import Path
from typing import NamedTuple

from .paths import BUILD

TABLE = Path(__file__).with_name("costs.txt")
CORE = 100
"""One core, in the unit of loads. ./test gives CTest this many slots for each core."""
HEADROOM = 1.5
"""A load is a mean: a run needs more while it starts, or takes a picture."""
LEAST_SHARE = 20


class Cost(NamedTuple):
    seconds: int
    load: int

    @property
    def share(self):
        """The slots that the run holds."""
        return max(round(self.load * HEADROOM), LEAST_SHARE)

    @property
    def urgency(self):
        """The highest start first. Once the small runs are under way, a wide one finds no room."""
        return round(self.seconds * max(self.share / CORE, 1))


def read_table():
    rows = (line.split() for line in TABLE.read_text().splitlines() if not line.startswith("#"))
    return {name: Cost(int(seconds), int(load)) for name, seconds, load in rows}


def of(runs):
    """Each run with its cost. One that was never weighed is taken to be long and busy."""
    table = read_table()
    return [(run, table.get(run.name, Cost(run.limit, CORE // 2))) for run in runs]


def record(run, seconds):
    """To be called when all of the run's processes have ended."""
    usages = map(resource.getrusage, (resource.RUSAGE_SELF, resource.RUSAGE_CHILDREN))
    busy = sum(usage.ru_utime + usage.ru_stime for usage in usages)
    cost = Cost(round(seconds), round(CORE * busy / seconds))
    _record_of(run).write_text(json.dumps(cost))
    return cost


def update_table(runs, weighed):
    """Takes the rows of the weighed runs from their records, and drops those of past runs."""
    table = read_table()
    for run in weighed:
        if _record_of(run).exists():
            table[run.name] = Cost(*json.loads(_record_of(run).read_text()))
    lines = ["# run, seconds, load in hundredths of a core. Written by tools/scenario --weigh."]
    lines += [f"{name:32}{table[name].seconds:5}{table[name].load:5}"
              for name in sorted(run.name for run in runs) if name in table]
    TABLE.write_text("\n".join(lines) + "\n")


def _record_of(run):
    return BUILD / "runs" / run.name / "cost.json"
