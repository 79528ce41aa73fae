#include "ticket_texts.h"

#include <QDateTime>

QString ticketStateText(bool isClosed, bool isReplied) {
  return isClosed ? qtTrId("ticketClosed") : isReplied ? qtTrId("ticketReplied") : qtTrId("ticketWaiting");
}

QString ticketTimeText(qint64 seconds) {
  return seconds > 0 ? QDateTime::fromSecsSinceEpoch(seconds).toString("yyyy-MM-dd HH:mm") : QString();
}
