from ..backend import newcomer
from ..launcher import play_repeatedly
from ..load import steer_load_test
from ..steps import Await, Game, Host, Phone, Run, Server, Then, keys, preview, screen_point, tap


def unused_ticket(stage):
    return stage.backend.ticket(stage.account("replay"))


def two_drags(match):
    """One finger pushes the joystick forward while another turns the camera."""
    x1, y1, x2, y2 = map(float, match.groups())
    points = [(x1, y1), (x1, y1 - 60), (x2, y2), (x2 + 80, y2)]
    return ["drags 0.5 " + " ".join(screen_point(*point) for point in points)]


def public_player(label, reaches="SESSION_STABLE_60_SECONDS", **env):
    return Game(name=label, state=newcomer(), reaches=reaches,
                env={"ZOLVAN_PUBLIC_LABEL": label, **env})


def topdown(name, flag, reaches, player=None, limit=420, **options):
    player = {"mode": "client", "flags": [flag], "reaches": reaches, **(player or {})}
    return Run(name, "topdown-smoke", "TOPDOWN", limit, gl=True, steps=[Server(), Game(**player)],
               **options)


RUNS = [
    Run("play", flag="", marker="", limit=120, steps=[play_repeatedly]),
    Run("network", "smoke", "SMOKE", 90, room=True, steps=[
        Host(reaches="REMOTE_RECONNECTED"), Await("SMOKE_HOST_READY"),
        Game("client", reaches="CLIENT_RECONNECTED")]),
    Run("door", "door-smoke", "DOOR", 90, room=True, steps=[
        Host(reaches="RECONNECTED_CLIENT_CLOSED"), Await("DOOR_HOST_READY_OPEN"),
        Game("client", reaches="CLIENT_RECONNECT_INTERACTION")]),
    preview("door"),
    Run("persistence", "persistence-smoke", "PERSISTENCE", 75, room=True, steps=[
        Server(),
        Game("cancel", reaches="CANCEL_NO_LATE_CONNECT"), Then,
        Game("reject", reaches="INVALID_REPLAY_OR_UNAVAILABLE_NO_SPAWN"), Then,
        Game("replay", env={"ZOLVAN_TEST_TICKET": unused_ticket},
             reaches="VALID_TICKET_ONE_PLAYER"), Then,
        Game("earn", launch=True, reaches="EARNED_500_AND_PICKED_MEDKIT"), Then,
        Game("restore", player="earn", launch=True, reaches="RESTORED_500_AND_MEDKIT"), Then,
        Game("fresh", launch=True, reaches="SECOND_ACCOUNT_INDEPENDENT")]),
    Run("alpha-load", "alpha-load", "LOAD", 1500, [steer_load_test]),
    Run("public-server", "public-server-smoke", "PUBLIC", 300, env={"ZOLVAN_PUBLIC_RUN": "meet"},
        steps=[Server(), public_player("a"), public_player("b"), Then,
               public_player("b", "PROFILE_RESTORED_AFTER_RECONNECT", ZOLVAN_PUBLIC_RESTORE=1)]),
    Run("unified", "public-unified", "UNIFIED", 200, [Server(), Game(launch=True)]),
    Run("menu", "public-menu", "MENU", 200, [Server(), Game(state=newcomer())]),
    Run("menu-phone", "public-menu", "MENU", 200,
        [Server(), Phone("ANDROID_FIXTURE", None, state=newcomer(), fixture="menu-fixture.json")]),
    Run("diagnostics", "diagnostics-smoke", "DIAGNOSTICS", 35, [Host(None)], room=True,
        env={"ZOLVAN_SERVER_FPS": 60}),
    Run("experience", "experience-smoke", "EXPERIENCE", 240, gl=True, steps=[
        Server(),
        Game("client", reaches="RIVER_LOADED")]),
    Run("experience-phone", "experience-smoke", "EXPERIENCE", 240, gl=True, steps=[
        Server(),
        Phone("TOUCH_MENU_OPEN", answers={r"EXPERIENCE_TAP (\d+) (\d+)": tap})]),
    Run("floating-input", "floating-input-smoke", "FLOATING", 30, [Game()]),
    Run("floating-input-phone", "floating-input-smoke", "FLOATING", 80, [
        Game(phone=True, answers={r"FLOATING_TOUCH (\d+) (\d+) (\d+) (\d+)": two_drags},
             reaches="REAL_ANDROID_RELEASE")]),
    Run("cyber", "cyber-smoke", "CYBER", 240, [
        Host(reaches="FINAL_DISCONNECT"), Await("CYBER_HOST_READY"),
        Game("client", flags=["cyber-visual"], state=newcomer(balance=10_000_000), gl=True,
             reaches="VISIBLE_BUTTON_CAPTION_FITS"), Then,
        Game("reconnect", player="client", reaches="IMPLANTS_PERSIST_AFTER_RECONNECT")]),
    Run("growth", "growth-smoke", "GROWTH", 360, [
        Server(flags=["growth-diagnostics"]),
        Game("client", reaches="RELOGIN_CANNOT_SKIP_REST"), Await("GROWTH_PHYSICS", by="server")]),
    Run("growth-view", "growth-smoke", "GROWTH", 360, gl=True, steps=[
        Server(),
        Game("view", reaches="DEVELOPMENT_CLOSED")]),
    Run("growth-cars", "growth-smoke", "GROWTH", 360,
        [Server(), Game("cars", reaches="TWO_SUV_TWO_CABRIOLET")]),
    Run("growth-phone", "growth-smoke", "GROWTH", 360, [Server(), Phone("SOCIAL_LEVEL_BONUSES")]),
    Run("growth-view-phone", "growth-smoke", "GROWTH", 360, gl=True,
        steps=[Server(), Phone("DEVELOPMENT_VISIBLE", "android-view")]),
    Run("navigation", "navigation-smoke", "NAVIGATION", 240, gl=True, steps=[
        Server(),
        Game("client", reaches="CONTROLS_RESTORED_AT_END")]),
    Run("navigation-phone", "navigation-smoke", "NAVIGATION", 240, gl=True, steps=[
        Server(),
        Phone("ESC_KEY_CLOSES_MAP", answers={
            r"NAVIGATION_TAP (\d+) (\d+)": tap,
            "NAVIGATION_KEY open": keys("M"),
            "NAVIGATION_KEY close": keys("Escape")})]),
    topdown("topdown", "work-compass", "COMPASS_ANDROID_CANCELLED"),
    topdown("topdown-controls", "controls-review", "controls-walking"),
    # Only a phone reaches this line, and only its flag's road is as short as this limit.
    topdown("topdown-phone", "controls-review", "NEW_ACCOUNT_CREATOR_READY", {
        "mode": "android", "phone": True, "state": newcomer(),
        "fixture": "topdown-fixture.json", "endpoints": True}, limit=70),
    # The one run that draws every frame, since it compares what the frames cost.
    topdown("topdown-render-audit", "render-audit", "AUDIT_OUTLINE_BeautifulRepeat",
            {"env": {"ZOLVAN_DRAW": "full"}}),
    topdown("topdown-landscape", "landscape-review", "LANDSCAPE_WEATHER_PRESERVES_MESHES"),
    topdown("topdown-personal", "personal-review", "PERSONAL_TEST_PIN_CLEANED", {"state": newcomer()}),
    topdown("topdown-quiz", "quiz-review", "QUIZ_RETURNS_CONTROL", same_day=True),
]
