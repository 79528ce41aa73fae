#include "former_key_store.h"

#include <QRegularExpression>

#include "json.h"

constexpr int noSuchEntry = 44;

QCoro::Task<ProcessRunResult> FormerKeyStore::ask(QStringList arguments) const {
  const std::chrono::milliseconds left = m_patience - std::chrono::milliseconds(m_since.elapsed());
  if (left.count() <= 0) throw TimedOut(m_patience);
  const ProcessRunResult answer = co_await m_system.run(OsCommand("/usr/bin/security", arguments).within(left));
  if (answer.exitCode != 0 && answer.exitCode != noSuchEntry)
    throw std::runtime_error("security exited with " + std::to_string(answer.exitCode));
  co_return answer;
}

QCoro::Task<QStringList> FormerKeyStore::names() const {
  const ProcessRunResult answer = co_await ask({"dump-keychain"});
  static const QRegularExpression account("\"acct\"<blob>=\"([^\"\n]*)\"");
  QStringList names;
  for (const QString &entry : answer.standardOutput.split("\nclass: ")) {
    if (entry.startsWith("\"genp\"") && entry.contains("\"svce\"<blob>=\"" + m_service + '"'))
      names.append(account.match(entry).captured(1));
  }
  co_return names;
}

QCoro::Task<std::optional<QString>> FormerKeyStore::read(QString name) const {
  const ProcessRunResult answer = co_await ask({"find-generic-password", "-s", m_service, "-a", name, "-g"});
  if (answer.exitCode == noSuchEntry) co_return std::nullopt;
  // As it is, or in hexadecimal digits with a readable form behind them.
  static const QRegularExpression form("^password: (?:0x([0-9A-Fa-f]+)|\"(.*)\"$)",
                                       QRegularExpression::MultilineOption);
  const auto found = form.match(answer.standardError);
  if (!found.hasMatch()) throw FormatError("security tells no password");
  const QByteArray digits = found.captured(1).toLatin1();
  co_return digits.isEmpty() ? found.captured(2) : QString::fromUtf8(QByteArray::fromHex(digits));
}
