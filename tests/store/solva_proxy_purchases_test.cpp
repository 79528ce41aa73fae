#include "proxy_customer.h"

// Whatever happens while somebody buys an IP service from the partner, there is one order, and he can pay it.
class SolvaProxyPurchasesTest : public QObject {
  Q_OBJECT

  static constexpr auto orderPath = "/api/pay/qd/createProxyOrderPay";
  static constexpr auto statePath = "/api/airOpen/checkOrderState";

  static Json reply(const QByteArray &body) { return {{"status", 200}, {"body", parseJson(body)}}; }
  // Nobody pays meanwhile.
  static void answerOnce(const SandboxBackend &sandbox, const QString &path, const Json &action) {
    sandbox.change({{"payAfter", nullptr}, {"answers", {{path.toStdString(), Json::array({action})}}}});
  }
  static qsizetype requests(const SandboxBackend &sandbox, const QString &path) {
    return std::ranges::count_if(sandbox.requests(),
                                 [&](const Json &request) { return jsonToText(request["path"]) == path; });
  }
  static qsizetype ordersIn(const SandboxBackend &sandbox) {
    return qsizetype(sandbox.memory().value("storeOrders", Json::object()).size());
  }

 private slots:
  void whatIsOfferedCanBeBought() {
    const SandboxBackend sandbox;
    sandbox.change({{"payAfter", nullptr}});
    ProxyCustomer customer(sandbox);
    const auto services = resultOf(customer.api.fetchServices());
    QCOMPARE(services.size(), 7);
    for (const SolvaProxyService &service : services) {
      const QString plan = service.plans.value(0).id;
      const ProxyIpCatalog catalog = resultOf(customer.api.fetchServiceOptions(service.id, plan));
      const Json request = catalog.requestFor(catalog.firstSelection(plan));
      const qint64 cents = resultOf(customer.api.fetchFinalPrice(request));
      const SolvaProxyReceipt receipt{.intent = newSolvaProxyIntent({.request = request,
                                                                     .quotedCents = cents,
                                                                     .email = "lin@example.com",
                                                                     .payType = 4,
                                                                     .payUrl = customer.web})};
      const SolvaProxyProgress ordered = customer.confirm(receipt);
      QVERIFY2(!ProxyCustomer::codeOf(ordered).isEmpty(), qPrintable(service.id));
      QCOMPARE(readProxyCents(ordered.order.payment->amountText), cents);
    }
    QCOMPARE(customer.kept().size(), 7);
  }

  void takesPackedAnswers_data() {
    QTest::addColumn<QByteArray>("data");
    const Json document{{"serviceId", "rotating-mobile"}}, text(dumpJson(document));
    QTest::newRow("as it is") << dumpJson(document);
    QTest::newRow("in a text") << dumpJson(text);
    QTest::newRow("twice") << dumpJson({{"data", text}});
  }
  void takesPackedAnswers() {
    QFETCH(const QByteArray, data);
    const SandboxBackend sandbox;
    ProxyCustomer customer(sandbox);
    answerOnce(sandbox, "/api/airOpen/getProxyServiceOptions", reply(R"({"code": 0, "data": )" + data + "}"));
    QCOMPARE(resultOf(customer.api.fetchServiceOptions("rotating-mobile", "basic")).serviceId(), "rotating-mobile");
  }

  void ordersOnce_data() {
    QTest::addColumn<QString>("path");
    QTest::addColumn<QByteArray>("action");
    QTest::addColumn<QString>("interruption");
    for (const char *path : {orderPath, statePath}) {
      const auto row = [path](const char *name, const QByteArray &action, const QString &interruption = {}) {
        QTest::addRow("%s: %s", path, name) << QString(path) << action << interruption;
      };
      row("the answer is lost", R"({"drop": "after"})");
      row("the request is lost", R"({"drop": "before"})");
      row("the server fails", R"({"status": 500, "body": "<html>"})");
      row("the answer is one for another order",
          R"({"status": 200, "body": {"code": 0, "data": {"payOrder": "PROXY0123456789abcdef0123456789abcdef"}}})");
      row("killed before it took effect", R"({"delay": 400})", "killed");
      row("killed after it took effect", R"({"drop": "after"})", "killed");
      row("pressed again", R"({"delay": 400})", "pressed again");
    }
  }
  void ordersOnce() {
    QFETCH(const QString, path);
    QFETCH(const QByteArray, action);
    QFETCH(const QString, interruption);
    const SandboxBackend sandbox;
    auto customer = std::make_unique<ProxyCustomer>(sandbox);
    answerOnce(sandbox, path, parseJson(action));
    customer->review(customer->wish());

    bool isInterrupted = false;
    const auto isPayable = [&] {
      if (requests(sandbox, path) > 0 && !std::exchange(isInterrupted, true)) {
        const auto disk = customer->disk;
        if (interruption == "killed") customer.reset();
        if (interruption == "killed") customer = std::make_unique<ProxyCustomer>(sandbox, disk);
        if (interruption == "pressed again") detach(customer->press());
      }
      if (isInterrupted && !customer->code.isEmpty()) return true;
      detach(customer->press());
      return false;
    };
    QTRY_VERIFY_WITH_TIMEOUT(isPayable(), 20000);
    QVERIFY(isInterrupted);
    QCOMPARE(ordersIn(sandbox), 1);
    QCOMPARE(customer->kept().size(), 1);
  }

