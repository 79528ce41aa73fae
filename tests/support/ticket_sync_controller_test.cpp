#include "ticket_sync_controller.h"

#include <QSignalSpy>
#include <QTest>

#include "message_catalog.h"
#include "support_program.h"
#include "ticket_form_controller.h"

class TicketSyncControllerTest : public QObject {
  Q_OBJECT

  SandboxBackend m_backend;
  MessageCatalog m_texts{"en"};

  struct Program : SupportProgram {
    using SupportProgram::SupportProgram;

    void open(const QString &email = "classic@tarsil.test") {
      signIn(email);
      state.currentPageLabelProvider.set(PageLabel::tools);
    }
    QVariantMap row(int number) { return controller.tickets()->index(number, 0).data(Qt::UserRole + 1).toMap(); }

    TicketSyncController controller{services, tickets};
  };

 private slots:
  void initTestCase() { QCoreApplication::installTranslator(&m_texts); }
  void init() { m_backend.change(Json::object()); }

  void showsAllTicketsPageByPage() {
    Program program(m_backend);
    program.open();
    QTRY_COMPARE(program.controller.count(), 30);
    QCOMPARE(program.controller.openCount(), 31);
    QVERIFY(program.row(0)["unread"].toBool());
    QVERIFY(program.row(0)["details"].toString().startsWith("Replied · 20"));
    QVERIFY(program.row(3)["details"].toString().startsWith("Awaiting support · 20"));

    program.controller.loadMore();
    program.controller.loadMore();
    QTRY_COMPARE(program.controller.count(), 31);
    QVERIFY(!program.controller.hasMore());
    program.controller.setStatus(1);
    QCOMPARE(program.controller.count(), 0);
    QTRY_COMPARE(program.controller.count(), 2);
    QVERIFY(program.row(0)["details"].toString().startsWith("Closed · 20"));
  }

  void aLateAnswerDoesntShowTheOtherTickets() {
    m_backend.change({{"answers", {{"/api/v1/user/ticket-sync/fetch", Json::array({{{"delay", 300}}})}}}});
    Program program(m_backend);
    program.open();
    QTRY_VERIFY(program.controller.loading() && requestsFor(m_backend, "ticket-sync/fetch") > 0);
    program.controller.setStatus(1);
    QTRY_COMPARE(program.controller.count(), 2);
    QTest::qWait(350);
    QCOMPARE(program.controller.count(), 2);
    QVERIFY(!program.controller.loading());
  }

  void tellsOfAnswersToWhoeverIsSignedIn() {
    Program program(m_backend);
    QSignalSpy answered(&program.controller, &TicketSyncController::answered);
    const auto comeBack = [&] {
      program.foreground.setWindowActive(false);
      program.foreground.setWindowActive(true);
    };
    program.signIn("noplan@tarsil.test");
    QTRY_COMPARE(program.controller.unreadCount(), 1);
    QCOMPARE(program.controller.count(), 0);
    const TicketPage page = resultOf(program.tickets.fetchTickets(program.session(), 0, 1));
    const TicketDetail ticket = resultOf(program.tickets.fetchDetail(program.session(), page.items[0].id));
    resultOf(program.tickets.markRead(program.session(), ticket.id, ticket.latestReplyId));
    comeBack();
    QTRY_COMPARE(program.controller.unreadCount(), 0);

    QCOMPARE(answered.count(), 0);
    m_backend.change({{"answerAfter", 0}});
    resultOf(program.tickets.reply(program.session(), ticket.id, "It stays off.", UnansweredNote::inMemory()));
    comeBack();
    QTRY_COMPARE(answered.count(), 1);

    program.signIn("expired@tarsil.test");
    QTRY_COMPARE(program.controller.unreadCount(), 1);
    program.app.clearSession();
    QCOMPARE(program.controller.unreadCount(), 0);
  }

