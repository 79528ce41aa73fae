#!/usr/bin/python3
"""The account API of the sandbox: signing in, registering, and what belongs to an account."""
import json
import unittest

from sandbox_backend import CLASSIC, LOGIN, SECURE, BackendTest, Device

SEND_CODE = "/api/v2/passport/comm/sendEmailVerify"
REGISTER = "/api/v1/passport/auth/register"
RECOVER = "/api/v1/passport/auth/forget"
NEW = {"email": "new@tarsil.test", "password": " my own "}
OWN_ADDRESS = "203.0.113.20"


class AccountTest(BackendTest):
    def ask(self, path, login=None, language="en", **question):
        headers = {"Authorization": login["auth_data"]} if login else {}
        return self.backend.ask(self.hosts[0] + path, **question, **headers, **{"Accept-Language": language})

    def status(self, path, **question):
        return self.ask(path, **question)[0]

    def code(self):
        return json.loads((self.backend.directory / "mails.jsonl").read_text().splitlines()[-1])["code"]

    def test_wrong_passwords_are_counted_at_both_doors(self):
        wrong = SECURE | {"password": "wrong"}
        device = Device(self.backend)
        enter = lambda form: device.call("login_device", device_public_key=device.key_text, **form)
        self.assertEqual([self.status(LOGIN, form=wrong) for _ in range(3)], [401] * 3)
        self.assertEqual([enter(wrong), enter(wrong)], ["invalid_credentials"] * 2)
        self.assertEqual((enter(SECURE), self.status(LOGIN, form=SECURE)), ("rate_limited", 429))
        self.assertEqual(self.status(LOGIN, form=CLASSIC), 200)

    def test_a_refusal_speaks_the_language_of_the_question(self):
        texts = [self.ask(LOGIN, form=CLASSIC | {"password": "wrong"}, language=language)[1]["message"]
                 for language in ("zh-CN,en,*", "ja-JP,en,*")]
        self.assertEqual(texts, ["邮箱或密码错误", "Wrong e-mail or password"])

    def test_a_blocked_address_signs_in_no_more(self):
        login = self.sign_in(SECURE)
        fetch = lambda: self.ask("/api/v2/user/login-ip/fetch", login)[1]["data"]
        addresses = fetch()
        self.assertEqual([item["ip"] for item in addresses["items"]][0], OWN_ADDRESS)
        self.assertEqual(addresses["summary"]["unique_ip_count"], 5)
        self.assertEqual(addresses["summary"]["blocked_ip_count"], 1)

        form = {"ip": OWN_ADDRESS, "reason": "x"}
        self.assertIs(self.ask("/api/v2/user/login-ip/block", login, form=form)[1]["data"], True)
        self.assertEqual((fetch()["items"][0]["is_blocked"], fetch()["items"][0]["reason"]), (True, "x"))
        self.assertEqual(self.status(LOGIN, form=SECURE), 400)
        device = Device(self.backend)
        answer = device.call("login_device", device_public_key=device.key_text, **SECURE)
        self.assertEqual(answer, "ip_blocked")

        self.ask("/api/v2/user/login-ip/unblock", login, body=json.dumps({"ip": OWN_ADDRESS}))
        self.assertEqual(self.status(LOGIN, form=SECURE), 200)

    def test_an_account_has_few_devices(self):
        devices = [Device(self.backend) for _ in range(4)]
        enter = lambda device: device.call("login_device", device_public_key=device.key_text, **SECURE)
        ids = [enter(device)["device_id"] for device in devices[:3]]
        self.assertEqual(enter(devices[3]), "device_limit_reached")
        self.assertEqual(enter(devices[0])["device_id"], ids[0])
        devices[0].id = ids[0]
        devices[0].call("revoke_device")
        self.assertTrue(enter(devices[3])["device_id"])

    def test_registration(self):
        code_for = lambda email, recovery="false": self.status(
            SEND_CODE, form={"email": email, "isForgetPassword": recovery})
        self.assertEqual([code_for(CLASSIC["email"]), code_for(NEW["email"], "true")], [400, 400])
        self.assertEqual([code_for(NEW["email"]), code_for(NEW["email"])], [200, 429])
        form = NEW | {"email_code": self.code()}
        self.backend.switch(registration={"is_invite_force": 1})
        self.assertEqual(self.status(REGISTER, form=form), 400)
        self.backend.switch()
        self.assertEqual(self.status(REGISTER, form=form | {"email": "new@else.test"}), 400)
        self.assertEqual(self.status(REGISTER, form=form | {"email_code": ""}), 400)
        self.assertIn("auth_data", self.ask(REGISTER, form=form)[1]["data"])
        self.assertEqual(self.status(REGISTER, form=form), 400)
        self.assertIsNone(self.ask("/api/v1/user/getSubscribe", self.sign_in(NEW))[1]["data"]["plan"])

    def test_recovery(self):
        email = CLASSIC["email"]
        self.assertEqual(self.status(SEND_CODE, form={"email": email, "isForgetPassword": "true"}), 200)
        form = NEW | {"email": email, "email_code": self.code()}
        self.assertEqual([self.status(RECOVER, form=form), self.status(RECOVER, form=form)], [200, 400])
        self.assertEqual(self.status(LOGIN, form=CLASSIC), 401)
        self.assertEqual(self.status(LOGIN, form=form), 200)
        guesses = [self.status(RECOVER, form=form | {"email_code": "x"}) for _ in range(5)]
        self.assertEqual(guesses, [400] * 4 + [429])

    def test_a_session_outlives_the_change_of_its_password(self):
        login = self.sign_in()
        change = lambda old: self.status(
            "/api/v1/user/changePassword", login=login, form={"old_password": old, "new_password": "new"})
        self.assertEqual([change("wrong"), change(CLASSIC["password"])], [400, 200])
        self.assertEqual(self.ask("/api/v1/user/info", login)[1]["data"]["email"], CLASSIC["email"])
        self.assertEqual(self.status(LOGIN, form=CLASSIC), 401)

    def test_the_traffic_log_has_one_record_a_day(self):
        records = self.ask("/api/v1/user/stat/getTrafficLog", self.sign_in())[1]["data"]
        days = [record["record_at"] for record in records]
        self.assertEqual(len(set(days)), 14)
        self.assertNotEqual(days, sorted(days))


if __name__ == "__main__":
    unittest.main()
