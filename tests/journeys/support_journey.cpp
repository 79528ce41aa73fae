#include <QTest>

#include "driven_program.h"
#include "read_file.h"

// Somebody needs help from people.
class SupportJourney : public QObject {
  Q_OBJECT

  // By keyboard, which also scrolls to it.
  static void press(DrivenProgram &program, const QString &name) {
    for (int stops = 0; stops < 60 && program.focus() != name; ++stops) program.key(Qt::Key_Tab);
    program.key(Qt::Key_Return);
  }

  // What support sees in its own program: the latest conversation, or the one with this e-mail.
  static Json conversation(const DrivenProgram &program, const Json &email = nullptr) {
    Json found;
    const Json chats = parseJson(program.outside("backend-state.json")).value("chats", Json::object());
    for (const Json &chat : chats)
      if (chat["email"] == email) found = chat;
    return found;
  }
  static QStringList linesOf(const Json &conversation) {
    QStringList lines;
    for (const Json &message : conversation.value("messages", Json::array()))
      lines.append(jsonToText(message["content"]).section(u'\n', 0, 0));
    return lines;
  }
  static bool hasBrowserLibraries(const DrivenProgram &program) {
    return readFile(QString("/proc/%1/maps").arg(program.processId())).value().contains("WebEngine");
  }
  static void write(DrivenProgram &program, const QString &text) {
    program.click("support-chat-page");
    QTest::qWait(100);  // the page is a program of its own
    program.type(text);
    program.key(Qt::Key_Return);
  }

 private slots:
  void aTicketFromTheQuestionToTheEnd() {
    DrivenProgram program;
    program.changeBackend({{"answerAfter", nullptr}});
    program.open();
    program.item("side-bar-tools-mark");  // somebody has answered already
    program.click("side-bar-tools");
    program.item("ticket-create");
    program.takePicture("support-tickets");

    program.click("ticket-create");
    QCOMPARE(program.focus(), "ticket-subject-input");
    program.click("ticket-submit");
    program.takePicture("support-new-ticket-empty");
    program.click("ticket-subject-input");
    program.type("The connection drops");
    program.click("ticket-message-input");
    program.type("It does so whenever the Mac wakes up.");
    program.changeBackend(
        {{"answers", {{"/api/v1/user/ticket/save", Json::array({{{"status", 500}}})}}}, {"answerAfter", nullptr}});
    program.click("ticket-submit");
    program.item("ticket-action-failed");
    program.takePictures("support-new-ticket");
    program.resize(1280, 820);
    program.click("ticket-submit");
    QTRY_VERIFY(program.isShown("toast-message", "Ticket submitted"));
    QTRY_VERIFY(!program.isShown("new-ticket-dialog"));
  }
};
QTEST_GUILESS_MAIN(SupportJourney)
#include "support_journey.moc"
