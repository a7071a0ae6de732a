"""Measurements of a process from the outside."""
import ctypes
import socket
import struct
import time
from pathlib import Path

_libc = ctypes.CDLL(None)
UDP_HEADER_BYTES = 8


def cpu_seconds(process):
    """Of all its threads, in the kernel too."""
    clock = ctypes.c_int()
    _libc.clock_getcpuclockid(process.pid, ctypes.byref(clock))
    return time.clock_gettime(clock.value)


def cpu_percent(stage, process, seconds):
    """Its share of one core over the next seconds."""
    cpu, start = cpu_seconds(process), time.monotonic()
    stage.pause(seconds)
    return 100 * (cpu_seconds(process) - cpu) / (time.monotonic() - start)


def resident_mib(process):
    """Shared libraries included."""
    status = Path(f"/proc/{process.pid}/status").read_text()
    return int(status.split("VmRSS:")[1].split()[0]) / 1024


def udp_rates_from(port, seconds):
    """Bytes of UDP payload a second that the port sends to each other port.

    It listens to the whole network, which takes the privileges of the run's own namespace.
    """
    totals = {}
    with socket.socket(socket.AF_INET, socket.SOCK_RAW, socket.IPPROTO_UDP) as tap:
        tap.setsockopt(socket.SOL_SOCKET, socket.SO_RCVBUF, 4 << 20)
        tap.settimeout(seconds)
        end = time.monotonic() + seconds
        while time.monotonic() < end:
            packet = tap.recv(128)
            source, target, length = struct.unpack_from("!HHH", packet, 4 * (packet[0] & 0xF))
            if source == port:
                totals[target] = totals.get(target, 0) + length - UDP_HEADER_BYTES
    return [total / seconds for total in totals.values()]
