#!/usr/bin/python3
"""The partner's store of the sandbox."""
import json
import re
import unittest

from sandbox_backend import BackendTest

WISH = {"checkoutId": "0123456789abcdef0123456789abcdef", "payEmail": "Lin@Example.com", "payPlanId": "161",
        "payAmount": 2, "payType": 4, "payRemark": "", "payUrl": "https://store.tarsil.test"}


class StoreTest(BackendTest):
    def ask(self, path, wish=None, **headers):
        text = (self.backend.directory / "deployment.json").read_text()
        host = re.search('"store": {\\s*"api": "([^"]+)"', text).group(1)
        return self.backend.ask(host + "/api" + path, body=json.dumps(wish) if wish else None, **headers)[1]

    def test_an_order_that_is_sent_twice_is_one(self):
        first = self.ask("/pay/qd/createAccountOrderPay", WISH)
        self.assertEqual(first["data"]["payOrder"], "SP" + WISH["checkoutId"])
        self.assertEqual(first["data"]["payPrice"], 64)
        self.assertEqual(self.ask("/pay/qd/createAccountOrderPay", WISH), first)
        self.assertEqual(len(json.loads((self.backend.directory / "backend-state.json").read_text())["storeOrders"]), 1)

    def test_a_membership_has_a_number_made_of_its_buyer(self):
        answer = self.ask("/pay/qd/desktop/emby/checkout", WISH | {"payPlanId": "301", "payAmount": 1})
        self.assertEqual(answer["data"]["payOrder"], "ZH" + EXPECTED)

    def test_what_is_sold_out_or_unknown_is_refused(self):
        self.assertEqual(self.ask("/pay/qd/createAccountOrderPay", WISH | {"payPlanId": "104"})["code"], 1)
        self.assertEqual(self.ask("/airOpen/checkOrderState?orderNo=SP1")["code"], 1)

    def test_an_ip_service_costs_what_it_was_offered_for(self):
        choice = "serviceId=static-residential-ipv6&country=US&period=3&periodUnit=months&packageId=10"
        self.assertEqual(self.ask("/airOpen/getFinalPrice?" + choice)["data"], 180)
        wish = {"serviceId": "static-residential-ipv6", "country": "US", "period": {"unit": "months", "value": 3},
                "packageId": "10", "payAmount": 10, "payEmail": "lin@example.com",
                "checkoutId": "01234567-89ab-4def-8123-456789abcdef"}
        first = self.ask("/pay/qd/createProxyOrderPay", wish)
        self.assertEqual([first["data"]["payOrder"], first["data"]["payAmount"]], ["PROXY" + EXPECTED_IP, 180])
        self.assertEqual(self.ask("/pay/qd/createProxyOrderPay", wish), first)

    def test_a_number_is_reserved_once_for_a_customer_who_has_read_his_mail(self):
        challenge = self.ask("/pay/qd/customer/send-code", {"email": "lin@example.com"})["data"]["challenge"]
        mail = json.loads((self.backend.directory / "mails.jsonl").read_text())
        proof = {"email": "lin@example.com", "challenge": challenge}
        self.assertEqual(self.ask("/pay/qd/customer/verify", proof | {"code": "1"})["code"], 1)
        token = self.ask("/pay/qd/customer/verify", proof | {"code": mail["code"]})["data"]["token"]
        customer = {"X-Customer-Token": token}

        wish = {"payEmail": "lin@example.com", "applicationId": "1", "countryId": "2", "clientRequestId": "a"}
        self.assertEqual(self.ask("/pay/qd/createSmsOrderPay", wish)["code"], 1)
        first = self.ask("/pay/qd/createSmsOrderPay", wish, **customer)
        self.assertEqual(first["data"], {"payOrder": "SMS00000001", "payPrice": "1.50", "paid": False,
                                         "qrcode": "https://pay.invalid/SMS00000001"})
        self.assertEqual(self.ask("/pay/qd/createSmsOrderPay", wish, **customer), first)
        sold_out = self.ask("/pay/qd/createSmsOrderPay", wish | {"clientRequestId": "b", "countryId": "4"}, **customer)
        self.assertEqual(sold_out["data"], {"retryable": True, "status": "unavailable"})

        listed = self.ask("/pay/qd/customer/sms/orders?page=1&limit=20", **customer)["data"]
        self.assertEqual([listed["total"], listed["list"][0]["orderNo"]], [1, "SMS00000001"])
        self.ask("/pay/qd/customer/sms/cancel", {"orderNo": "SMS00000001"}, **customer)
        self.assertEqual(self.ask("/airOpen/checkOrderState?orderNo=SMS00000001")["data"]["orderState"], -1)


# Of "lin@example.com", the business and the id in groups, each on a line of its own.
EXPECTED = "82291343fb9caa67559b4161878be19a"
# Of the e-mail, "PROXY_CASH" and the id.
EXPECTED_IP = "1506319bb82b614bd0e0959d6b3bc686"

if __name__ == "__main__":
    unittest.main()
