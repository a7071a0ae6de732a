"""Gives a run a network of its own, so that all runs can use the default ports at once."""
import fcntl
import os
import shutil
import subprocess
import sys
import tempfile

PRIVATE_ADDRESS = "10.77.0.1"
_INSIDE = "ZOLVAN_RUNNER_NETWORK"


def system_tool(name):
    """Debian keeps some tools off an ordinary user's PATH."""
    return shutil.which(name, path=os.environ["PATH"] + ":/usr/sbin:/sbin") or name


def is_private():
    return os.environ.get(_INSIDE) == "private"


def is_entered():
    return _INSIDE in os.environ


def run_isolated(arguments):
    """Runs this program again with those arguments, and returns its exit status.

    Where namespaces are not allowed, it waits its turn for the machine's own network instead.
    """
    command = [sys.executable, sys.argv[0], *arguments]
    if subprocess.run(["unshare", "-rn", "true"], capture_output=True).returncode == 0:
        return subprocess.call(["unshare", "-rn", *command], env={**os.environ, _INSIDE: "private"})
    with open(os.path.join(tempfile.gettempdir(), f"zolvan-runs-{os.getuid()}.lock"), "w") as turn:
        fcntl.flock(turn, fcntl.LOCK_EX)
        return subprocess.call(command, env={**os.environ, _INSIDE: "shared"})


def bring_up_network():
    """Returns the address that stands for this machine as seen from a phone."""
    if not is_private():
        return "127.0.0.1"
    ip = system_tool("ip")
    subprocess.run([ip, "link", "set", "lo", "up"], check=True)
    subprocess.run([ip, "address", "add", f"{PRIVATE_ADDRESS}/32", "dev", "lo"], check=True)
    return PRIVATE_ADDRESS
