#!/usr/bin/python3
"""What passes the port of the sandbox's proxy core, between curl and a web server."""
import contextlib
import errno
import http.server
import json
import socket
import subprocess
import threading
import unittest

from played_program import PATIENCE, UPDATE, PlayedProgram, free_port, group, node


class Site(http.server.BaseHTTPRequestHandler):
    """Answers what it was asked; /endless goes on until the client leaves."""

    protocol_version = "HTTP/1.1"

    def do_GET(self):
        body = self.rfile.read(int(self.headers.get("content-length", 0)))
        answer = self.server.pages.get(self.path) or f"{self.command} {self.headers['host']}{self.path} {len(body)}\n"
        self.send_response(200)
        self.send_header("content-length", str(len(answer) if self.path != "/endless" else 1 << 50))
        self.send_header("subscription-userinfo", "upload=1; download=2; total=3; expire=4")
        self.end_headers()
        self.wfile.write(answer.encode())
        while self.path == "/endless":
            self.wfile.write(bytes(1 << 20))

    do_POST = do_GET

    def log_message(self, *_):
        pass


def browse(way, port, *arguments):
    """Asks through the port by "http", "connect" or "socks5h", and answers what came, "" for nothing."""
    proxy = f"{'http' if way == 'connect' else way}://127.0.0.1:{port}"
    command = ["curl", "-sS", "--max-time", str(PATIENCE), "--noproxy", "", "--proxy", proxy, *arguments]
    if way == "connect":
        command.insert(1, "--proxytunnel")
    return subprocess.run(command, capture_output=True, text=True, check=False).stdout


