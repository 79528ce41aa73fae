#!/usr/bin/python3
"""The sandbox's backend, asked as the program asks it."""
import json
import select
import socket
import ssl
import subprocess
import tempfile
import time
import unittest
from pathlib import Path
from urllib.parse import urlsplit

from cryptography.exceptions import InvalidSignature
from cryptography.hazmat.primitives.asymmetric.ed25519 import Ed25519PrivateKey

from sandbox_backend import (CLASSIC, LOGIN, SANDBOX, SECURE, BackendTest, Device, SandboxBackend, derive_key, from_text,
                             is_open, wait_until)

RULES = "/api/v1/guest/comm/config"


class ConfigurationTest(BackendTest):
    def test_each_copy_opens_with_the_keys_of_the_deployment(self):
        first = self.backend.configuration(0)
        emergency = json.loads((self.backend.directory / "assets/config/ConFigOss4.emergency.json").read_text())
        self.assertEqual(first["Authentication"], self.backend.deployment["authentication"])
        self.assertEqual(self.backend.configuration(1), first)
        self.assertEqual(self.backend.open(emergency), first)

    def test_a_spoiled_copy_shows(self):
        self.backend.switch(answers={"a /ConFigOss4.json": {"tamper": "ciphertext"}})
        self.assertRaises(InvalidSignature, self.backend.configuration, 0)
        self.assertEqual(self.backend.configuration(1)["hosts"], self.hosts)

    def test_https_hosts_are_trusted_by_the_authority_alone(self):
        self.backend.switch(config={"hosts": ["https://localhost:{secureA}", "https://127.0.0.1:{untrusted}"]})
        trusted, untrusted = self.backend.configuration()["hosts"]
        self.assertEqual(self.backend.ask(trusted + RULES)[0], 200)
        self.assertRaises(ssl.SSLCertVerificationError, self.backend.ask, untrusted + RULES)


class AccountTest(BackendTest):
    def test_a_session_holds_on_both_hosts_and_after_a_restart(self):
        login = self.sign_in()
        self.backend.stop()
        self.backend.start()
        for host in self.hosts:
            status, answer = self.backend.ask(host + "/api/v1/user/getSubscribe", Authorization=login["auth_data"])
            self.assertEqual((status, answer["data"]["token"]), (200, login["token"]))
        self.assertIn("香港 01", self.backend.ask(answer["data"]["subscribe_url"])[1])

    def test_who_isn_t_known_is_told_so(self):
        for address, form in ((LOGIN, CLASSIC | {"password": "wrong"}), ("/api/v1/user/getSubscribe", None)):
            status, answer = self.backend.ask(self.hosts[0] + address, form=form)
            self.assertEqual(status, 401)
            self.assertTrue(answer["message"])


class SwitchesTest(BackendTest):
    def test_a_list_is_used_up_also_over_a_restart(self):
        self.backend.switch(answers={"a " + RULES: [{"status": 503}, None, {"status": 429, "body": {"message": "x"}}]})
        ask = lambda: self.backend.ask(self.hosts[0] + RULES)
        self.assertEqual(ask(), (503, ""))
        self.assertEqual(self.backend.ask(self.hosts[1] + RULES)[0], 200)
        self.assertEqual(ask()[0], 200)
        self.backend.stop()
        self.backend.start()
        self.assertEqual(ask(), (429, {"message": "x"}))
        self.assertEqual(ask()[0], 200)

    def test_a_refused_host_closes_its_ports_and_gets_them_back(self):
        with socket.create_connection(("127.0.0.1", urlsplit(self.hosts[0]).port), timeout=10) as connection:
            self.backend.switch(refuse=["a"])
            self.assertEqual(connection.recv(1), b"")
        wait_until(lambda: not self.is_open(0))
        self.assertTrue(self.is_open(1))
        self.backend.switch()
        wait_until(lambda: self.is_open(0))

    def test_a_delayed_answer_holds_up_nobody_else(self):
        self.backend.switch(answers={"a " + RULES: {"delay": 1000}})
        with socket.create_connection(("127.0.0.1", urlsplit(self.hosts[0]).port)) as slow:
            slow.sendall(f"GET {RULES} HTTP/1.1\r\n\r\n".encode())
            self.assertEqual(self.backend.ask(self.hosts[1] + RULES)[0], 200)
            self.assertEqual(select.select([slow], [], [], 0)[0], [])
            self.assertTrue(slow.recv(1))

    def test_each_request_is_kept_as_it_came(self):
        self.sign_in(host=1)
        request = self.backend.requests()[-1]
        self.assertEqual((request["host"], request["method"], request["path"], request["body"]),
                         ("b", "POST", LOGIN, CLASSIC))


