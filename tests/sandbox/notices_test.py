#!/usr/bin/python3
"""What the sandbox's operator has to say: notices by pages, and messages until they are read."""
import json
import unittest

from sandbox_backend import BackendTest

NEWS = {"email": "news@tarsil.test", "password": "tarsil-sandbox"}
MESSAGES = "/api/v1/app/site-message/"


class NoticesTest(BackendTest):
    def test_notices_come_five_to_a_page(self):
        login = self.sign_in()
        pages = [self.backend.ask(f"{self.hosts[0]}/api/v1/user/notice/fetch?current={page}",
                                  Authorization=login["auth_data"])[1] for page in (1, 2, 3)]
        self.assertEqual([len(page["data"]) for page in pages], [5, 2, 0])
        self.assertEqual(pages[0]["total"], 7)

    def test_a_message_is_unread_until_it_is_marked(self):
        token = self.sign_in(NEWS)["token"]
        post = lambda operation, **body: self.backend.ask(self.hosts[0] + MESSAGES + operation,
                                                          body=json.dumps({"token": token} | body))[1]["data"]
        unread = lambda: [message["id"] for message in post("unread", limit=10)]
        self.assertEqual(unread(), [1, 2, 3])
        self.assertIs(post("read", message_id=2), True)
        self.assertEqual(unread(), [1, 3])


if __name__ == "__main__":
    unittest.main()
