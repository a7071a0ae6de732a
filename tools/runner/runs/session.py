from ..backend import newcomer
from ..launcher import play_twice
from ..load import steer_load_test
from ..steps import Await, Game, Host, Run, Server, Then, keys, screen_point, tap


def unused_ticket(stage):
    return stage.backend.ticket(stage.account("replay"))


def two_drags(match):
    """One finger pushes the joystick forward while another turns the camera."""
    x1, y1, x2, y2 = map(float, match.groups())
    points = [(x1, y1), (x1, y1 - 60), (x2, y2), (x2 + 80, y2)]
    return ["drags 0.5 " + " ".join(screen_point(*point) for point in points)]


def public_player(label, **env):
    return Game(name=label, state=newcomer(), env={"ZOLVAN_PUBLIC_LABEL": label, **env})


def topdown(name, flag, player=None, **options):
    return Run(name, "topdown-smoke", "TOPDOWN", 420, gl=True,
               steps=[Server(), Game(**{"mode": "client", "flags": [flag], **(player or {})})],
               **options)


RUNS = [
    Run("play", flag="", marker="", limit=120, steps=[play_twice]),
    Run("network", "smoke", "SMOKE", 90, [Host(), Await("SMOKE_HOST_READY"), Game("client")],
        room=True),
    Run("door", "door-smoke", "DOOR", 90, [Host(), Await("DOOR_HOST_READY_OPEN"), Game("client")],
        room=True),
    Run("persistence", "persistence-smoke", "PERSISTENCE", 75, room=True, steps=[
        Server(),
        Game("cancel"), Then,
        Game("reject"), Then,
        Game("replay", env={"ZOLVAN_TEST_TICKET": unused_ticket}), Then,
        Game("earn", launch=True), Then,
        Game("restore", player="earn", launch=True), Then,
        Game("fresh", launch=True)]),
    Run("alpha-load", "alpha-load", "LOAD", 1500, [steer_load_test]),
    Run("public-server", "public-server-smoke", "PUBLIC", 300, env={"ZOLVAN_PUBLIC_RUN": "meet"},
        steps=[Server(), public_player("a"), public_player("b"), Then,
               public_player("b", ZOLVAN_PUBLIC_RESTORE=1)]),
    Run("unified", "public-unified", "UNIFIED", 200, [Server(), Game(launch=True)]),
    Run("menu", "public-menu", "MENU", 200, [Server(), Game(state=newcomer())]),
    Run("menu-phone", "public-menu", "MENU", 200,
        [Server(), Game(state=newcomer(), phone=True, fixture="menu-fixture.json")]),
    Run("diagnostics", "diagnostics-smoke", "DIAGNOSTICS", 35, [Host(None)], room=True,
        env={"ZOLVAN_SERVER_FPS": 60}),
    Run("experience", "experience-smoke", "EXPERIENCE", 240, [Server(), Game("client")], gl=True),
    Run("experience-phone", "experience-smoke", "EXPERIENCE", 240, gl=True, steps=[
        Server(),
        Game("android", launch=True, phone=True, answers={r"EXPERIENCE_TAP (\d+) (\d+)": tap})]),
    Run("floating-input", "floating-input-smoke", "FLOATING", 30, [Game()]),
    Run("floating-input-phone", "floating-input-smoke", "FLOATING", 80,
        [Game(phone=True, answers={r"FLOATING_TOUCH (\d+) (\d+) (\d+) (\d+)": two_drags})]),
    Run("cyber", "cyber-smoke", "CYBER", 240, [
        Host(), Await("CYBER_HOST_READY"),
        Game("client", flags=["cyber-visual"], state=newcomer(balance=10_000_000), gl=True), Then,
        Game("reconnect", player="client")]),
    Run("growth", "growth-smoke", "GROWTH", 360,
        [Server(flags=["growth-diagnostics"]), Game("client"), Await("GROWTH_PHYSICS", by="server")]),
    Run("growth-view", "growth-smoke", "GROWTH", 360, [Server(), Game("view")], gl=True),
    Run("navigation", "navigation-smoke", "NAVIGATION", 240, [Server(), Game("client")], gl=True),
    Run("navigation-phone", "navigation-smoke", "NAVIGATION", 240, gl=True, steps=[
        Server(),
        Game("android", launch=True, phone=True, answers={
            r"NAVIGATION_TAP (\d+) (\d+)": tap,
            "NAVIGATION_KEY open": keys("M"),
            "NAVIGATION_KEY close": keys("Escape")})]),
    topdown("topdown", "work-compass"),
    topdown("topdown-controls", "controls-review"),
    topdown("topdown-phone", "controls-review", {
        "mode": "android", "phone": True, "state": newcomer(),
        "fixture": "topdown-fixture.json", "endpoints": True}),
    # The one run that draws every frame, since it compares what the frames cost.
    topdown("topdown-render-audit", "render-audit", {"env": {"ZOLVAN_DRAW": "full"}}, yields=True),
    topdown("topdown-landscape", "landscape-review"),
    topdown("topdown-personal", "personal-review", {"state": newcomer()}),
    topdown("topdown-quiz", "quiz-review", same_day=True),
]
