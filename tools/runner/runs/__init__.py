"""The table of runs, one module for each group of smoke tests."""
from . import characters, city, conflict, economy, population, resilience, session, work, world

GROUPS = (session, world, city, population, characters, economy, conflict, work, resilience)
RUNS = {run.name: run for group in GROUPS for run in group.RUNS}
