"""The run's account service, and characters prepared through its own calls."""
import json
import secrets
import time
import urllib.request
import uuid
from dataclasses import dataclass

PORT = 7771
SESSION_SECONDS = 3600

_direct = urllib.request.build_opener(urllib.request.ProxyHandler({}))


def hero(**state):
    """A character with a profile, which keeps the creator shut, and the given stored state."""
    profile = {"name": "Тимур", "endurance": 2, "strength": 2, "communication": 1, "reputation": 1,
               "customizationVersion": 1, "skin": 1, "hair": 1, "hairColor": 1}
    return {"profile": profile, **state}


def newcomer(**state):
    """A character that has not been created yet."""
    return state


def item(item_id, slot=0, quantity=1):
    return {"slot": slot, "itemId": item_id, "quantity": quantity}


@dataclass
class Account:
    login: str
    password: str
    token: str = ""
    account_id: str = ""
    character_id: str = ""

    def launch_record(self):
        return {"zolvan.session": self.token, "zolvan.login": self.login,
                "zolvan.expires": int((time.time() + SESSION_SECONDS) * 1000)}


class Backend:
    def __init__(self):
        self.url = f"http://127.0.0.1:{PORT}"
        self.credential = secrets.token_hex(24)

    def call(self, method, path, body=None, token=None):
        headers = {"Content-Type": "application/json"}
        if path.startswith("/internal/"):
            headers["X-Game-Server"] = self.credential
        if token:
            headers["Authorization"] = f"Bearer {token}"
        data = None if body is None else json.dumps(body).encode()
        request = urllib.request.Request(self.url + path, data, headers, method=method)
        with _direct.open(request, timeout=60) as reply:
            return json.loads(reply.read() or "{}")

    def create_account(self, login, state):
        account = Account(login, secrets.token_hex(12))
        credentials = {"login": login, "password": account.password}
        self.call("POST", "/api/auth/register", credentials)
        account.token = self.call("POST", "/api/auth/login", credentials)["accessToken"]
        ids = self.call("POST", "/internal/game-tickets/consume", {"ticket": self.ticket(account)})
        account.account_id, account.character_id = ids["accountId"], ids["characterId"]
        if state:
            self.save(account, state)
        return account

    def ticket(self, account):
        return self.call("POST", "/api/auth/game-ticket", {}, account.token)["ticket"]

    def load(self, account):
        return self.call("GET", f"/internal/characters/{account.character_id}/state")

    def save(self, account, changes):
        state = {**self.load(account), **changes, "saveId": str(uuid.uuid4())}
        self.call("PUT", f"/internal/characters/{account.character_id}/state", state)
