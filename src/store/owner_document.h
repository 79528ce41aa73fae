#pragma once

#include <algorithm>

#include "record.h"
#include "serial_task_queue.h"

class LocalSecretStore;

// How a list stands in its text: in an object that tells the version, or bare.
enum class OwnerDocumentForm { versioned, bare };

// Where the list of an owner lies: sealed, since it tells who bought what, where it goes, and perhaps with which
// password it came.
class OwnerDocumentFile {
 public:
  OwnerDocumentFile(LocalSecretStore &secrets, QString name, OwnerDocumentForm form)
      : m_secrets(secrets), m_name(std::move(name)), m_form(form) {}

  // Throws for one that can't be read; it stays as it is.
  QCoro::Task<Json> read(QString owner) const;
  QCoro::Task<> write(QString owner, Json entries) const;

 private:
  QString placeOf(const QString &owner) const;

  LocalSecretStore &m_secrets;
  const QString m_name;
  const OwnerDocumentForm m_form;
};

// Another entry stands where the new one should.
template <class Entry>
class OwnerDocumentConflict : public std::runtime_error {
 public:
  explicit OwnerDocumentConflict(Entry stored) : std::runtime_error("another entry is stored"), stored(stored) {}

  Entry stored;
};

// A list that is kept for one owner, the newest first: what he ordered, and must find again. Changes take effect one
// after another, and each is on the disk when it ends. Make one for the whole program.
template <class Entry>
class OwnerDocument {
 public:
  struct Rules {
    QString (*idOf)(const Entry &entry);
    QDateTime (*madeAt)(const Entry &entry);
    void (*check)(const Entry &entry);  // throws FormatError
    // The stored entry that wins over the next one, if there is any.
    const Entry *(*rivalOf)(const QList<Entry> &stored, const Entry &next);
    // These may make room for others, the oldest first, and those that were never sent before all.
    bool (*isUnsent)(const Entry &entry) = [](const Entry &) { return false; };
    bool (*isOver)(const Entry &entry);
  };

  OwnerDocument(LocalSecretStore &secrets, const QString &name, Rules rules,
                OwnerDocumentForm form = OwnerDocumentForm::versioned)
      : m_file(secrets, name, form), m_rules(rules) {}

  // Throws for a list that can't be read. Nothing is written over it then.
  QCoro::Task<QList<Entry>> load(QString owner) {
    return m_steps.run([=, this] { return read(owner); });
  }
  // The entry as it is stored by now; itself if it isn't.
  QCoro::Task<Entry> latest(QString owner, Entry entry) {
    const QList<Entry> entries = co_await whileWanted(m_exists, load(owner));
    const auto stored = std::ranges::find(entries, m_rules.idOf(entry), m_rules.idOf);
    co_return Entry(stored == entries.end() ? entry : *stored);
  }
  // Adds the entry or puts it in the place of the one with its id. Throws OwnerDocumentConflict, or why it isn't saved.
  QCoro::Task<> save(QString owner, Entry entry) {
    return m_steps.run([=, this] { return put(owner, entry); });
  }

 private:
  static constexpr int mostEntries = 100;

  QCoro::Task<QList<Entry>> read(QString owner) {
    const Json stored = co_await whileWanted(m_exists, m_file.read(owner));
    QList<Entry> entries;
    QSet<QString> ids;
    for (const Json &json : stored) {
      entries << fromJson<Entry>(json);
      m_rules.check(entries.last());
      ids << m_rules.idOf(entries.last());
    }
    if (entries.size() > mostEntries || ids.size() != entries.size()) throw FormatError("Invalid list of an owner");
    co_return QList<Entry>(entries);
  }

  QCoro::Task<> put(QString owner, Entry entry) {
    m_rules.check(entry);
    QList<Entry> entries = co_await whileWanted(m_exists, read(owner));
    if (const Entry *rival = m_rules.rivalOf(entries, entry)) throw OwnerDocumentConflict<Entry>(*rival);
    const auto former = std::ranges::find(entries, m_rules.idOf(entry), m_rules.idOf);
    if (former != entries.end()) {
      *former = entry;
    } else {
      makeRoom(entries);
      entries.prepend(entry);
    }
    std::ranges::sort(entries, std::greater(), m_rules.madeAt);
    co_await whileWanted(m_exists, m_file.write(owner, entries));
  }

  void makeRoom(QList<Entry> &entries) const {
    if (entries.size() < mostEntries) return;
    for (const auto mayGo : {m_rules.isUnsent, m_rules.isOver})
      for (qsizetype i = entries.size() - 1; i >= 0; --i)
        if (mayGo(entries[i])) return entries.removeAt(i);
    throw std::runtime_error("the list is full of unfinished entries");
  }

  const OwnerDocumentFile m_file;
  const Rules m_rules;
  SerialTaskQueue m_steps;
  Existence m_exists;
};
