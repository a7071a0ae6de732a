"""The runs that use the build under ASan and UBSan. Only they pay for building it."""
import os
import re
import subprocess

from .paths import ROOT
from .process import Failure

BUILD = ROOT / "build-sanitize"
FINDINGS = ROOT / "tests" / "hostile" / "findings"
FUZZ_SECONDS = int(os.environ.get("ZOLVAN_FUZZ_SECONDS", 90))
FUZZER_OPTIONS = [
    f"-max_total_time={FUZZ_SECONDS}", "-timeout=120", "-max_len=2048", "-print_final_stats=1",
    "-close_fd_mask=1",  # The game's own log.
    "-detect_leaks=0",  # After each input, that is; leaks are still reported at the end.
    "-entropic=0",  # With a whole city's features, its book-keeping takes longer than the game.
]


def build(target):
    if subprocess.call([ROOT / "tools" / "prepare", target],
                       env={**os.environ, "PRESET": "sanitize"}):
        raise Failure(f"{target} does not build")
    return BUILD / "bin" / target


def execute(stage, command, **settings):
    """Returns the program's output, which is also its log."""
    log = stage.folder / f"{command[0].name}.log"
    env = {**os.environ, "UBSAN_OPTIONS": "print_stacktrace=1",
           "ZOLVAN_DATA_DIR": stage.folder / "data", **settings}
    with open(log, "wb") as output:
        status = subprocess.call(command, cwd=stage.folder, env=env, stdout=output, stderr=output)
    text = log.read_text(errors="replace")
    if status != 0:
        reasons = re.findall(r"^(?:ZOLVAN_HOSTILE_FAULT|SUMMARY:|\[  FAILED  \]).*", text, re.M)
        raise Failure("\n    | ".join([f"{command[0].name} exited with status {status}", *reasons]))
    return text


def foundation_tests(stage):
    execute(stage, [build("foundation-tests")])


def calls_in_the_source():
    """Counted apart from the fuzzer, which can only know the calls of objects that it meets."""
    return sum(len(re.findall(r"^\s*(?:Open)?ServerCall<", header.read_text(), re.M))
               for header in (ROOT / "src" / "game").rglob("*.h"))


def fuzz(stage):
    """An input that finds a fault is left in the run's folder. Once the fault is mended it belongs
    in tests/hostile/findings, which every run replays."""
    corpus = stage.folder / "corpus"
    corpus.mkdir()
    findings = [FINDINGS] if FINDINGS.exists() else []
    log = execute(stage, [build("hostile-fuzzer"), *FUZZER_OPTIONS, corpus, *findings],
                  ZOLVAN_HOSTILE_SEEDS=corpus)

    declared, reached = (set(re.findall(f"^ZOLVAN_HOSTILE_{word} (.*)", log, re.M))
                         for word in ("DECLARED", "REACHED"))
    inputs = re.search(r"number_of_executed_units: (\d+)", log)[1]
    print(f"hostile: {inputs} inputs reached {len(reached)} of {calls_in_the_source()} handlers")
    if declared - reached:
        raise Failure(f"handlers never reached: {', '.join(sorted(declared - reached))}")
    if len(declared) != calls_in_the_source():
        raise Failure("the game declares calls on objects that the fuzzer's server never spawns")