  void aTicketWhoseAnswerWasLostIsntSentTwice() {
    Program program(m_backend);
    program.open("noplan@tarsil.test");
    QTRY_VERIFY(!program.controller.loading());
    QPointer<ViewRequest> asked;
    connect(&program.dialogs, &Dialogs::requested, this, [&](ViewRequest *request) { asked = request; });
    program.controller.openForm();
    auto *form = asked->properties()["form"].value<TicketFormController *>();
    const Json answers{{"/api/v1/user/ticket/save", Json::array({{{"drop", "after"}}})},
                       {"/api/v1/user/ticket-sync/fetch", Json::array({nullptr, nullptr, {{"status", 400}}})}};
    m_backend.change({{"answers", answers}});
    const qsizetype before = requestsFor(m_backend, "ticket/save");
    form->setProperty("subject", "No connection");
    form->setProperty("message", "It stays off.");
    form->submit();
    QTRY_VERIFY(form->failed());
    asked->answer({});

    QVariant first;
    connect(&program.controller, &TicketSyncController::created, this, [&] { first = program.row(0)["subject"]; });
    program.controller.openForm();
    QTRY_COMPARE(program.toast(), "Ticket submitted");
    QVERIFY(!asked);
    QTRY_COMPARE(first, "No connection");
    QCOMPARE(requestsFor(m_backend, "ticket/save"), before + 1);
    program.controller.openForm();
    QVERIFY(asked);
    QCOMPARE(form->property("subject"), "");
  }

  void aTicketThatIsntSentYetStaysInTheForm() {
    Program program(m_backend);
    QPointer<ViewRequest> asked;
    connect(&program.dialogs, &Dialogs::requested, this, [&](ViewRequest *request) { asked = request; });
    TicketFormController *form = nullptr;
    const auto open = [&](const QString &email) {
      program.open(email);
      QTRY_VERIFY(!program.controller.loading());
      program.controller.openForm();
      form = asked->properties()["form"].value<TicketFormController *>();
    };
    open("noplan@tarsil.test");
    form->setProperty("message", "It stays off.");
    QSignalSpy closed(asked, &ViewRequest::withdrawn);
    program.app.clearSession();
    QCOMPARE(closed.size(), 1);  // it would stand above the login page
    asked->answer({});
    open("expired@tarsil.test");
    QCOMPARE(form->property("message"), "");
    asked->answer({});
    open("noplan@tarsil.test");
    QCOMPARE(form->property("message"), "It stays off.");
    form->setProperty("subject", "No connection");
    form->submit();
    QTRY_COMPARE(form->property("message"), "");
  }

  void anAnswerThatIsntSentYetStaysWithItsTicket() {
    Program program(m_backend);
    QPointer<ViewRequest> asked;
    connect(&program.dialogs, &Dialogs::requested, this, [&](ViewRequest *request) { asked = request; });
    program.open("noplan@tarsil.test");
    const auto open = [&](const char *id) {
      if (asked) asked->answer({});
      program.controller.openTicket(id);
      return asked->properties()["ticket"].value<TicketDetailController *>();
    };
    open("1")->setDraft("It works");
    QCOMPARE(open("2")->draft(), "");
    const QPointer<TicketDetailController> ticket = open("1");
    QCOMPARE(ticket->draft(), "It works");
    asked->answer({});
    QTRY_VERIFY(!ticket);
  }

  void aFailedListCanBeAskedForAgain() {
    m_backend.change({{"answers", {{"/api/v1/user/ticket-sync/fetch", {{"status", 400}}}}}});
    Program program(m_backend);
    program.open();
    QTRY_VERIFY(program.controller.failed());
    QVERIFY(!program.controller.loading());
    m_backend.change(Json::object());
    program.controller.refresh();
    QTRY_COMPARE(program.controller.count(), 30);
    QVERIFY(!program.controller.failed());
  }
};
QTEST_GUILESS_MAIN(TicketSyncControllerTest)
#include "ticket_sync_controller_test.moc"
