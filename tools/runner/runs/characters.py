import json

from ..backend import hero, item, newcomer
from ..process import Failure
from ..steps import Await, Game, Host, Phone, Run, Server, Then, screen_point

PISTOL = 3
SURVEY_SAMPLES = 6
ARMED = hero(items=[item(PISTOL)])
RESTYLABLE = {"profile": {"name": "Тимур", "endurance": 2, "strength": 2, "communication": 1,
                          "reputation": 1}}
"""Stored before bodies could be chosen: the creator stays shut, but offers its choices."""


def two_fingers(match):
    """Holds them still for longer than the test watches."""
    touch = json.loads(match[1])
    first, second = (screen_point(touch[f"{finger}x"], touch[f"{finger}y"]) for finger in "ab")
    return [f"drags 4 {first} {first} {second} {second}"]


def survey_was_written(stage):
    path = stage.games[-1].folder / "data" / "emulator-survey.json"
    try:
        samples = json.loads(path.read_text())["samples"]
    except (OSError, ValueError, KeyError) as error:
        raise Failure(f"no readable survey in {path}: {error!r}") from error
    if len(samples) != SURVEY_SAMPLES:
        raise Failure(f"{len(samples)} samples in {path}")


def aquatics(name, game):
    def debug_account(stage):
        return stage.account(game.mode, game.state).account_id

    env = {"ZOLVAN_DEBUG_ACCOUNT_ID": debug_account} if game.mode.endswith("debug") else {}
    return Run(name, "aquatics-smoke", "AQUATICS", 300, [Server(env=env), game], gl=True)


def creator(label, reaches):
    return Game(name=label, state=newcomer(), reaches=reaches,
                env={"ZOLVAN_PUBLIC_LABEL": label, "ZOLVAN_PUBLIC_RUN": "looks"})


def jump(name, **jumper):
    return Run(name, "public-jump", "JUMP", 300, [
        Server(),
        Game(name="observer", flags=["jump-observer"], reaches="REMOTE_AIR_POSE"),
        Await("JUMP_CHECK SERVER_CLOCK"),
        Game(name="jumper", state=newcomer(), **jumper)])


def scooter(name, rider):
    return Run(name, "scooter-smoke", "SCOOTER", 200, [
        Server(),
        Game("observer", reaches="REMOTE_EXIT_VISIBLE"), Await("SCOOTER_CHECK SERVER_ONLY_PHYSICS"),
        rider])


def car_review(name, flag, limit, reaches, flags=(), then=()):
    """On a desktop, and on a phone with a new account."""
    games = {name: Game("client", flags=flags, reaches=reaches),
             name + "-phone": Phone(reaches, flags=flags, state=newcomer(),
                                    fixture="car-art-fixture.json", endpoints=True)}
    return [Run(run, flag, "CAR_ART", limit, [Server(), game, *then], gl=True)
            for run, game in games.items()]


RUNS = [
    Run("driving", "driving-smoke", "DRIVING", 360, [
        Server(),
        Game("observer", reaches="REMOTE_TAXI_MOVES"),
        Await("DRIVING_CHECK AUTH_AND_THIRTEEN_CARS"),
        Game("client", reaches="OCCUPIED_READY")]),
    Run("driving-phone", "driving-smoke", "DRIVING", 360, [
        Server(),
        Phone("REAL_MULTITOUCH_CAMERA_STABLE_steering",
              answers={r"DRIVING_TOUCH \w+ (.*)": two_fingers})]),
    Run("future", "future-smoke", "FUTURE", 240, [
        Host(reaches="NO_STALE_DRIVER_OR_THROTTLE"), Await("FUTURE_HOST_READY"),
        Game("client", reaches="PEACE_ZONE_SERVER_REJECTS_BLASTER")]),
    Run("community", "community-smoke", "COMMUNITY", 320, [
        Host(state=newcomer(), reaches="PEOPLE_kgeu"), Then,
        Host("reload", player="host", reaches="STARTING_POINTS_RELOADED")]),
    Run("community-phone", "community-smoke", "COMMUNITY", 320,
        [Server(), Phone("PEOPLE_kgeu", state=newcomer())]),
    Run("community-seeded-phone", "community-smoke", "COMMUNITY", 320, [
        Server(),
        Phone("FIXTURE_READY", "android-seeded", state=newcomer(),
              fixture="community-fixture.json")]),
    Run("motion", "motion-smoke", "MOTION", 240, gl=True, steps=[
        Server(), Game("client", state=RESTYLABLE, reaches="RIVER_DECALS_STREAMED")]),
    Run("motion-phone", "motion-smoke", "MOTION", 240, gl=True, steps=[
        Server(), Phone("LOGIN_UI_READY", state=RESTYLABLE, fixture="motion-fixture.json")]),
    aquatics("aquatics", Game("client", reaches="OTHER_ACCOUNT_CANNOT_FLY")),
    aquatics("aquatics-phone", Phone("OTHER_ACCOUNT_CANNOT_FLY")),
    aquatics("aquatics-debug", Game("debug", reaches="FLIGHT_EXIT_RESTORES_CONTROL")),
    aquatics("aquatics-debug-phone", Phone("FLIGHT_EXIT_RESTORES_CONTROL", "android-debug")),
    Run("character", "public-character-smoke", "CHARACTER", 400,
        [Server(), creator("a", "NO_SECOND_SKILL_GRANT"), creator("b", "BOTH_restored")]),
    jump("jump"),
    jump("jump-phone", phone=True, fixture="jump-fixture.json", reaches="ANDROID_FIXTURE"),
    Run("vehicle", "vehicle-smoke", "VEHICLE", 360, [
        Host(reaches="SERVER_16_WHEEL_COLLIDERS"), Await("VEHICLE_HOST_SEATED"),
        Game("client", reaches="LATE_JOIN_SEES_DRIVER")]),
    Run("vehicle-capture", "vehicle-smoke", "VEHICLE", 360, gl=True, steps=[
        Server(), Game("capture", reaches="FULL_ROAD_DRIVEN")]),
    Run("vehicle-capture-phone", "vehicle-smoke", "VEHICLE", 360, gl=True, steps=[
        Server(), Phone("FULL_ROAD_DRIVEN")]),
    *car_review("car-art", "car-art-smoke", 240, "HEADLIGHTS_AT_NIGHT"),
    *car_review("car-survey", "car-art-smoke", 900, "EMULATOR_SURVEY_COMPLETE", ["car-survey"],
                then=[Then, survey_was_written]),
    *car_review("fleet", "fleet-smoke", 300, "VolnaTouring_NIGHT_LIGHTS"),
    Run("road", "road-smoke", "ROAD", 180, [Host(reaches="NETWORK_BIKE_HELD_DURING_STREAMING")]),
    Run("road-phone", "road-smoke", "ROAD", 180,
        [Server(), Phone("FIXTURE", fixture="road-fixture.json")]),
    scooter("scooter", Game("client", state=ARMED, reaches="DISCONNECT_STOPS_SCOOTER")),
    scooter("scooter-phone", Phone("DISCONNECT_STOPS_SCOOTER", state=ARMED)),
    Run("room", "room-smoke", "ROOM", 60, [Host(None, name="host")], room=True),
    Run("natural-motion", "public-natural-motion", "HUMAN", 300, [Server(), Game()]),
    Run("natural-motion-phone", "public-natural-motion", "HUMAN", 300, [
        Server(),
        Game(phone=True, fixture="natural-motion-fixture.json", reaches="ANDROID_FIXTURE")]),
]
