"""The table of runs, one module for each group of smoke tests."""
from . import characters, conflict, economy, population, resilience, session, world

RUNS = {run.name: run for group in (session, world, population, characters, economy, conflict, resilience)
        for run in group.RUNS}
