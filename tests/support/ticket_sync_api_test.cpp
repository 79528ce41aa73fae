#include "ticket_sync_api.h"

#include <QTest>

#include "support_program.h"

class TicketSyncApiTest : public QObject {
  Q_OBJECT

  SandboxBackend m_backend;

  void answer(const char *operation, const Json &body) const {
    m_backend.change({{"answers", {{std::string("/api/v1/user/") + operation, {{"status", 200}, {"body", body}}}}}});
  }
  static qsizetype countOf(SupportProgram &program, const QString &subject) {
    qsizetype count = 0;
    for (int page = 1; page < 3; ++page)
      count += std::ranges::count(resultOf(program.tickets.fetchTickets(program.session(), 0, page)).items, subject,
                                  &TicketSummaryItem::subject);
    return count;
  }

 private slots:
  void readsWhatTheBackendMeans() {
    SupportProgram program(m_backend);
    program.signIn();
    answer("ticket-sync/fetch",
           {{"data",
             {{"items",
               {{{"id", "7"}, {"subject", "A"}, {"status", "1"}, {"unread", 1}, {"updated_at", 1.5}},
                {{"id", 8}, {"subject", nullptr}, {"reply_status", 1}, {"unread", true}, {"updated_at", 90}}}},
              {"has_more", true},
              {"open_count", "31"}}}});
    const TicketPage page = resultOf(program.tickets.fetchTickets(program.session(), 0, 1));
    const QList<TicketSummaryItem> expected{{.id = 7, .subject = "A", .isClosed = true, .isReplied = true},
                                            {.id = 8, .updatedAt = 90, .isUnread = true}};
    QCOMPARE(page.items, expected);
    QVERIFY(page.hasMore);
    QCOMPARE(page.counts.open, 31);

    answer("ticket-sync/detail",
           {{"data", {{"id", 7}, {"messages", {{{"is_me", 1}, {"message", "x"}}, {{"is_me", "1"}}}}}}});
    const TicketDetail ticket = resultOf(program.tickets.fetchDetail(program.session(), 7));
    QCOMPARE(ticket.messages, QList<TicketMessage>({{.isMine = true, .message = "x"}, {}}));
  }

  void takesAnEnvelopeForWhatItIs_data() {
    QTest::addColumn<Json>("reply");
    QTest::addColumn<bool>("isAccepted");
    const Json counts{{"unread_count", 1}};
    QTest::newRow("without a status") << Json{{"data", counts}} << true;
    QTest::newRow("status as text") << Json{{"status", "0"}, {"data", counts}} << true;
    QTest::newRow("status 0") << Json{{"status", 0}, {"data", counts}} << false;
    QTest::newRow("no data") << Json{{"status", 1}} << false;
    QTest::newRow("false") << Json{{"data", false}} << false;
    QTest::newRow("null") << Json{{"data", nullptr}} << false;
    QTest::newRow("a list") << Json::array({1}) << false;
  }
  void takesAnEnvelopeForWhatItIs() {
    QFETCH(const Json, reply);
    SupportProgram program(m_backend);
    program.signIn();
    answer("ticket-sync/summary", reply);
    const auto counts = resultOf(outcomeOf(program.tickets.fetchCounts(program.session())));
    QTEST(counts.value.has_value(), "isAccepted");
  }

  void aLostAnswerMakesNoSecondTicket_data() {
    QTest::addColumn<Json>("answers");
    QTest::addColumn<bool>("isTold");  // that it failed
    const Json lost{{"drop", "after"}};
    QTest::newRow("it arrived") << Json{{"/api/v1/user/ticket/save", Json::array({lost})}} << false;
    QTest::newRow("it didn't") << Json{{"/api/v1/user/ticket/save", Json::array({{{"drop", "before"}}})}} << true;
    QTest::newRow("it was refused") << Json{{"/api/v1/user/ticket/save",
                                             Json::array({{{"status", 400}, {"body", ""}}})}}
                                    << true;
    // The look for it fails too, on every host that can be asked.
    const Json broken{{"status", 400}};
    QTest::newRow("nobody knows") << Json{{"/api/v1/user/ticket/save", Json::array({lost})},
                                          {"/api/v1/user/ticket-sync/fetch", Json::array({nullptr, nullptr, broken})}}
                                  << true;
  }
  void aLostAnswerMakesNoSecondTicket() {
    QFETCH(const Json, answers);
    SupportProgram program(m_backend);
    program.signIn();
    const NewTicket ticket{.subject = QTest::currentDataTag(), .message = "First line\nand more"};
    const UnansweredNote note = UnansweredNote::inMemory();
    const auto create = [&] {
      return resultOf(outcomeOf(program.tickets.createTicket(program.session(), ticket, note)));
    };
    m_backend.change({{"answers", answers}});
    const bool isTold = create().failure != nullptr;
    QTEST(isTold, "isTold");
    if (isTold) QVERIFY(create().value);
    QCOMPARE(countOf(program, ticket.subject), 1);
    QVERIFY(create().value);  // who wants another one gets it
    QCOMPARE(countOf(program, ticket.subject), 2);
  }

  void whatArrivesLateIsntSentAgain() {
    SupportProgram program(m_backend);
    program.signIn();
    const NewTicket ticket{.subject = "Slow", .message = "A slow backend takes it when nobody waits any more"};
    const UnansweredNote note = UnansweredNote::inMemory();
    const auto create = [&](const UnansweredNote &of) {
      return resultOf(outcomeOf(program.tickets.createTicket(program.session(), ticket, of)));
    };
    m_backend.change({{"answers", {{"/api/v1/user/ticket/save", Json::array({{{"drop", "before"}}})}}}});
    QVERIFY(create(note).failure);
    QVERIFY(!resultOf(program.tickets.hasArrived(program.session(), note)));
    QVERIFY(create(UnansweredNote::inMemory()).value);  // in place of the backend
    QVERIFY(create(note).value);
    QCOMPARE(countOf(program, ticket.subject), 1);
  }

  void aLostAnswerMakesNoSecondReply() {
    SupportProgram program(m_backend);
    program.signIn("expired@tarsil.test");
    m_backend.change(Json::object());
    const qint64 id = resultOf(program.tickets.fetchTickets(program.session(), 0, 1)).items[0].id;
    const auto repliesOf = [&] {
      return std::ranges::count(resultOf(program.tickets.fetchDetail(program.session(), id)).messages,
                                QString("It works\nagain"), &TicketMessage::message);
    };
    m_backend.change({{"answers",
                       {{"/api/v1/user/ticket/reply", Json::array({{{"drop", "after"}}})},
                        {"/api/v1/user/ticket/close", Json::array({{{"drop", "after"}}})}}}});
    resultOf(program.tickets.reply(program.session(), id, "It works\nagain", UnansweredNote::inMemory()));
    QCOMPARE(repliesOf(), 1);
    resultOf(program.tickets.closeTicket(program.session(), id));
    QVERIFY(resultOf(program.tickets.fetchDetail(program.session(), id)).isClosed);
  }
};
QTEST_GUILESS_MAIN(TicketSyncApiTest)
#include "ticket_sync_api_test.moc"
