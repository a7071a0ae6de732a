from ..backend import hero, newcomer
from ..steps import Await, Game, Host, Phone, Run, Server, Then, preview


def wait_for_an_offline_sale(stage):
    """The first run ends soon after its first sale, and the next falls due a minute later."""
    stage.pause(60)


def first_run_and_reload(state, earns, keeps):
    return [Host(state=state, reaches=earns), Then, Host("reload", player="host", reaches=keeps)]


def public_phone(test):
    """These tests have no mode word: the device query sends them to their fixture."""
    return [Server(),
            Phone("ANDROID_FIXTURE", None, state=newcomer(), fixture=f"{test}-fixture.json")]


def mall_visitors(reaches, **env):
    return [Server(), *(Game(name=label, state=newcomer(), reaches=reaches, env={
        "ZOLVAN_PUBLIC_LABEL": label, "ZOLVAN_PUBLIC_RUN": "mall", **env}) for label in "ab")]


# Just enough for three homes, a city cafe and the savings.
CAREERIST = newcomer(balance=13_380_000)
CAR_BUYER = hero(balance=200_000, living={"jobs": 3})

RUNS = [
    Run("courier", "courier-smoke", "COURIER", 130, room=True, steps=[
        Host(reaches="RECONNECT_NO_OLD_REWARD"), Await("COURIER_HOST_READY"),
        Game("client", reaches="RECONNECT_SINGLE_WALLET_EVENT")]),
    Run("inventory", "inventory-smoke", "INVENTORY", 100, room=True, steps=[
        Host(reaches="RECONNECTED_USE_ONCE"), Await("INVENTORY_HOST_READY"),
        Game("client", reaches="RECONNECT_PRIVACY")]),
    Run("business", "business-smoke", "BUSINESS", 240, [
        Host(state=newcomer(), reaches="PENDING_CARGO_PAID_ONCE"), Then,
        wait_for_an_offline_sale,
        Host("reload", player="host", reaches="EXACT_OFFLINE_PAYOUT")]),
    Run("taxi", "taxi-smoke", "TAXI", 250, [Host(reaches="TELEPORT_CANNOT_COMPLETE_ORDER")]),
    Run("taxi-client", "taxi-smoke", "TAXI", 250, [
        Server(),
        Game("client", reaches="WALKING_RESTORED")]),
    Run("first-delivery", "public-first-delivery", "DELIVERY", 480,
        [Server(), Game(state=newcomer())]),
    Run("first-delivery-phone", "public-first-delivery", "DELIVERY", 480,
        public_phone("first-delivery")),
    preview("courier"),
    preview("inventory"),
    Run("business-phone", "business-smoke", "BUSINESS", 240,
        [Server(), Phone("PENDING_CARGO_PAID_ONCE", state=newcomer(balance=870_000))]),
    Run("taxi-phone", "taxi-smoke", "TAXI", 250, [Server(), Phone("WALKING_RESTORED")]),
    Run("living", "living-smoke", "LIVING", 580,
        first_run_and_reload(CAREERIST, "ALL_GOALS_CLAIMED", "PROGRESSION_RELOADED")),
    Run("living-phone", "living-smoke", "LIVING", 580, [
        Server(),
        Phone("FIXTURE_READY", "android-seeded", state=CAREERIST, fixture="living-fixture.json")]),
    Run("housing", "housing-smoke", "HOUSING", 180, first_run_and_reload(
        newcomer(), "FRESH_TEST_ACCOUNT_FUNDED", "OWNERSHIP_AND_BALANCE_RELOADED")),
    Run("housing-phone", "housing-smoke", "HOUSING", 180,
        [Server(), Phone("APARTMENT_PURCHASED", state=newcomer(balance=510_000))]),
    Run("lifestyle", "lifestyle-smoke", "LIFESTYLE", 400,
        first_run_and_reload(newcomer(), "TEST_ACCOUNT_FUNDED", "BODY_BALANCE_RELOADED")),
    Run("lifestyle-phone", "lifestyle-smoke", "LIFESTYLE", 400,
        [Server(), Phone("SPORT_FORM", state=newcomer(balance=22_000))]),
    Run("meeting", "meeting-smoke", "MEETING", 240, [
        Host(reaches="FRIEND_LEFT"), Await("MEETING_CHECK JOINED"),
        Game("client", reaches="STAYS_IN_THE_STREET")]),
    Run("city", "city-smoke", "CITY", 240, [
        Host(reaches="INDEPENDENT_WALLETS"), Await("CITY_HOST_READY"),
        Game("client", reaches="REMOTE_JACKET_RENDERED")]),
    Run("city-capture", "city-smoke", "CITY", 240, gl=True,
        steps=[Server(), Game("capture", reaches="RECONNECT_FREE_SWITCH")]),
    Run("city-phone", "city-smoke", "CITY", 240, [Server(), Phone("RECONNECT_FREE_SWITCH")]),
    Run("mosque", "mosque-smoke", "MOSQUE", 320, [
        Host(state=newcomer(), reaches="INDEPENDENT_REWARDS"), Await("MOSQUE_HOST_READY"),
        Game("client", state=newcomer(), reaches="RECONNECT_REWARD_PERSISTED")]),
    Run("mosque-capture", "mosque-smoke", "MOSQUE", 320, gl=True,
        steps=[Server(), Game("capture", state=newcomer(), reaches="RECONNECT_REWARD_PERSISTED")]),
    Run("mosque-phone", "mosque-smoke", "MOSQUE", 320,
        [Server(), Phone("RECONNECT_REWARD_PERSISTED", state=newcomer())]),
    Run("contract-finder", "public-contract-finder", "FINDER", 240,
        [Server(), Game(state=newcomer())]),
    Run("contract-finder-phone", "public-contract-finder", "FINDER", 240,
        public_phone("contract-finder")),
    Run("event-hud", "public-event-hud", "EVENTHUD", 240, [Server(), Game(state=newcomer())],
        same_day=True),
    Run("event-hud-phone", "public-event-hud", "EVENTHUD", 240, same_day=True,
        steps=public_phone("event-hud")),
    Run("mall", "public-mall-smoke", "MALL", 480, mall_visitors("SIGN_ATLAS_CURRENT_8"), gl=True),
    # Its limit is too short for the tour of all four malls.
    Run("mall-visual", "public-mall-smoke", "MALL", 100, gl=True,
        steps=mall_visitors("INTERIOR_CHAT_5", ZOLVAN_MALL_VISUAL_ONLY=1)),
    Run("starter-garage", "starter-garage-smoke", "GARAGE", 200, [
        Host(None, state=CAR_BUYER, reaches="PERSISTENCE_FLUSHED"), Then,
        Host(None, env={"ZOLVAN_GARAGE_RESTORE": 1}, reaches="PAYMENT_PERSISTED_ONCE")]),
    Run("starter-garage-phone", "starter-garage-smoke", "GARAGE", 200, [
        Server(),
        Phone("ANDROID_STORED", None, state=CAR_BUYER, fixture="starter-garage-fixture.json",
              endpoints=True)]),
]
