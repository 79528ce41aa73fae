#include <QDirIterator>

#include "../foundation/spoilt_sums.h"
#include "sms_customer.h"

// Whatever happens while somebody buys a number from the partner, one is reserved, and he goes on with it.
class SolvaSmsPurchasesTest : public QObject {
  Q_OBJECT

  static constexpr auto orderPath = "/api/pay/qd/createSmsOrderPay";
  static constexpr auto statePath = "/api/airOpen/checkOrderState";

  static Json reply(const QString &body) { return {{"status", 200}, {"body", parseJson(body.toUtf8())}}; }
  static void answerOnce(const SandboxBackend &sandbox, const QString &path, const Json &action,
                         const Json &payAfter = nullptr) {
    sandbox.change({{"payAfter", payAfter}, {"answers", {{path.toStdString(), Json::array({action})}}}});
  }
  static qsizetype requests(const SandboxBackend &sandbox, const QString &path) {
    return std::ranges::count_if(sandbox.requests(),
                                 [&](const Json &request) { return jsonToText(request["path"]) == path; });
  }
  static qsizetype numbersIn(const SandboxBackend &sandbox) {
    return qsizetype(sandbox.memory().value("storeOrders", Json::object()).size());
  }

 private slots:
  void reservesOneNumber_data() {
    QTest::addColumn<QString>("path");
    QTest::addColumn<QString>("action");
    QTest::addColumn<QString>("interruption");
    for (const char *path : {orderPath, statePath}) {
      const auto row = [path](const char *name, const char *action, const char *interruption = "") {
        QTest::addRow("%s: %s", path, name) << QString(path) << QString(action) << QString(interruption);
      };
      row("the answer is lost", R"({"drop": "after"})");
      row("the request is lost", R"({"drop": "before"})");
      row("the server fails", R"({"status": 500, "body": "<html>"})");
      row("the answer can't be read", R"({"status": 200, "body": {"code": 0, "data": 5}})");
      row("killed before it took effect", R"({"delay": 400})", "killed");
      row("killed after it took effect", R"({"drop": "after"})", "killed");
      row("pressed again", R"({"delay": 400})", "pressed again");
    }
  }
  void reservesOneNumber() {
    QFETCH(const QString, path);
    QFETCH(const QString, action);
    QFETCH(const QString, interruption);
    const SandboxBackend sandbox;
    auto customer = std::make_unique<SmsCustomer>(sandbox);
    answerOnce(sandbox, path, parseJson(action.toUtf8()), 0.2);

    bool isInterrupted = false;
    const auto isPaid = [&] {
      if (requests(sandbox, path) > 0 && !std::exchange(isInterrupted, true)) {
        const auto disk = customer->disk;
        if (interruption == "killed") customer.reset();
        if (interruption == "killed") customer = std::make_unique<SmsCustomer>(sandbox, disk);
        if (interruption == "pressed again") detach(customer->press());
      }
      const auto kept = customer->kept();
      if (!kept.isEmpty() && kept[0].paid) return true;
      detach(customer->press());
      return false;
    };
    QTRY_VERIFY_WITH_TIMEOUT(isPaid(), 20000);
    QVERIFY(isInterrupted);
    QCOMPARE(numbersIn(sandbox), 1);
    QCOMPARE(customer->kept().size(), 1);
  }

