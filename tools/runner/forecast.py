"""Stands in for the public forecast service: a mild, nearly clear day, observed just now."""
import json
import threading
import time
from http.server import BaseHTTPRequestHandler, HTTPServer

HOUR = 3600
DAY = 24 * HOUR
MOSCOW_OFFSET = 3 * HOUR


def seconds_into_moscow_day(now):
    return (now + MOSCOW_OFFSET) % DAY


class _Handler(BaseHTTPRequestHandler):
    def do_GET(self):
        now = int(time.time())
        midnight = now - seconds_into_moscow_day(now)
        days = [midnight, midnight + DAY]
        body = json.dumps({
            "current": {"time": now, "temperature_2m": 14.5, "weather_code": 1, "cloud_cover": 20,
                        "snow_depth": 0},
            "daily": {"sunrise": [day + 6 * HOUR for day in days],
                      "sunset": [day + 19 * HOUR for day in days]},
        }).encode()
        self.send_response(200 if self.path.startswith("/v1/forecast?") else 404)
        self.send_header("Content-Type", "application/json")
        self.send_header("Content-Length", str(len(body)))
        self.end_headers()
        self.wfile.write(body)

    def log_message(self, *_):
        pass


def start():
    """Serves until the process ends; returns the base URL."""
    server = HTTPServer(("127.0.0.1", 0), _Handler)
    threading.Thread(target=server.serve_forever, daemon=True).start()
    return f"http://127.0.0.1:{server.server_port}"
