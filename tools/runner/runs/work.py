import json

from ..backend import hero, newcomer
from ..process import Failure
from ..steps import Await, Game, Host, Run, Then

SHOPKEEPER = hero(balance=1_000_000, business={"owned": 1})

# As content/population authors the technopark: a robot of each kind, the guide first.
TECHNOPARK = json.dumps({
    "robots": [{"id": 9001 + kind, "kind": kind,
                "position": {"x": 5130 + 20 * kind, "y": -14, "z": 2440}}
               for kind in range(4)],
    "transport": {"x": 5230, "y": -14, "z": 2480}})


def work(name, *steps, **options):
    return Run(name, "work-smoke", "WORK", 600, list(steps), **options)


def alone(mode, reaches, state=None, **options):
    return work(f"work-{mode}", Host(mode, reaches=reaches, state=hero() if state is None else state),
                **options)


def trio(mode, word, host, client, returning, state=None, **options):
    """A host, a client, and that client again when the host asks for it; each with its check."""
    return work(f"work-{mode}",
                Host(f"{mode}host", reaches=host), Await(f"{word}_HOST_READY"),
                Game(mode, reaches=client, state=state or hero()),
                Await(f"{word}_RECONNECT_READY", by=f"{mode}host"), Then,
                Game(f"{mode}reconnect", reaches=returning, player=mode), **options)


def board_of(stage, player):
    return stage.backend.call("GET", f"/internal/work/{stage.accounts[player].character_id}")


def require_the_stored_order(stage):
    balance = stage.backend.load(stage.accounts["publisher"])["balance"]
    orders = len(board_of(stage, "publisher")["offers"])
    if (orders, balance) != (1, 920_000):
        raise Failure(f"the publisher was stored with {orders} orders and {balance} kopeks")


def pinned_citizen(stage):
    return stage.games[0].find(r"ZOLVAN_PHYSICS_NPC (-?\d+)")[1]


RUNS = [
    work("work",
         Host(reaches="EMPLOYER_RECEIVES_GOODS_NOT_WORKER_WAGES", state=SHOPKEEPER),
         Await("WORK_HOST_READY"),
         Game("worker", reaches="NPC_COOLDOWN_ENFORCED",
              env={"ZOLVAN_WORK_EMPLOYER": lambda stage: stage.accounts["host"].character_id}),
         Then, Game("reconnect", reaches="NPC_COOLDOWN_PERSISTED", player="worker")),
    work("work-save",
         Host("savehost", reaches="DETACHED_SAVE_FLUSHED"), Await("WORK_HOST_READY"),
         Game("publisher", reaches="DISCONNECT_WITH_PENDING_OUTBOX", state=SHOPKEEPER),
         Then, require_the_stored_order),
    work("work-content",
         Host("contenthost", reaches="CONTENT_FINISHED_DISCONNECT"), Await("WORK_HOST_READY"),
         Game("content", reaches="NO_EARLY_CONTRACT_REWARD"), Then,
         Game("contentreconnect", reaches="FINISHED_BEACON_REMOVED", player="content",
              env={"ZOLVAN_EXPECTED_WORK": lambda stage: board_of(stage, "content")["active"]["id"]})),
    alone("preview", "HUD_TEXT_HAS_NO_WORLD_DEPTH_TEST"),
    alone("firststeps", "CARGO_REJECTS_PEDESTRIAN", state=newcomer()),
    work("work-alpha",
         Host("alphahost", reaches="SERVER_RATE_LIMIT"), Await("ALPHA_HOST_READY"),
         Game("alpha", reaches="CLOSE_REOPEN_PRESERVES_DRAFT")),

    trio("bus", "BUS", "BUS_RECONNECTED_CLIENT_LEAVES", "REBOARD_FREED_SEAT",
         "RECONNECT_ON_FOOT_NO_STALE_SEAT"),
    trio("metro", "METRO", "METRO_RECONNECT_LEAVES", "METRO_FREE_ALPHA",
         "RECONNECT_NO_STALE_METRO_SEAT"),
    work("work-robots",
         Host("robotshost", reaches="ROBOT_DAMAGE_STATE"), Await("ROBOTS_HOST_READY"),
         Game("robots", reaches="AUTOPILOT_STOPS_ON_TIMETABLE"), env={"ZOLVAN_ROBOTS": TECHNOPARK}),

    trio("journey", "JOURNEY", "JOURNEY_REJOIN_LEFT", "NOTICE_NEVER_BLOCKS_TOUCH", "CLEAR_PIN_PERSISTS",
         state=hero(enduranceXp=20, strengthXp=9),
         # All three play on one device, which keeps each character's pin.
         env={"ZOLVAN_DATA_DIR": lambda stage: stage.folder / "device"}),
    trio("progress", "PROGRESS", "PROGRESS_REJOIN_LEFT", "PERSONAL_PANEL_ON_SCREEN",
         "NO_RECLAIM_AFTER_RECONNECT",
         state=hero(enduranceXp=20, boxingXp=200, shootingXp=25, living={"jobs": 4})),
    trio("calendar", "CALENDAR", "NEXT_FRIDAY_AVAILABLE", "DAILY_QUIZ_REWARD_LOCK",
         "QUIZ_CANNOT_REPLAY_REWARD_AFTER_RECONNECT"),
    trio("quiz", "CALENDAR", "CALENDAR_RECONNECT_DONE", "DAILY_QUIZ_REWARD_LOCK",
         "QUIZ_CANNOT_REPLAY_REWARD_AFTER_RECONNECT"),
    work("work-sports",
         Host("sportshost", reaches="SPORTS_RECONNECT_DONE"), Await("SPORTS_HOST_READY"),
         Game("sports", reaches="REST_PREVENTS_XP_SPAM"), Then,
         Game("sportsreconnect", reaches="JAB_PERSISTED", player="sports")),

    alone("zevud", "MALL_MARKER_SURVIVES_UNLOAD", gl=True),
    alone("dams", "DAMS_TRANSPORT_RETAINED"),
    alone("tandem", "TANDEM_TARGET_SURVIVES_UNLOAD"),
    alone("universities", "CAMPUS_MARKERS_SURVIVE_UNLOAD"),

    alone("presentation", "CAR_DETAILED_SMOOTH_GEOMETRY"),
    work("work-arsenal",
         Host("arsenalhost", reaches="FULL_INVENTORY_PURCHASE_REFUNDED", state=hero(balance=320_000)),
         Await("ARSENAL_HOST_READY"),
         Game("arsenal", reaches="PEACE_ZONE_STILL_BLOCKS_WEAPONS", state=hero(balance=10_000_000)),
         Then, Game("arsenalreconnect", reaches="RECONNECTED_CAN_EQUIP_KATANA", player="arsenal")),
    work("work-physics",
         Host("physicshost", reaches="SERVER_PLAYER_PAIR_FELL"), Await("PHYSICS_NPC"),
         Game("physics", reaches="PLAYER_PAIR_RECOVERED", env={"ZOLVAN_PHYSICS_NPC": pinned_citizen})),

    alone("environment", "ENVIRONMENT_TREE_MATERIALS", gl=True),
    alone("futurestreets", "REAL_WEATHER_RESTORED", gl=True),
    alone("graphics", "DETAIL_COLLIDERS_PERSIST", gl=True),
]
