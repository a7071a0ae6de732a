from .. import faults, sanitized
from ..steps import Run, Server


def resilience_run(name, *steps):
    return Run(name, "resilience-smoke", "RESILIENCE", 300, list(steps))


def sanitized_run(name, step):
    """It starts no game, so it has neither flag nor marker."""
    return Run(name, flag="", marker="", limit=1800, steps=[step], yields=True)


RUNS = [
    resilience_run("outage", Server(), faults.outage),
    resilience_run("shutdown", Server(), faults.shutdown),
    resilience_run("shutdown-unsaved", Server(), faults.shutdown_without_service),
    resilience_run("lossy", Server(), faults.lossy),
    resilience_run("full-server", faults.full_server),
    sanitized_run("hostile", sanitized.fuzz),
    sanitized_run("sanitizers", sanitized.foundation_tests),
]
