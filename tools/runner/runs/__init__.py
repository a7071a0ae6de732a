"""The table of runs, one module for each group of smoke tests."""
from . import characters, city, conflict, economy, population, resilience, session, world

RUNS = {run.name: run for group in (session, world, city, population, characters, economy, conflict, resilience)
        for run in group.RUNS}