  void twoPressesAreOneRequest() {
    const SandboxBackend sandbox;
    ProxyCustomer customer(sandbox);
    answerOnce(sandbox, orderPath, {{"delay", 300}});
    const SolvaProxyReceipt receipt = customer.review(customer.wish()).order;
    const SharedResult first(customer.purchases.confirm(customer.owner, receipt, false));
    const SolvaProxyProgress second = customer.confirm(receipt);
    QVERIFY(!ProxyCustomer::codeOf(resultOf(first.join())).isEmpty());
    QVERIFY(second.order.payment);
    QCOMPARE(requests(sandbox, orderPath), 1);
    // The same choices lead back to it, and to its code.
    const SolvaProxyProgress again = customer.review(customer.wish());
    QVERIFY(again.isOther);
    QCOMPARE(ProxyCustomer::codeOf(customer.check(again.order)), second.order.payment->qrPayload);
    QVERIFY(!customer.review(customer.wish(3)).isOther);
    QCOMPARE(ordersIn(sandbox), 1);
  }

  void aPaidOrderGetsNoOtherCode() {
    const SandboxBackend sandbox;
    sandbox.change({{"payAfter", nullptr}});
    ProxyCustomer customer(sandbox);
    const SolvaProxyReceipt ordered = customer.confirm(customer.wish()).order;
    QVERIFY(!ProxyCustomer::codeOf(customer.confirm(ordered, true)).isEmpty());
    sandbox.change({{"payAfter", 0}});
    const SolvaProxyProgress paid = customer.confirm(ordered, true);
    QCOMPARE(ProxyCustomer::codeOf(paid), "");
    QCOMPARE(paid.order.state(), SolvaOrderState::fulfilled);
  }

  void whatTheStoreRefusesIsOver() {
    const SandboxBackend sandbox;
    ProxyCustomer customer(sandbox);
    answerOnce(sandbox, orderPath, reply(R"({"code": 1})"));
    const SolvaProxyProgress refused = customer.confirm(customer.wish());
    QVERIFY(refused.isRefused);
    QVERIFY(refused.order.isOver());
    QVERIFY(!ProxyCustomer::codeOf(customer.confirm(customer.wish())).isEmpty());
  }

  void whatBecomesOfAPaidOrder_data() {
    QTest::addColumn<QByteArray>("answer");
    QTest::addColumn<SolvaOrderState>("state");
    QTest::newRow("delivered") << QByteArray(R"({"orderState": 1, "deliveryState": "DELIVERED"})")
                               << SolvaOrderState::fulfilled;
    QTest::newRow("refunded") << QByteArray(R"({"orderState": -1})") << SolvaOrderState::closed;
    QTest::newRow("in doubt") << QByteArray(R"({"orderState": 1, "deliveryState": "PURCHASE_UNKNOWN"})")
                              << SolvaOrderState::underReview;
    QTest::newRow("forgotten") << QByteArray(R"({"orderState": 0})") << SolvaOrderState::paid;
  }
  void whatBecomesOfAPaidOrder() {
    QFETCH(const QByteArray, answer);
    QFETCH(const SolvaOrderState, state);
    const SandboxBackend sandbox;
    ProxyCustomer customer(sandbox);
    const auto told = [](const QByteArray &data) { return reply(R"({"code": 0, "data": )" + data + "}"); };
    sandbox.change({{"answers", {{statePath, Json::array({told(R"({"orderState": 1})"), told(answer)})}}}});
    const SolvaProxyReceipt ordered = customer.confirm(customer.wish()).order;
    QCOMPARE(customer.check(ordered).order.state(), SolvaOrderState::paid);
    QCOMPARE(customer.check(ordered).order.state(), state);
    QCOMPARE(customer.kept()[0].state(), state);
  }

  void aHundredReviewsLeaveRoomForAnother() {
    const SandboxBackend sandbox;
    ProxyCustomer customer(sandbox);
    const SolvaProxyReceipt open = customer.confirm(customer.wish()).order;
    Json list = Json::array();
    for (int pieces = 3; pieces < 102; ++pieces) list.push_back(Json(customer.wish(pieces)));
    list.push_back(Json(open));
    resultOf(OwnerDocumentFile(customer.secrets, "tarsil_solva_proxy_v1", OwnerDocumentForm::versioned)
                 .write(customer.owner, list));
    const SolvaProxyReceipt next = customer.review(customer.wish(102)).order;
    const auto kept = customer.kept();
    QCOMPARE(kept.size(), 100);
    QVERIFY(kept.contains(next));
    QVERIFY(kept.contains(open));
  }
};
QTEST_MAIN(SolvaProxyPurchasesTest)
#include "solva_proxy_purchases_test.moc"
