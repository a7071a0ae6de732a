"""The runner's verdicts, on shell scripts that stand in for the game, and its neighbours."""
import os
import shutil
import subprocess
import sys
import tempfile
import unittest
from pathlib import Path
from unittest import mock

sys.path.insert(0, str(Path(__file__).resolve().parents[2] / "tools"))

from runner import costs
from runner.backend import Account
from runner.paths import ROOT
from runner.process import Failure
from runner.runs import RUNS
from runner.stage import GRACE_SECONDS, Stage
from runner.steps import Await, Game, Run

PASS = "echo ZOLVAN_X_PASSED"


class StageWithoutService(Stage):
    def start_service(self):
        pass

    def account(self, player, state=None):
        return Account(player, "password")


def play(script, limit=30, reaches=None, then=()):
    with tempfile.TemporaryDirectory() as folder:
        program = Path(folder) / "game"
        program.write_text("#!/bin/sh\n" + script)
        program.chmod(0o755)
        steps = [Game(program=program, reaches=reaches), *then]
        with StageWithoutService(Run("runner-test", "x", "X", limit, steps)) as stage:
            try:
                stage.play()
            finally:
                shutil.rmtree(stage.folder)


class VerdictTest(unittest.TestCase):
    def test_a_line_may_begin_with_the_time(self):
        time = "2030-12-31T07:05:00Z"
        play(PASS.replace("echo", f"echo {time}"))
        with self.assertRaisesRegex(Failure, "boom"):
            play(f"echo '{time} Unhandled exception: boom'; {PASS}")

    def test_a_clean_exit_with_the_marker_passes_whatever_other_errors_it_logs(self):
        play(f"echo ZOLVAN_CHUNK_FAILED; {PASS}")

    def test_everything_else_fails_and_says_why(self):
        for script, reason in [
            ("true", "without a verdict"),
            (f"{PASS}; exit 3", "status 3"),
            (f"{PASS}; kill -KILL $$", "status -9"),
            (f"echo 'Smoke test failed: DOOR_OPEN'; echo ZOLVAN_X_FAILED; {PASS}", ": DOOR_OPEN"),
            (f"echo 'Unhandled exception: boom'; {PASS}", "boom"),
            (f"echo 'Shader surface.frag does not compile: typo'; {PASS}", "typo"),
        ]:
            with self.subTest(script), self.assertRaisesRegex(Failure, reason):
                play(script)

    def test_a_process_must_take_the_road_that_the_table_names(self):
        play(f"echo ZOLVAN_X_CHECK SEATED; {PASS}", reaches="SEATED")
        with self.assertRaisesRegex(Failure, "never reached SEATED"):
            play(f"echo ZOLVAN_X_CHECK SEATED_NOWHERE; {PASS}", reaches="SEATED")

    def test_a_line_is_waited_for_only_once(self):
        twice = [Await("X_READY"), Await("X_READY")]
        play(f"echo ZOLVAN_X_READY; echo ZOLVAN_X_READY; {PASS}", then=twice)
        with self.assertRaisesRegex(Failure, "gave up waiting for ZOLVAN_X_READY"):
            play(f"echo ZOLVAN_X_READY; {PASS}", limit=3 - GRACE_SECONDS, then=twice)

    def test_a_process_that_outlives_its_limit_fails(self):
        with self.assertRaisesRegex(Failure, "ran past its limit|gave up"):
            play(f"{PASS}; exec sleep 60", limit=0.3 - GRACE_SECONDS)


class TableTest(unittest.TestCase):
    def test_a_process_whose_road_is_chosen_by_a_word_or_a_flag_names_a_check_on_it(self):
        unguarded = [f"{run.name}: {step.mode}" for run in RUNS.values() for step in run.steps
                     if isinstance(step, Game) and (step.mode or step.flags) and not step.reaches]
        self.assertEqual(unguarded, [])

    def test_only_the_named_runs_are_weighed(self):
        with tempfile.TemporaryDirectory() as folder:
            table, record = Path(folder, "costs.txt"), Path(folder, "cost.json")
            table.write_text("bus 64 23\ndoor 23 17\n")
            record.write_text("[1, 2]")
            with mock.patch.multiple(costs, TABLE=table, _record_of=lambda run: record):
                costs.update_table(RUNS.values(), [RUNS["door"]])
                self.assertEqual(costs.read_table(), {"bus": (64, 23), "door": (1, 2)})


class PrepareTest(unittest.TestCase):
    def setUp(self):
        folder = self.enterContext(tempfile.TemporaryDirectory())
        self.checkout = Path(folder, "my games")
        shutil.copytree(ROOT / "tools", self.checkout / "tools")
        (self.checkout / "packages.txt").touch()
        self.cmake = Path(folder, "cmake")
        self.env = {**os.environ, "PATH": f"{folder}:{os.environ['PATH']}"}

    def start(self, cmake):
        self.cmake.write_text("#!/bin/sh\n" + cmake)
        self.cmake.chmod(0o755)
        return subprocess.Popen(self.checkout / "tools" / "prepare", env=self.env, text=True,
                                stdout=subprocess.PIPE)

    def test_a_build_that_was_configured_elsewhere_is_configured_anew_with_its_options(self):
        build = self.checkout / "build"
        build.mkdir()
        (build / "build.ninja").touch()
        for home, fresh in ((self.checkout, False), (ROOT, True)):
            (build / "CMakeCache.txt").write_text(
                f"CMAKE_HOME_DIRECTORY:INTERNAL={home}\nZOLVAN_GAME_HOST:STRING=city.org\n")
            output, _ = self.start('echo "$@"').communicate()
            self.assertEqual("--fresh" in output, fresh)
            self.assertEqual("-DZOLVAN_GAME_HOST:STRING=city.org" in output, fresh)

    def test_two_that_start_at_once_in_a_new_checkout_take_turns(self):
        both = [self.start("mkdir busy && sleep 0.3 && rmdir busy") for _ in range(2)]
        for each in both:
            each.communicate()
        self.assertEqual([each.returncode for each in both], [0, 0])


if __name__ == "__main__":
    unittest.main()
