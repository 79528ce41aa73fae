#include "plan_catalog_controller.h"

#include <QSignalSpy>
#include <QTest>

#include "plans_program.h"

class PlanCatalogControllerTest : public QObject {
  Q_OBJECT

  const Json offer{
      {{"id", 1}, {"name", "Basic"}, {"month_price", 1250}, {"year_price", 12800}, {"onetime_price", 0}},
      {{"id", 2}, {"name", "Pack"}, {"onetime_price", 2500}, {"capacity_limit", 0}},
      {{"id", 3}, {"name", "Reset"}, {"reset_price", 500}, {"sell", 0}},
      {{"id", 4}, {"name", "Not for sale"}},
  };
  SandboxBackend m_backend;

  struct Page : PlansProgram {
    using PlansProgram::PlansProgram;

    QStringList names() {
      QStringList names;
      for (int row = 0; row < controller.count(); ++row) names << plan(row)["name"].toString();
      return names;
    }
    QVariantMap plan(int row) { return controller.plans()->index(row, 0).data(Qt::UserRole + 1).toMap(); }

    PlanCatalogController controller{services, catalog, openPlanOrder};
  };

  qsizetype requests() const {
    return std::ranges::count_if(m_backend.requests(),
                                 [](const Json &request) { return request["path"] == "/api/v1/user/plan/fetch"; });
  }

 private slots:
  void showsEachPlanUnderItsKind() {
    Page page(m_backend, offer);
    page.signIn({.planId = 1});
    QVERIFY(page.controller.loading());
    page.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_COMPARE(page.names(), QStringList({"Basic", "Pack", "Reset"}));
    QVERIFY(!page.controller.loading());
    page.controller.selectPlanType("recurring");
    QCOMPARE(page.names(), QStringList("Basic"));
    page.controller.selectPlanType("oneTime");
    QCOMPARE(page.names(), QStringList({"Basic", "Pack"}));
    QCOMPARE(page.plan(0)["isCurrent"], true);
    QCOMPARE(page.plan(1)["isSoldOut"], true);
    QCOMPARE(page.plan(1)["isForSale"], false);
  }

  void thePriceIsThatOfTheChosenPeriod() {
    Page page(m_backend, offer);
    page.signIn();
    page.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_COMPARE(page.controller.count(), 3);
    QCOMPARE(page.plan(0)["amount"], "12.50");
    page.controller.choosePeriod("1", "onetime_price");
    QCOMPARE(page.plan(0)["amount"], "");  // free
    page.controller.choosePeriod("1", "year_price");
    QCOMPARE(page.plan(0)["amount"], "128");
    page.controller.buyPlan("1");
    page.controller.buyPlan("1");
    QCOMPARE(page.orders, QStringList("Basic year_price"));
  }

  void aResetIsOfferedForTheOwnPlanAlone() {
    Page page(m_backend, {{{"id", 1}, {"name", "Basic"}, {"month_price", 1500}, {"reset_price", 500}}});
    page.signIn({.planId = 1});
    page.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_COMPARE(page.controller.count(), 1);
    page.controller.choosePeriod("1", "reset_price");
    QCOMPARE(page.plan(0)["amount"], "5");
    for (const AccountSubscription &other : {AccountSubscription(), AccountSubscription{.planId = 2}}) {
      page.app.publishSubscription(page.state.sessionProvider.read(), other);
      QCOMPARE(page.plan(0)["periods"].toList().size(), 1);
      QCOMPARE(page.plan(0)["amount"], "15");
    }
  }

  void whatIsOfferedIsAskedAnewAfterAPurchase() {
    Page page(m_backend, offer);
    page.signIn();
    page.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_COMPARE(page.controller.count(), 3);
    const qsizetype before = requests();
    page.controller.buyPlan("1");
    page.bought.succeed(true);
    QTRY_COMPARE(requests(), before + 1);
    QTRY_VERIFY(!page.controller.loading());
    QCOMPARE(page.plan(0)["period"], "month_price");

    page.state.currentPageLabelProvider.set(PageLabel::dashboard);
    page.state.currentPageLabelProvider.set(PageLabel::profiles);  // within a minute
    QTest::qWait(50);
    QCOMPARE(requests(), before + 1);
    page.signIn({}, "secure@tarsil.test");
    QCOMPARE(page.controller.count(), 0);
    QTRY_COMPARE(page.controller.count(), 3);
    QCOMPARE(requests(), before + 2);
  }

  void aFailedListCanBeAskedForAgain() {
    Page page(m_backend, offer);
    m_backend.change({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 400}, {"body", Json::object()}}}}}});
    page.signIn();
    page.state.currentPageLabelProvider.set(PageLabel::profiles);
    QTRY_VERIFY(page.controller.failed());
    m_backend.change({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 200}, {"body", {{"data", offer}}}}}}}});
    page.controller.refresh();
    QTRY_COMPARE(page.controller.count(), 3);
    QVERIFY(!page.controller.failed());

    m_backend.change({{"answers", {{"/api/v1/user/plan/fetch", {{"status", 401}, {"body", Json::object()}}}}}});
    const QSignalSpy rejected(&page.app, &AppController::sessionRejected);
    page.controller.refresh();
    QTRY_COMPARE(rejected.size(), 1);
  }
};
QTEST_GUILESS_MAIN(PlanCatalogControllerTest)
#include "plan_catalog_controller_test.moc"
