#pragma once

#include <QCoroTask>
#include <QString>
#include <functional>

class CommandRunner;
class Dialogs;

// The ways out of the program: pages in the system's browser. Only http and https lead there, whatever stands in a text
// from outside.
class WebLinks {
 public:
  // Tells whether the system has taken the address.
  using Open = std::function<QCoro::Task<bool>(QString address)>;

  WebLinks(Dialogs &dialogs, Open open) : m_dialogs(dialogs), m_open(std::move(open)) {}

  // False if the address leads nowhere, or there is no browser for it.
  QCoro::Task<bool> open(QString address) const;
  // Shows the address and asks first.
  QCoro::Task<bool> confirmAndOpen(QString address) const;

 private:
  Dialogs &m_dialogs;
  const Open m_open;
};

// By the system's own tool.
WebLinks::Open openBySystem(const CommandRunner &system);
