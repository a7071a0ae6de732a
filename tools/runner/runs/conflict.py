import time

from ..backend import hero, item
from ..steps import Await, Game, Host, Phone, Run, Server, Then, preview, tap

DUEL = ("combat-duel",)
PISTOL = 3
BROKEN_ARM = {"fractured": 1, "injuryUntil": int(time.time()) + 86_400}
"""Something for the clinic to heal, so that it matters when it refuses to."""


def observer_folder(stage):
    return stage.folder / "observed"


def relay_observations(stage):
    """Tells the injury test's host, through empty files, what the phone has seen."""
    observer_folder(stage).mkdir()
    for sight in ("ready", "fracture", "severed", "recovered"):
        Await(f"INJURY_ANDROID_{sight.upper()}")(stage)
        (observer_folder(stage) / sight).touch()


def let_the_days_pass(stage):
    """The injury and the implant heal while the player is away; the care's cooldown runs on."""
    account = stage.account("client")
    past = int(time.time()) - 60
    recovery = {**stage.backend.load(account)["recovery"], "injuryUntil": past, "legsUntil": past}
    stage.backend.save(account, {"recovery": recovery})


def restart_server(stage):
    stage.stop(stage.server)
    Server()(stage)


def civic(name, mode, reaches):
    return Run(name, "civic-smoke", "CIVIC", 420, [
        Server(), Game(mode, reaches=reaches), Game("partner", reaches="LAWYER_ONE_PAYMENT"),
        Await("CIVIC_RESTART_READY", by=mode), restart_server])


def robbery_guest(name, player):
    return Run(name, "robbery-smoke", "ROBBERY", 240,
               [Server(arguments=["-zolvan-robbery-smoke", "seed"]), player])


RUNS = [
    Run("combat", "combat-smoke", "COMBAT", 210, [
        Server(),
        Game("client", reaches="TRAINER_RECOVERS")]),
    Run("combat-duel", "combat-smoke", "COMBAT", 210, [
        Server(),
        Game("client", flags=DUEL, reaches="PVP_RECOVERY_REPLICATED"),
        Game("android", flags=DUEL, launch=True, reaches="PLAYER_RECOVERY")]),
    Run("health", "health-smoke", "HEALTH", 100, room=True, steps=[
        Host(reaches="DISCONNECT_PRUNES_ZONE"), Await("HEALTH_HOST_READY_UNCONSCIOUS"),
        Game("client", reaches="REMOTE_OWNER_UI_SYNC")]),
    Run("release-health", "release-health-smoke", "HEALTH", 100, room=True, steps=[
        Host(None, name="host", program="zolvan-server",
             env={"ZOLVAN_BACKEND_URL": lambda stage: stage.backend.url})]),
    preview("health"),
    Run("combat-phone", "combat-smoke", "COMBAT", 210,
        [Server(), Phone("COMBAT_CAPTURE knockout")]),
    Run("peace", "peace-smoke", "PEACE", 240, [Host(reaches="VEHICLE_INSIDE_EJECTED")]),
    Run("peace-client", "peace-smoke", "PEACE", 240,
        [Server(), Game("client", reaches="OUTSIDE_RELOAD_COMPLETES")]),
    Run("peace-phone", "peace-smoke", "PEACE", 240, [
        Server(),
        Phone("FIXTURE", fixture="peace-fixture.json")]),
    Run("weapons", "weapons-smoke", "WEAPONS", 230,
        [Server(), Game("client", reaches="PURCHASE_PERSISTS_AFTER_RECONNECT")]),
    Run("weapons-phone", "weapons-smoke", "WEAPONS", 230,
        [Server(), Phone("WEAPONS_TAP", answers={r"WEAPONS_TAP (\d+) (\d+)": tap})]),
    Run("injury", "injury-smoke", "INJURY", 230, gl=True, steps=[
        Host("local", reaches="DEBRIS_EXPIRES")]),
    Run("injury-observed", "injury-smoke", "INJURY", 230, gl=True, steps=[
        Host(env={"ZOLVAN_TEST_INJURY_COORD": observer_folder}, reaches="OBSERVER_SAW_RECOVERY"),
        Await("INJURY_OBSERVER_WAIT"),
        Phone("REMOTE_RECOVERY", fixture="injury-fixture.json"),
        relay_observations]),
    Run("recovery", "recovery-smoke", "RECOVERY", 360, [
        Host(reaches="EXPIRED_DISCONNECT"), Await("RECOVERY_HOST_READY"),
        Game("client", state=hero(balance=10_000_000, recovery=BROKEN_ARM),
             reaches="UI_REHAB_SUCCESS"), Then,
        Game("reconnect", player="client", reaches="HALF_BONUS_AFTER_RECONNECT"), Then,
        let_the_days_pass,
        Game("expired", player="client", reaches="FULL_BONUS_AFTER_COMPLETION")]),
    Run("roles", "roles-smoke", "ROLES", 460,
        [Server(), Game("client", reaches="CUSTODY_EXPIRES"),
         Game("partner", reaches="PVP_HEAL_REPLICATED")]),
    Run("roles-phone", "roles-smoke", "ROLES", 460, [Server(), Phone("CAPTURE bandit")]),
    Run("events", "events-smoke", "EVENTS", 420, [Host(None, reaches="DRUNK_DRIVING_REJECTED")]),
    Run("events-phone", "events-smoke", "EVENTS", 420, [
        Server(),
        Phone("DRINK_REPLICATED", fixture="events-fixture.json", state=hero(balance=15_000))]),
    Run("robbery", "robbery-smoke", "ROBBERY", 240, [
        Host(reaches="UNCONSCIOUS_DROPS_BAG"), Await("VEHICLES_SPAWNED"),
        Game("partner", reaches="ARREST_REPLICATES")]),
    robbery_guest("robbery-client", Game("client", reaches="BANK_ESCAPE_SINGLE_PAYOUT")),
    robbery_guest("robbery-phone", Phone("BANK_IN_JOURNAL")),
    civic("civic", "client", "PATROL_ONE_REWARD"),
    civic("civic-justice", "justice", "SENTENCE_NOT_RESET_BY_RESTART"),
    Run("civic-phone", "civic-smoke", "CIVIC", 420, [
        Server(),
        Phone("LOGIN_FIXTURE", fixture="civic-fixture.json")]),
    Run("boxing", "boxing-smoke", "BOXING", 330, [
        Host(reaches="FINITE_VERTICES"), Then,
        Host("reload", player="host", reaches="REST_SAVED")]),
    Run("boxing-advanced", "boxing-smoke", "BOXING", 330,
        [Host("advanced", state=hero(boxingXp=300), reaches="UPPERCUT_ACCEPTED")]),
    Run("boxing-phone", "boxing-smoke", "BOXING", 330, [
        Server(flags=["damage-fixture"]), Await("DAMAGE_FIXTURE_READY"),
        Phone("DAMAGE_LATE_JOIN_STATE", fixture="boxing-fixture.json")]),
    Run("shooting", "shooting-smoke", "SHOOTING", 330, [
        Host(reaches="MUTUAL_EXCLUSION"), Then,
        Host("reload", player="host", reaches="FIRST_TIER_RELOADED")]),
    Run("shooting-advanced", "shooting-smoke", "SHOOTING", 330, [
        Host("advanced", state=hero(shootingXp=900, items=[item(PISTOL)]),
             reaches="MAXIMUM_BONUS_BOUNDS")]),
    Run("shooting-phone", "shooting-smoke", "SHOOTING", 330,
        [Server(), Phone("FIXTURE", fixture="shooting-fixture.json")]),
]
