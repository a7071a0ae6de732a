from ..steps import Await, Game, Host, Run, Server, Then

RUNS = [
]
