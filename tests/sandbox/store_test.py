#!/usr/bin/python3
"""The partner's store of the sandbox."""
import json
import re
import unittest

from sandbox_backend import BackendTest

WISH = {"checkoutId": "0123456789abcdef0123456789abcdef", "payEmail": "Lin@Example.com", "payPlanId": "161",
        "payAmount": 2, "payType": 4, "payRemark": "", "payUrl": "https://store.tarsil.test"}


class StoreTest(BackendTest):
    def ask(self, path, wish=None):
        text = (self.backend.directory / "deployment.json").read_text()
        host = re.search('"store": {\\s*"api": "([^"]+)"', text).group(1)
        return self.backend.ask(host + "/api" + path, body=json.dumps(wish) if wish else None)[1]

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


# Of "lin@example.com", the business and the id in groups, each on a line of its own.
EXPECTED = "82291343fb9caa67559b4161878be19a"

if __name__ == "__main__":
    unittest.main()