  void twoPressesAreOneRequest() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    answerOnce(sandbox, orderPath, {{"delay", 300}});
    const SolvaSmsReceipt wish = customer.wish();
    const SharedResult first(customer.purchases.confirm(customer.owner, wish, customer.session));
    const SolvaSmsProgress second = customer.confirm(wish);
    QCOMPARE(second.paymentLink, "https://pay.invalid/SMS00000001");
    QCOMPARE(resultOf(first.join()).paymentLink, second.paymentLink);
    QCOMPARE(requests(sandbox, orderPath), 1);
    // Another choice of the same leads back to it, and to a new code for the same number.
    const SolvaSmsProgress reviewed = customer.review();
    QVERIFY(reviewed.isOther);
    QCOMPARE(customer.confirm(reviewed.receipt).paymentLink, second.paymentLink);
    QVERIFY(customer.confirm(customer.wish()).isOther);
    QCOMPARE(numbersIn(sandbox), 1);
  }

  void refusals_data() {
    QTest::addColumn<QString>("refusal");
    QTest::addColumn<QString>("then");
    QTest::newRow("sold out") << R"({"retryable": true, "status": "unavailable"})"
                              << "another";
    QTest::newRow("no such service") << R"({"retryable": true, "status": "invalid"})"
                                     << "another";
    QTest::newRow("busy") << R"({"retryable": true, "status": "busy"})"
                          << "the same";
    QTest::newRow("an order all the same") << R"({"retryable": true, "status": "invalid", "payOrder": "SMS12345678"})"
                                           << "nothing";
    QTest::newRow("forbids to ask again") << R"({"retryable": false, "status": "unavailable"})"
                                          << "nothing";
    QTest::newRow("tells nothing") << "null"
                                   << "the same";
  }
  void refusals() {
    QFETCH(const QString, refusal);
    QFETCH(const QString, then);
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    answerOnce(sandbox, orderPath, reply(QString(R"({"code": 1, "data": %1})").arg(refusal)));
    const SolvaSmsProgress refused = customer.confirm(customer.wish());
    QVERIFY(refused.failure);
    QCOMPARE(refused.isSoldOut, then == "another");
    QCOMPARE(customer.kept(), QList{refused.receipt});

    const SolvaSmsProgress next = customer.review();
    QCOMPARE(next.receipt.requestId == refused.receipt.requestId, then != "another");
    QCOMPARE(customer.confirm(next.receipt).paymentLink.isEmpty(), then == "nothing");
    QCOMPARE(numbersIn(sandbox), then == "nothing" ? 0 : 1);
  }

  void anOldPurchase_data() {
    QTest::addColumn<QString>("known");
    QTest::addColumn<int>("state");  // at the store
    QTest::addColumn<bool>("isOver");
    QTest::newRow("never showed a code") << "{}" << 0 << true;
    QTest::newRow("is known to the support") << R"({"supportOrderNo": "S7"})" << 0 << false;
    QTest::newRow("may not be repeated") << R"({"retryBlocked": true})" << 0 << false;
    QTest::newRow("may still be paid") << R"({"orderNo": "SMS12345678"})" << 0 << false;
    QTest::newRow("was closed") << R"({"orderNo": "SMS12345678"})" << -1 << true;
    QTest::newRow("was paid") << R"({"orderNo": "SMS12345678"})" << 1 << false;
  }
  void anOldPurchase() {
    QFETCH(const QString, known);
    QFETCH(const int, state);
    QFETCH(const bool, isOver);
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    answerOnce(sandbox, statePath, reply(QString(R"({"code": 0, "data": {"orderState": %1}})").arg(state)));
    Json receipt(customer.wish());
    receipt.update(parseJson(known.toUtf8()));
    auto old = fromJson<SolvaSmsReceipt>(receipt);
    old.createdAt = old.createdAt.addSecs(-30 * 60);
    old.attempted = true;
    resultOf(customer.receipts.save(customer.owner, old));

    const SolvaSmsProgress reviewed = customer.review();
    QCOMPARE(reviewed.isOther, !isOver);
    QCOMPARE(reviewed.receipt.paid, state == 1);
    QCOMPARE(customer.kept()[0].terminal, isOver);
    // Nobody is led to a code that he should no longer pay.
    QCOMPARE(customer.confirm(reviewed.receipt).paymentLink.isEmpty(), !isOver);
    QCOMPARE(numbersIn(sandbox), isOver ? 1 : 0);
  }

  void whatRanOutIsSettledWithTheList_data() {
    QTest::addColumn<QString>("orderNo");
    QTest::newRow("the answer was lost") << "";
    QTest::newRow("closed by the store") << "SMS12345678";
  }
  void whatRanOutIsSettledWithTheList() {
    QFETCH(const QString, orderNo);
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    answerOnce(sandbox, statePath, reply(R"({"code": 0, "data": {"orderState": -1}})"));
    SolvaSmsReceipt old = customer.wish();
    old.createdAt = old.createdAt.addSecs(-30 * 60);
    old.attempted = true;
    old.orderNo = orderNo;
    resultOf(customer.receipts.save(customer.owner, old));
    resultOf(customer.purchases.fetchOrders(customer.owner, customer.session, 1));
    QTRY_VERIFY(customer.kept()[0].terminal);
  }

  void replies_data() {
    QTest::addColumn<QString>("members");
    QTest::addColumn<QString>("link");  // "" if it isn't taken
    QTest::newRow("another scheme") << R"("qrcode": "weixin://wxpay/bizpayurl?pr=Ab")"
                                    << "weixin://wxpay/bizpayurl?pr=Ab";
    QTest::newRow("a second member") << R"("payurl": " https://pay.test:8443/Ab ")"
                                     << "https://pay.test:8443/Ab";
    QTest::newRow("an open connection") << R"("qrcode": "http://pay.test/")"
                                        << "";
    QTest::newRow("no link") << R"("qrcode": "", "payurl": "https://pay.test/")"
                             << "";
    QTest::newRow("no price") << R"("qrcode": "https://pay.test/", "payPrice": "0")"
                              << "";
  }
  void replies() {
    QFETCH(const QString, members);
    QFETCH(const QString, link);
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    Json data{{"payOrder", "SMS12345678"}, {"payPrice", 1.6}};
    data.update(parseJson('{' + members.toUtf8() + '}'));
    answerOnce(sandbox, orderPath, {{"status", 200}, {"body", {{"code", 0}, {"data", data}}}});
    const SolvaSmsProgress progress = customer.confirm(customer.wish());
    QCOMPARE(progress.paymentLink, link);
    QCOMPARE(bool(progress.failure), link.isEmpty());
    // In any case he can find it again.
    QCOMPARE(customer.kept()[0].orderNo, "SMS12345678");
    QCOMPARE(customer.kept()[0].cents, link.isEmpty() ? 150 : 160);
  }

  void paysNoSumThatHeDidntSee() {
    const SandboxBackend sandbox;
    sandbox.change({{"payAfter", nullptr}});
    SmsCustomer customer(sandbox);
    const SolvaSmsReceipt reserved = customer.confirm(customer.wish()).receipt;
    const Json payment{{"payOrder", reserved.orderNo}, {"qrcode", "https://pay.test/"}};
    Json answers = Json::array();
    for (const char *sum : wrongPrices)
      answers.push_back({{"status", 200}, {"body", {{"code", 0}, {"data", withSum(payment, "payPrice", sum)}}}});
    sandbox.change({{"payAfter", nullptr}, {"answers", {{orderPath, answers}}}});
    for (const char *sum : wrongPrices) {
      const SolvaSmsProgress progress = customer.confirm(reserved);
      QVERIFY2(progress.failure && progress.paymentLink.isEmpty() && progress.receipt.cents == reserved.cents, sum);
    }
    QVERIFY(!customer.confirm(reserved).paymentLink.isEmpty());
  }

  void followsWhatWasPaidOrCancelled() {
    const SandboxBackend sandbox;
    sandbox.change({{"payAfter", nullptr}});
    SmsCustomer customer(sandbox);
    const SolvaSmsReceipt first = customer.confirm(customer.wish()).receipt;
    const auto cancelled = resultOf(customer.purchases.cancelOrder(customer.owner, customer.session, first.orderNo));
    QVERIFY(!cancelled.canCancel);
    QVERIFY(customer.kept()[0].terminal);

    const SolvaSmsReceipt second = customer.confirm(customer.review().receipt).receipt;
    QCOMPARE(second.orderNo, "SMS00000002");
    sandbox.change({{"payAfter", 0}});
    const auto page = resultOf(customer.purchases.fetchOrders(customer.owner, customer.session, 1));
    QCOMPARE(page.total, 2);
    QCOMPARE(page.orders[0].orderNo, second.orderNo);
    QCOMPARE(page.orders[0].smsCode.size(), 6);
    QTRY_VERIFY(customer.kept()[0].paid);
  }

  void whoeverTakesHisTimeCanStillBuy() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    SolvaSmsReceipt wish = customer.wish();
    wish.createdAt = wish.createdAt.addSecs(-31 * 60);
    QVERIFY(!customer.confirm(wish).paymentLink.isEmpty());
  }

  void sendsNothingThatIsNotOnTheDisk() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    customer.home.blockSecrets();
    const SolvaSmsProgress progress = customer.confirm(customer.wish());
    QVERIFY(progress.failure && !progress.receipt.attempted);
    QCOMPARE(requests(sandbox, orderPath), 0);
    customer.home.unblockSecrets();
    QVERIFY(!customer.confirm(progress.receipt).failure);
  }

  void keepsWhatTheStoreSaidUntilItIsSaved() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    answerOnce(sandbox, orderPath, {{"delay", 400}});
    const SharedResult sent(customer.purchases.confirm(customer.owner, customer.wish(), customer.session));
    QTRY_COMPARE(requests(sandbox, orderPath), 1);
    customer.home.blockSecrets();
    const SolvaSmsProgress progress = resultOf(sent.join());
    QVERIFY(progress.isUnsaved && progress.paymentLink.isEmpty());
    customer.home.unblockSecrets();
    QVERIFY(!resultOf(customer.purchases.save(customer.owner, progress.receipt)).failure);
    QCOMPARE(customer.kept()[0].orderNo, "SMS00000001");
  }

  void onlyTheCustomerHimselfBuys_data() {
    QTest::addColumn<QString>("email");
    QTest::addColumn<int>("seconds");
    QTest::newRow("his login has ended") << "lin@example.com" << -1;
    QTest::newRow("somebody else") << "wei@example.com" << 60;
  }
  void onlyTheCustomerHimselfBuys() {
    QFETCH(const QString, email);
    QFETCH(const int, seconds);
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    SolvaCustomerSession session = customer.session;
    session.email = email;
    session.expiresAt = QDateTime::currentDateTimeUtc().addSecs(seconds);
    QVERIFY(resultOf(customer.purchases.confirm(customer.owner, customer.wish(), session)).failure);
    QCOMPARE(requests(sandbox, orderPath), 0);
    QCOMPARE(customer.kept().size(), 0);
  }

  void logsInOnlyWithWhatTheStoreVouchesFor() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    // "" if it worked.
    const auto logIn = [&](const QString &code, const Json &change) -> QString {
      Json data{{"email", "lin@example.com"}, {"token", std::string(64, 'a')}, {"expiresIn", "60"}};
      data.update(change);
      const Json body{{"code", change.contains("code") ? 1 : 0}, {"data", data}};
      sandbox.change({{"answers", {{"/api/pay/qd/customer/verify", {{"status", 200}, {"body", body}}}}}});
      const auto session = QCoro::waitFor(outcomeOf(customer.api.verifyCode("LIN@example.com", "challenge", code)));
      return session.failure ? textOf(failureAs<SolvaStoreException>(session.failure)->kind) : QString();
    };
    QCOMPARE(logIn(" 123456 ", Json::object()), "");
    QCOMPARE(logIn("12345", Json::object()), "invalidInput");
    QCOMPARE(logIn("123456", {{"code", 1}}), "api");
    for (const Json &change : QList<Json>{{{"expiresIn", 7201}},
                                          {{"expiresIn", 0}},
                                          {{"email", "wei@example.com"}},
                                          {{"token", "a"}},
                                          {{"token", nullptr}}})
      QCOMPARE(logIn("123456", change), "invalidResponse");
  }

  void nobodyElseCanReadIt() {
    const SandboxBackend sandbox;
    SmsCustomer customer(sandbox);
    const SolvaSmsReceipt receipt = customer.confirm(customer.wish()).receipt;
    QCOMPARE(resultOf(customer.receipts.load("another account")).size(), 0);
    QVERIFY(!resultOf(customer.customers.load("another account")));
    int count = 0;
    for (QDirIterator files(customer.home.paths().homeDirectoryPath(), QDir::Files | QDir::Hidden,
                            QDirIterator::Subdirectories);
         files.hasNext(); ++count) {
      const QByteArray content = readFile(files.next()).value_or("");
      for (const QString &secret : {customer.session.token, receipt.email, receipt.requestId, receipt.orderNo})
        QVERIFY2(!content.contains(secret.toUtf8()), qPrintable(files.filePath()));
    }
    QVERIFY(count >= 3);  // key, receipts, login
  }
};
QTEST_MAIN(SolvaSmsPurchasesTest)
#include "solva_sms_purchases_test.moc"