class GatewayTest(BackendTest):
    def setUp(self):
        super().setUp()
        self.device = Device(self.backend)

    def register(self, account=SECURE):
        token = self.sign_in(account)["token"]
        return self.device.call("register_device", user_token=token, device_public_key=self.device.key_text)

    def test_key_derivation(self):
        head = {"kid": "sandbox-1", "request_id": "000102030405060708090a0b0c0d0e0f"}
        for direction, beginning in (("request", "f1dffda2fe7f221b580ab7d5d1b889ac"),
                                     ("response", "bc0864fb2fd0e3c1d159743add3783e1")):
            key = derive_key(bytes(range(32)), "tarsil-subscription-v2", head, direction)
            self.assertEqual(key.hex()[:32], beginning)

    def test_from_registration_to_the_profile(self):
        self.device.id = self.register()["device_id"]
        ticket = self.device.call("issue_ticket")["ticket"]
        profile = self.device.call("redeem_ticket", host=1, ticket=ticket)
        self.assertIn("香港 01", from_text(profile["profile"]).decode())
        self.assertEqual(self.device.call("redeem_ticket", ticket=ticket), "invalid_ticket")
        self.assertTrue(self.device.call("get_summary")["subscribe_url"])
        self.assertTrue(all(node["name"] for node in self.device.call("get_nodes")["nodes"]))
        self.assertEqual(self.device.call("revoke_device"), {})
        self.assertEqual(self.device.call("get_nodes"), "device_not_registered")

    def test_a_signed_sign_in_opens_the_account_api_too(self):
        login = self.device.call("login_device", device_public_key=self.device.key_text, **SECURE)
        self.assertEqual(login["token"], login["subscription"]["token"])
        status, _ = self.backend.ask(self.hosts[0] + "/api/v1/user/info", Authorization=login["auth_data"])
        self.assertEqual(status, 200)

    def test_refusals(self):
        self.assertEqual(self.register(CLASSIC), "not_in_gray_allowlist")
        self.device.id = self.register()["device_id"]
        call = self.device.call
        self.assertEqual(call("get_nodes", timestamp=int(time.time()) - 310), "request_expired")
        self.assertTrue(call("get_nodes", nonce="once")["nodes"])
        self.assertEqual(call("get_nodes", nonce="once"), "replayed_request")
        self.backend.switch(answers={"op:get_nodes": [{"error": "rate_limited"}, {"body": {"status": 1, "data": []}}]})
        self.assertEqual([call("get_nodes"), call("get_nodes")], ["rate_limited", []])
        self.assertEqual(call("get_nodes", key=Ed25519PrivateKey.generate()), "invalid_device_signature")

    def test_an_answer_is_lost_before_or_after_the_effect(self):
        self.device.id = self.register()["device_id"]
        for moment in "before", "after":
            ticket = self.device.call("issue_ticket")["ticket"]
            self.backend.switch(answers={"op:redeem_ticket": [{"drop": moment}]})
            self.assertRaises(ConnectionError, self.device.call, "redeem_ticket", ticket=ticket)
            is_used = self.device.call("redeem_ticket", ticket=ticket) == "invalid_ticket"
            self.assertEqual(is_used, moment == "after")


class ProcessTest(unittest.TestCase):
    def test_it_ends_with_a_killed_program(self):
        with tempfile.TemporaryDirectory() as folder:
            build = Path(folder)
            (build / "bin").mkdir()
            (build / "bin/Tarsil").touch()
            program = subprocess.Popen([SANDBOX / "launch", build, build / "run", "sleep", "60"])
            wait_until((build / "run/deployment.json").exists)
            port = json.loads((build / "run/backend-state.json").read_text())["ports"]["web"]
            self.assertTrue(is_open(port))
            program.kill()
            program.wait()
            wait_until(lambda: not is_open(port))

    def test_a_second_program_in_the_directory_shares_it(self):
        backend = SandboxBackend()
        self.addCleanup(backend.close)
        self.assertEqual(backend.run().communicate(), (b"ready\n", None))
        self.assertTrue(backend.configuration())


if __name__ == "__main__":
    unittest.main()