class CoreTrafficTest(unittest.TestCase):
    def setUp(self):
        self.program = PlayedProgram()
        self.addCleanup(self.program.close)
        self.site = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Site)
        self.site.pages = {}
        self.site.handle_error = lambda *_: None  # clients that leave early
        threading.Thread(target=self.site.serve_forever, daemon=True).start()
        self.addCleanup(self.site.server_close)
        self.addCleanup(self.site.shutdown)
        self.port = free_port()

    def lead_here(self, *hosts):
        self.program.switch(hosts={host: f"127.0.0.1:{self.site.server_port}" for host in hosts})

    def connect(self, document, **selected):
        self.assertEqual(self.program.start_with({"mixed-port": self.port, **document}, **selected), "")
        self.assertIs(self.program.result("startListener"), True)

    def test_carries_what_comes_by_http_and_socks(self):
        self.lead_here("a.test", "b.test")
        self.connect({"proxies": [node("A")], "rules": ["DOMAIN,bad.test,REJECT", "MATCH,A"]})
        upload = self.program.directory / "upload"
        upload.write_bytes(bytes(3 << 20))
        for way in ("http", "connect", "socks5h"):
            answer = browse(way, self.port, "http://a.test/1?x=//y", "http://b.test")
            self.assertEqual(answer, "GET a.test/1?x=//y 0\nGET b.test/ 0\n", way)
            answer = browse(way, self.port, "--data-binary", f"@{upload}", "http://a.test/")
            self.assertEqual(answer, f"POST a.test/ {3 << 20}\n", way)
            self.assertEqual(browse(way, self.port, "http://bad.test/"), "")
        self.assertIn("502", browse("http", self.port, "-i", f"http://127.0.0.1:{free_port()}/"))

        total = self.program.result("getTotalTraffic", True)
        self.assertGreater(total["up"], 9 << 20)
        self.assertGreater(total["down"], 0)
        self.assertGreater(self.program.result("getTraffic", False)["up"], 0)
        self.program.result("resetTraffic")
        self.assertEqual(self.program.result("getTotalTraffic", False), {"up": 0, "down": 0})

    def test_takes_the_first_rule_that_fits_and_what_its_group_chose(self):
        program = self.program
        site = self.site.server_port
        ways = {  # host → mode, rule, payload, chains
            "www.site.test": ("rule", "DOMAIN-SUFFIX", "site.test", ["B", "Inner", "Proxy"]),
            "keyword.test": ("rule", "DOMAIN-KEYWORD", "word", ["Chain", "B", "Inner", "Proxy"]),
            "mysite.test": ("rule", "MATCH", "", ["A"]),
            "set.test": ("rule", "DOMAIN", "set.test", ["B"]),
            "127.0.0.1": ("rule", "IP-CIDR", "127.0.0.0/8", ["DIRECT"]),
            "any.test": ("global", "", "", ["A", "GLOBAL"]),
            "some.test": ("direct", "", "", ["DIRECT"]),
        }
        self.lead_here(*ways)
        document = {
            "proxies": [node("A"), node("B"), node("Chain", **{"dialer-proxy": "Proxy"})],
            "proxy-groups": [group("Proxy", "select", "A", "Inner"), group("Inner", "select", "A", "B")],
            "rule-providers": {"own": {"type": "inline", "behavior": "classical", "payload": ["DOMAIN,set.test"]}},
            "rules": [
                "GEOSITE,test,REJECT",
                "RULE-SET,own,B",
                "DOMAIN-SUFFIX,site.test,Proxy",
                "DOMAIN,www.site.test,REJECT",
                "DOMAIN-KEYWORD,word,Chain",
                "IP-CIDR,127.0.0.0/8,DIRECT,no-resolve",
                f"DST-PORT,{site},REJECT",
                "MATCH,A",
            ],
        }
        self.connect(document, Proxy="Inner", GLOBAL="A")
        program.result("changeProxy", {"group-name": "Inner", "proxy-name": "B"})
        for host, (mode, rule, payload, chains) in ways.items():
            program.result("updateConfig", {**UPDATE, "mixed-port": self.port, "mode": mode})
            port = site if host == "127.0.0.1" else 80
            self.assertNotEqual(browse("http", self.port, f"http://{host}:{port}/"), "", host)
            told = program.event("request")
            self.assertEqual((told["rule"], told["rulePayload"], told["chains"]), (rule, payload, chains))
            self.assertEqual(told["metadata"]["host"] or told["metadata"]["destinationIP"], host)
            self.assertEqual(told["metadata"]["destinationPort"], str(port))
            noted = program.lines("core-connections.jsonl")[-1]
            self.assertEqual(noted, {"host": host, "port": port, "rule": rule, "chains": chains})

    def test_tells_why_the_port_cannot_be_opened(self):
        program = self.program
        taken = socket.create_server(("127.0.0.1", 0))
        self.addCleanup(taken.close)
        taken_port = taken.getsockname()[1]
        in_use = {"listener": "mixed", "reason": "address_in_use", "os_error_code": errno.EADDRINUSE}
        in_use["port"] = taken_port
        program.start_with({"mixed-port": taken_port, "proxies": []})
        failure = program.error("startListener")
        self.assertEqual((failure["code"], failure["details"]), ("listener_not_ready", in_use))

        # A change that fails leaves the running port as it is; one that works moves it.
        url = f"http://127.0.0.1:{self.site.server_port}/"
        first, second = self.port, free_port()
        program.set_up({"mixed-port": first, "proxies": []})
        program.result("startListener")
        self.assertEqual(program.error("updateConfig", {**UPDATE, "mixed-port": taken_port})["details"], in_use)
        self.assertNotEqual(browse("http", first, url), "")
        program.set_up({"mixed-port": second, "allow-lan": True, "proxies": []})
        self.assertEqual(browse("http", first, url), "")
        self.assertNotEqual(browse("http", second, url), "")

        tun = {**UPDATE, "mixed-port": second, "tun": {"enable": True}}
        refused = program.error("updateConfig", tun)["details"]
        self.assertEqual((refused["listener"], refused["reason"]), ("tun", "access_denied"))
        (program.directory / "mac.json").write_text(json.dumps({"privileged": [str(program.core)]}))
        program.error("updateConfig", tun)  # the rights come with the next start
        program.stop()
        program.start_with({"mixed-port": second, "tun": {"enable": True}, "proxies": []})
        self.assertIs(program.result("startListener"), True)

    def test_answers_calls_while_much_passes_and_ends_connections(self):
        program = self.program
        nodes = [node(f"Node {number}") for number in range(2000)]
        names = [entry["name"] for entry in nodes]
        groups = [group(f"Group {number}", "url-test", *names[number * 40 : number * 40 + 40]) for number in range(50)]
        self.connect({"proxies": nodes, "proxy-groups": groups})
        url = f"http://127.0.0.1:{self.site.server_port}/endless"
        command = ["curl", "-s", "--noproxy", "", "--proxy", f"socks5://127.0.0.1:{self.port}", "-o", "/dev/null", url]
        for method in ("closeConnections", "stopListener"):
            with contextlib.ExitStack() as downloads:
                running = [downloads.enter_context(subprocess.Popen(command)) for _ in range(3)]
                program.result("resetTraffic")
                while program.result("getTotalTraffic", False)["down"] < 50 << 20:
                    self.assertEqual(len(program.result("getProxies")["proxies"]), 2053)
                program.result("resetConnections")
                self.assertEqual([download.poll() for download in running], [None] * 3)
                program.result(method)
                self.assertNotIn(0, [download.wait(PATIENCE) for download in running])

    def test_loads_the_nodes_of_a_provider(self):
        program = self.program
        self.site.pages["/nodes"] = json.dumps({"proxies": [node("A"), node("B")]})
        self.lead_here("provider.test")
        path = "profiles/providers/7/proxies/list"
        provider = {"type": "http", "url": "http://provider.test/nodes", "path": str(program.home / path)}
        document = {"proxy-providers": {"P": provider}, "proxy-groups": [group("G", "select", use=["P"])]}
        program.start_with(document, G="B")
        self.assertEqual(program.event("loaded"), "P")
        info = program.result("getExternalProvider", "P")
        self.assertEqual((info["count"], info["vehicle-type"]), (2, "HTTP"))
        self.assertEqual(info["subscription-info"], {"Upload": 1, "Download": 2, "Total": 3, "Expire": 4})
        self.assertEqual(program.result("getExternalProviders"), [info])
        described = program.result("getProxies")["proxies"]["G"]
        self.assertEqual((described["all"], described["now"]), (["A", "B"], "B"))
        self.assertEqual(program.result("clearEffect", 7), "")
        self.assertFalse((program.home / path).exists())


if __name__ == "__main__":
    unittest.main()
