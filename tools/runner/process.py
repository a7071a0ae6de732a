"""A child process and its log."""
import ctypes
import re
import signal
import subprocess

PR_SET_PDEATHSIG = 1
LOG_TIME = re.compile(r"^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\dZ ", re.MULTILINE)
"""The game and its service begin every line with it. Whoever looks for a line leaves it out."""
_libc = ctypes.CDLL(None)


class Failure(Exception):
    """Ends a run with a message for the person who reads the results."""


def _prepare_child():
    _libc.prctl(PR_SET_PDEATHSIG, signal.SIGKILL)
    # A shell's background job inherits these as ignored, and some runs send them.
    for number in (signal.SIGINT, signal.SIGHUP):
        signal.signal(number, signal.SIG_DFL)


class Process:
    """Writes its output to a log file, and dies with the runner."""

    def __init__(self, name, command, log_path, folder, env):
        self.name = name
        self.folder = folder
        self.log_path = log_path
        self.lines = []
        self._unfinished = b""
        self._first_new = 0
        with open(log_path, "wb") as log:
            self._child = subprocess.Popen(
                [str(word) for word in command], cwd=folder, env=env, stdin=subprocess.DEVNULL,
                stdout=log, stderr=subprocess.STDOUT,
                preexec_fn=_prepare_child)
        self._log = open(log_path, "rb")

    @property
    def pid(self):
        return self._child.pid

    @property
    def status(self):
        """The exit status, or None while it runs."""
        return self._child.poll()

    def read_new_lines(self):
        *whole, self._unfinished = (self._unfinished + self._log.read()).split(b"\n")
        new = [LOG_TIME.sub("", line.decode(errors="replace")) for line in whole]
        self.lines += new
        return new

    def find(self, pattern):
        """The match in the first line read so far that has one."""
        search = re.compile(pattern).search
        return next(filter(None, map(search, self.lines)), None)

    def forget_lines(self):
        """What has been read so far is old to `take`."""
        self._first_new = len(self.lines)

    def take(self, pattern):
        """The match in the first new line that has one. It and those before it are old then."""
        for index in range(self._first_new, len(self.lines)):
            if match := re.search(pattern, self.lines[index]):
                self._first_new = index + 1
                return match
        return None

    def terminate(self):
        self._child.terminate()

    def kill(self):
        self._child.kill()
        self._child.wait()
