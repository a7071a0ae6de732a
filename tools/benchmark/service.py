"""The account service with a full server's characters saving and polling at once.

Every character saves twice a second, the most that the game does, and polls its work board as
often, which is eight times the game's rate.
"""
import random
import statistics
import time
import uuid
from multiprocessing import Pool

from runner.backend import hero

from .figure import Figure

CHARACTERS = 16
ROUNDS = 40
ROUND_SECONDS = 0.5


def _play(backend, account):
    """The milliseconds that each of one character's calls took."""
    def timed(*call):
        start = time.perf_counter()
        reply = backend.call(*call)
        times.append((time.perf_counter() - start) * 1000)
        return reply

    times = []
    state = backend.load(account)
    for _ in range(ROUNDS):
        time.sleep(random.uniform(0, 2 * ROUND_SECONDS))
        save = {**state, "saveId": str(uuid.uuid4())}
        state.update(timed("PUT", f"/internal/characters/{account.character_id}/state", save))
        timed("GET", f"/internal/work/{account.character_id}")
    return times


def calls(stage):
    players = [(stage.backend, stage.account(f"player{number}", hero()))
               for number in range(CHARACTERS)]
    with Pool(CHARACTERS) as pool:
        times = sum(pool.starmap(_play, players, chunksize=1), [])
    yield Figure("service_median", statistics.median(times), "ms")
    yield Figure("service_p99", statistics.quantiles(times, n=100)[-1], "ms", 20)
