"""Everything that one run starts, and the rules by which it passes."""
import json
import os
import re
import shutil
import signal
import time

from . import backend, forecast, isolation
from .paths import BIN, BUILD
from .process import Failure, Process
from .steps import SCREEN, Game

POLL_SECONDS = 0.05
GRACE_SECONDS = 20
"""On top of a test's own deadline, so that the test is the one to say what it waited for."""
SAVE_QUIET_SECONDS = 1.5
GAME_PORT = 7770
DRAWING_THREADS = 4
"""Software drawing would take every core for each picture."""
FATAL_LINE = re.compile(r"Unhandled exception:|Shader .* does not (compile|link)")
"""Fails a run, whichever process begins a line with it."""


class GameProcess(Process):
    def __init__(self, step, account, input_path, deadline, **process):
        super().__init__(**process)
        self.step = step
        self.account = account
        self.deadline = deadline
        self._input_path = input_path

    def send_input(self, commands):
        with open(self._input_path, "a") as script:
            script.writelines(command + "\n" for command in commands)

    def answer(self, line):
        for pattern, respond in self.step.answers.items():
            if match := re.search(pattern, line):
                self.send_input(respond(match))


class Stage:
    def __init__(self, run):
        self.run = run
        self.folder = BUILD / "runs" / run.name
        self.backend = backend.Backend()
        self.accounts = {}
        self.games = []
        self.server = None
        self.service = None
        self._processes = []
        self._ended_on_purpose = set()

    def __enter__(self):
        shutil.rmtree(self.folder, ignore_errors=True)
        self.folder.mkdir(parents=True)
        self.address = isolation.bring_up_network()
        self._forecast_url = forecast.start()
        return self

    def __exit__(self, *_):
        for process in self._processes:
            process.kill()

    @property
    def newest(self):
        return self._processes[-1]

    def play(self):
        self.start_service()
        for step in self.run.steps:
            step(self)
        for game in self.games:
            if game.step.gives_verdict:
                self.await_verdict(game)
        for process in reversed(self._processes):
            if process.status is None:
                self.stop(process)
        for game in self.games:
            self._require_road(game)

    # Starting and stopping

    def start_service(self):
        host = "0.0.0.0" if isolation.is_private() else "127.0.0.1"
        command = [BIN / "zolvan-backend", "serve", "--db", self.folder / "accounts.db",
                   "--listen", f"{host}:{backend.PORT}"]
        env = self._environment({"GAME_SERVER_CREDENTIAL": self.backend.credential})
        self.service = self._start(Process, "service", command, self.folder, env)
        self.wait_for(lambda: self.service.find("^listening on"), "the account service", 30)

    def account(self, player, state=None):
        if player not in self.accounts:
            login = re.sub(r"\W", "_", f"test_{player}")
            self.accounts[player] = self.backend.create_account(login, state)
        return self.accounts[player]

    def start_server(self, step):
        folder = self._folder_of("server")
        env = self._environment(self._game_settings(folder, hosts=True), self.run.env, step.env)
        command = [BIN / step.program, "--headless", "-noaudio", "-zolvan-server", *self._map_flags(),
                   *(f"-zolvan-{flag}" for flag in step.flags), *step.arguments]
        self.server = self._start(Process, "server", command, folder, env)
        if self.run.room:
            self.wait_for(_game_port_is_bound, "the server's port", 60)
        else:
            self.wait_for(lambda: self.server.find("ZOLVAN_VEHICLES_SPAWNED"), "the server", 60)
        return self.server

    def start_game(self, step: Game):
        name = step.name or step.mode or ("host" if step.hosts else "client")
        folder = self._folder_of(step.player or name)
        account = self.account(step.player or name, step.state)
        input_path = folder / f"input-{len(self.games)}.txt"
        input_path.touch()

        settings = {**self._game_settings(folder, step.hosts), "ZOLVAN_INPUT_FILE": input_path,
                    "ZOLVAN_TEST_LOGIN": account.login, "ZOLVAN_TEST_PASSWORD": account.password}
        if step.launch:
            settings["ZOLVAN_LAUNCH_FILE"] = folder / "launch.json"
            settings["ZOLVAN_LAUNCH_FILE"].write_text(json.dumps(account.launch_record()))
        if step.fixture:
            self._write_fixture(folder / "data" / step.fixture, account, step.endpoints)

        draws = self.run.gl if step.gl is None else step.gl
        command = [BIN / step.program, "-noaudio",
                   *(["--size", "{}x{}".format(*SCREEN)] if draws else ["--headless"]),
                   *(["--phone"] if step.phone else []),
                   *(self._map_flags() if step.hosts else []),
                   *(f"-zolvan-{flag}" for flag in step.flags),
                   f"-zolvan-{self.run.flag}", *filter(None, [step.mode])]
        game = self._start(GameProcess, name, command, folder,
                           self._environment(settings, self.run.env, step.env), step=step,
                           account=account, input_path=input_path,
                           deadline=time.monotonic() + self.run.limit + GRACE_SECONDS)
        self.games.append(game)
        return game

    def start_tool(self, name, command, player):
        """Starts a script in a player's folder, with the settings that a game would get."""
        folder = self._folder_of(player)
        env = self._environment(self._game_settings(folder, hosts=False))
        return self._start(Process, name, command, folder, env)

    def interrupt(self, process):
        """As Ctrl-C does; waits for it to end."""
        self._ended_on_purpose.add(process)
        os.kill(process.pid, signal.SIGINT)
        self.wait_for(lambda: process.status is not None, f"{process.name} to end", 70)

    def stop(self, process):
        self.ask_to_quit(process)
        self.await_clean_exit(process)

    def ask_to_quit(self, process):
        self._ended_on_purpose.add(process)
        process.terminate()

    def await_clean_exit(self, process):
        self.wait_for(lambda: process.status is not None, f"{process.name} to quit", 70)
        self._look()
        if process.status != 0:
            raise self._failure(process, f"exited with status {process.status} when asked to quit")

    def kill(self, process):
        self._ended_on_purpose.add(process)
        process.kill()

    # Waiting

    def wait_for(self, condition, what, seconds=None):
        """Returns the condition's first true value. Any process that fails meanwhile ends the run."""
        end = time.monotonic() + (seconds or self.run.limit + GRACE_SECONDS)
        while True:
            self._look()
            if value := condition():
                return value
            if time.monotonic() > end:
                raise Failure(f"gave up waiting for {what}")
            time.sleep(POLL_SECONDS)

    def pause(self, seconds):
        end = time.monotonic() + seconds
        self.wait_for(lambda: time.monotonic() >= end, "a pause", seconds + 1)

    def await_line(self, pattern, by):
        """Returns the match in a new line of the newest process with that name. A line is new when
        it came after the latest start of any process, and after the last line waited for."""
        process = next(each for each in reversed(self._processes) if each.name == by)
        return self.wait_for(lambda: process.take(pattern), f"{pattern} from {by}")

    def await_verdict(self, game):
        self.wait_for(lambda: game.status is not None, f"{game.name} to end")
        self._look()

    def await_released(self, account):
        """Waits until no server holds the character, which it does until its last save is stored."""
        def holds(process):
            claims, releases = (process.lines.count(f"ZOLVAN_CHARACTER_{word} {account.character_id}")
                                for word in ("CLAIMED", "RELEASED"))
            return process.status is None and claims > releases
        self.wait_for(lambda: not any(map(holds, self._processes)), f"{account.login}'s last save")

    def await_saved(self, account):
        """For a player who is still in the game: waits until the stored version stands still."""
        version = None
        while version != (version := self.backend.load(account)["version"]):
            self.pause(SAVE_QUIET_SECONDS)

    # Judging

    def _look(self):
        for process in self._processes:
            status = process.status  # Before reading, so that an ended process is read whole.
            for line in process.read_new_lines():
                if FATAL_LINE.match(line):
                    raise self._failure(process, line)
                if isinstance(process, GameProcess):
                    process.answer(line)
            if process not in self._ended_on_purpose:
                self._judge(process, status)

    def _judge(self, process, status):
        if not (isinstance(process, GameProcess) and process.step.gives_verdict):
            if status is not None:
                raise self._failure(process, f"ended by itself with status {status}")
        elif status is None:
            if time.monotonic() > process.deadline:
                raise self._failure(process, f"ran past its limit of {self.run.limit} s")
        elif status != 0 or process.find(f"^ZOLVAN_{self.run.marker}_FAILED"):
            reason = process.find("^Smoke test failed: (.*)")
            raise self._failure(process, reason[1] if reason else f"exited with status {status}")
        elif not process.find(f"^ZOLVAN_{self.run.marker}_PASSED"):
            raise self._failure(process, "exited without a verdict")
        else:
            self._ended_on_purpose.add(process)

    def _require_road(self, game):
        label = game.step.reaches
        if label and not game.find(re.escape(label) + r"(?!\w)"):
            raise self._failure(game, f"never reached {label}")

    @staticmethod
    def _failure(process, reason):
        tail = "".join(f"\n    | {line[:300]}" for line in process.lines[-8:])
        return Failure(f"{process.name}: {reason}{tail}")

    # Details

    def _start(self, kind, name, command, folder, env, **more):
        for process in self._processes:
            process.forget_lines()
        earlier = sum(process.name == name for process in self._processes)
        log_path = self.folder / (f"{name}-{earlier + 1}.log" if earlier else f"{name}.log")
        process = kind(name=name, command=command, log_path=log_path, folder=folder, env=env, **more)
        self._processes.append(process)
        return process

    def _folder_of(self, player):
        (self.folder / player / "data").mkdir(parents=True, exist_ok=True)
        return self.folder / player

    def _map_flags(self):
        return ["-zolvan-room-map"] if self.run.room else []

    def _game_settings(self, folder, hosts):
        settings = {"ZOLVAN_DATA_DIR": folder / "data", "ZOLVAN_CAPTURE_DIR": folder / "pictures",
                    "ZOLVAN_FORECAST_URL": self._forecast_url, "ZOLVAN_DRAW": "pictures",
                    "SDL_VIDEODRIVER": "offscreen", "ALSOFT_DRIVERS": "null",
                    "LP_NUM_THREADS": DRAWING_THREADS}
        if hosts:
            settings["GAME_SERVER_CREDENTIAL"] = self.backend.credential
        return settings

    def _environment(self, *layers):
        """The developer's own game settings and proxies stay out of a run."""
        env = {name: value for name, value in os.environ.items()
               if not re.match("ZOLVAN_|GAME_SERVER_|.*_proxy$", name, re.IGNORECASE)}
        for layer in layers:
            for name, value in layer.items():
                env[name] = str(value(self) if callable(value) else value)
        return env

    def _write_fixture(self, path, account, with_endpoints):
        fixture = {"login": account.login, "password": account.password}
        if with_endpoints:
            fixture |= {"backend": f"http://{self.address}:{backend.PORT}", "gameHost": self.address}
        path.write_text(json.dumps(fixture))


def _game_port_is_bound():
    with open("/proc/net/udp") as sockets:
        return any(line.split()[1].endswith(f":{GAME_PORT:04X}") for line in sockets)
