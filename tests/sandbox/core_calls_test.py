#!/usr/bin/python3
"""What the sandbox's proxy core answers to the program's calls."""
import json
import struct
import unittest

from played_program import UPDATE, PlayedProgram, group, node

class CoreCallsTest(unittest.TestCase):
    def setUp(self):
        self.program = PlayedProgram()
        self.addCleanup(self.program.close)

    def test_talks_in_frames_and_ends_with_the_program(self):
        program = self.program
        program.switch(delays={"getMemory": 300})
        program.start()
        slow, quick = program.send("getMemory"), program.send("getIsInit")
        self.assertEqual(program.next_reply(), quick)
        self.assertGreater(program.reply(slow)["result"], 1_000_000)
        self.assertEqual(program.error("getCountryCode")["code"], "unsupported_method")
        self.assertEqual(program.error("getTraffic")["code"], "invalid_arguments")
        self.assertEqual(program.stop(), (0, ""))

        program.start()
        self.assertEqual(program.hang_up(), (0, ""))
        for broken in (struct.pack("<I", 0), struct.pack("<I", (64 << 20) + 1), struct.pack("<I", 2) + b"[]"):
            program.start()
            program.send_bytes(broken)
            self.assertEqual(program.ended()[0], 1)

    def test_insists_on_the_order_of_calls(self):
        program = self.program
        program.start()
        set_up = {"selected-map": {}, "test-url": ""}
        for method, arguments in (("setupConfig", set_up), ("updateConfig", UPDATE), ("startListener", None)):
            self.assertEqual(program.error(method, arguments)["code"], "core_not_initialised")
        self.assertIs(program.result("initClash", {"home-dir": str(program.home / "none"), "version": 14}), False)
        self.assertIs(program.result("getIsInit"), False)
        self.assertIs(program.result("initClash", {"home-dir": str(program.home), "version": 14}), True)
        self.assertIs(program.result("getIsInit"), True)
        self.assertIs(program.result("startListener"), False)
        self.assertTrue(program.set_up("").endswith("is empty"))
        self.assertIs(program.result("startListener"), True)
        self.assertEqual(program.result("getProxies")["all"], ["GLOBAL", "DIRECT", "REJECT"])

    def test_reads_documents_as_they_are_written(self):
        path = self.program.home / "profile.yaml"
        path.write_text(
            """
            z: on
            a: [no, 12:30, 0123, 2024-01-01, 1e5, "5", true, ~, -5, 1.50]
            8: &base {x: 1, y: 2}
            merged: {<<: *base, y: 3}
            rules: ["MATCH,DIRECT"]
            """
        )
        self.program.start()
        config = self.program.result("getConfig", str(path))
        self.assertEqual(list(config), ["z", "a", "8", "merged", "rule"])
        self.assertEqual(config["z"], "on")
        self.assertEqual(config["a"], ["no", "12:30", "0123", "2024-01-01", "1e5", "5", True, None, -5, 1.5])
        self.assertEqual(config["merged"], {"x": 1, "y": 3})
        for broken in ("a: [", "a: 1\na: 2", "a: &a [*a]", "- 1", ""):
            path.write_text(broken)
            self.assertEqual(self.program.error("getConfig", str(path))["code"], "config_invalid", broken)

    def test_names_the_fault_of_a_document(self):
        cases = (
            ({}, None),
            ({"proxies": None}, "neither"),
            ({"proxies": [node("A"), {"name": "B", "type": "ss", "server": "b"}]}, "port"),
            ({"proxy-groups": [group("A", "select", "DIRECT")]}, '"A" is used twice'),
            ({"proxy-groups": [group("G", "select", "X")]}, '"X"'),
            ({"proxy-groups": [group("G", "select", use=["P"])]}, '"P"'),
            ({"proxy-groups": [group("G", "select", "H"), group("H", "select", "G")]}, "circle"),
            ({"rules": ["DOMAIN,a.test,A,no-resolve", "AND,((DOMAIN,X),(DST-PORT,1)),A", "SUB-RULE,(X),Y"]}, None),
            ({"rules": ["MATCH,A", "IP-CIDR,10.0.0.0/8,X,no-resolve"]}, '"X"'),
            ({"rules": ["MATCH,GLOBAL", "MATCH"]}, '""'),
            ({"rules": ["IP-CIDR,10.0.0.x,DIRECT"]}, "10.0.0.x"),
        )
        self.program.start()
        path = self.program.home / "profile.yaml"
        for changes, fault in cases:
            path.write_text(json.dumps({"proxies": [node("A")], **changes}))
            answer = self.program.result("validateConfig", str(path))
            self.assertIn(fault, answer) if fault else self.assertEqual(answer, "")

    def test_reports_groups_and_takes_choices(self):
        program = self.program
        program.switch(nodes={"A": 90, "B": 30, "C": -1, "D": "hang"})
        document = {
            "proxies": [node(name) for name in "ABCD"],
            "proxy-groups": [
                group("Proxy", "select", "Auto", "A", "C", icon="i"),
                group("Auto", "url-test", "A", "B", "C", url="http://auto.invalid/"),
                group("Spare", "fallback", "C", "A", hidden=True),
            ],
        }
        self.assertEqual(program.start_with(document, Proxy="A", Spare="none", Nobody="A"), "")
        reply = program.result("getProxies")
        proxies = reply["proxies"]
        self.assertEqual(reply["all"], ["GLOBAL", "Proxy", "Auto", "Spare", *"ABCD", "DIRECT", "REJECT"])
        self.assertEqual(proxies["GLOBAL"]["all"], ["Proxy", "Auto", "Spare", *"ABCD"])
        self.assertEqual([proxies[name]["now"] for name in ("Proxy", "Auto", "Spare")], ["A", "B", "A"])
        self.assertEqual([proxies[name]["hidden"] for name in ("GLOBAL", "Proxy", "Spare")], [False, False, True])
        auto = {"name": "Auto", "type": "URLTest", "all": ["A", "B", "C"], "now": "B", "hidden": False}
        self.assertEqual(proxies["Auto"], {**auto, "testUrl": "http://auto.invalid/", "icon": ""})
        self.assertEqual(proxies["A"], {"name": "A", "type": "ss"})

        choices = (("Proxy", "Auto", True), ("Proxy", "B", False), ("Proxy", "", False), ("None", "A", False))
        for chosen_in, member, accepted in (*choices, ("Auto", "A", True)):
            answer = program.result("changeProxy", {"group-name": chosen_in, "proxy-name": member})
            self.assertEqual(answer == "", accepted, (chosen_in, member, answer))
        now = program.result("getProxies")["proxies"]
        self.assertEqual((now["Proxy"]["now"], now["Auto"]["now"]), ("Auto", "A"))
        program.result("changeProxy", {"group-name": "Auto", "proxy-name": ""})
        self.assertEqual(program.result("getProxies")["proxies"]["Auto"]["now"], "B")

        tests = {"Proxy": (30, True), "A": (90, True), "C": (0, False), "D": (0, False), "Nobody": (0, False)}
        for name, (value, successful) in tests.items():
            test = {"proxy-name": name, "timeout": 150, "test-url": "u"}
            expected = {"name": name, "url": "u", "value": value, "successful": successful}
            self.assertEqual(program.result("asyncTestDelay", test), expected)
        checked = {(delay["name"], delay["url"]) for delay in (program.event("delay") for _ in range(5))}
        addresses = {("ABC", "http://auto.invalid/"), ("CA", "http://test.invalid/")}
        self.assertEqual(checked, {(name, address) for names, address in addresses for name in names})

    def test_does_what_the_switches_say(self):
        program = self.program
        failure = {"code": "a", "message": "b", "details": {"c": 1}}
        answers = {"changeProxy": ["refused", None, "again"]}
        program.switch(answers=answers, errors={"getMemory": failure}, silent=["forceGc"])
        program.start_with({"proxies": [node("A")]})
        choice = {"group-name": "GLOBAL", "proxy-name": "A"}
        self.assertEqual([program.result("changeProxy", choice) for _ in range(2)], ["refused", ""])
        self.assertEqual(program.error("getMemory"), failure)
        program.send("forceGc")
        asked = program.send("getIsInit")
        self.assertEqual(program.next_reply(), asked)
        program.stop()
        program.start()
        self.assertEqual(program.result("changeProxy", choice), "again")
        self.assertNotEqual(program.result("changeProxy", choice), "again")

        calls = [(call["method"], call["answer"]) for call in program.lines("core-calls.jsonl")]
        self.assertEqual(calls[0], ("initClash", True))
        self.assertEqual(calls[2:4], [("changeProxy", "refused"), ("changeProxy", "")])
        self.assertEqual(calls[4:6], [("getMemory", {"error": failure}), ("forceGc", None)])

    def test_misbehaves_as_a_process(self):
        program = self.program
        program.switch(process={"ignoreTerm": True})
        program.start()
        program.process.terminate()
        self.assertIs(program.result("getIsInit"), False)
        self.assertEqual(program.hang_up()[0], 0)
        program.switch(process={"exitAfter": 300})
        program.start()
        self.assertEqual(program.ended()[0], 1)

    def test_sends_events(self):
        program = self.program
        program.start()
        with open(program.directory / "core-events.jsonl", "a", encoding="utf-8") as events:
            events.write('{"type":"crash","data":"out of memory"}\n')
        self.assertEqual(program.event("crash"), "out of memory")

        program.switch(answers={"updateGeoData": [None, "no network"]})
        for failure in ("", "no network"):
            self.assertEqual(program.result("updateGeoData", "GEOSITE"), failure)
            self.assertEqual(program.event("geoUpdate"), {"type": "GeoSite", "updating": True})
            ended = {"type": "GeoSite", "updating": False, "skipped": False}
            self.assertEqual(program.event("geoUpdate"), {**ended, "error": failure} if failure else ended)


if __name__ == "__main__":
    unittest.main()
