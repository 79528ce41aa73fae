#!/usr/bin/python3
"""The sandbox's shop: a price, an order, its payment, and what belongs to the account afterwards."""
import json
import unittest
import uuid

from sandbox_backend import CLASSIC, BackendTest

CHECKOUT = "/api/v1/user/app-checkout/"


class CommerceTest(BackendTest):
    def setUp(self):
        super().setUp()
        self.login = self.sign_in(CLASSIC)

    def ask(self, path, host=0, **question):
        status, reply = self.backend.ask(self.hosts[host] + path, Authorization=self.login["auth_data"], **question)
        return status, reply.get("data")

    def post(self, operation, host=0, **body):
        return self.ask(CHECKOUT + operation, host, body=json.dumps(body))

    def quote(self, coupon=None):
        return self.post("quote", plan_id=2, period="year_price", coupon_code=coupon, use_balance=True, payment_id=None)

    def balance(self):
        return self.ask("/api/v1/user/info")[1]["balance"]

    def test_a_key_orders_once_on_either_host(self):
        quote = self.quote("SAVE10")[1]
        self.assertEqual(quote["amounts"]["order_amount"], 27000)
        order = {"quote_id": quote["quote_id"], "idempotency_key": str(uuid.uuid4())}
        first, second = self.post("confirm", **order), self.post("confirm", host=1, **order)
        self.assertEqual(first, second)
        self.assertEqual(self.balance(), 0)
        status, unfinished = self.quote()
        self.assertEqual((status, unfinished["code"]), (409, "ORDER_INCOMPLETE"))
        self.assertEqual(unfinished["trade_no"], first[1]["trade_no"])

        self.assertIs(self.ask("/api/v1/user/order/cancel", form={"trade_no": first[1]["trade_no"]})[1], True)
        self.assertEqual((self.balance(), self.quote()[0]), (4000, 200))

    def test_a_paid_order_brings_its_plan(self):
        self.backend.switch(payAfter=0)
        number = self.post("confirm", quote_id=self.quote()[1]["quote_id"], idempotency_key="k")[1]["trade_no"]
        status = lambda: self.ask(CHECKOUT + "status?trade_no=" + number)[1]
        self.assertEqual((status()["status"], status()["payment_status"]), (0, "not_requested"))
        self.post("payment", trade_no=number, idempotency_key="p")
        self.assertEqual((status()["status"], status()["payment_status"]), (3, "none"))
        self.assertEqual(self.ask("/api/v1/user/getSubscribe")[1]["plan"]["name"], "Pro")


if __name__ == "__main__":
    unittest.main()
