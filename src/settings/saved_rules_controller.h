#pragma once

#include "busy_mark.h"
#include "ids.h"
#include "saved_rule_list.h"
#include "services.h"
#include "view_requests.h"

class AppDatabase;
class SetupActionController;

// The user's own rules, as the database keeps them for his account or, without one, for the profile. Each change is
// stored and given to the core at once; one that the core refuses is taken back, or no later connect would work.
class SavedRulesController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QAbstractItemModel *rules READ rules CONSTANT FINAL)
  // Whether there is a profile whose rules this account may see.
  Q_PROPERTY(bool ready READ isReady NOTIFY changed FINAL)
  Q_PROPERTY(bool accountBound READ isAccountBound NOTIFY changed FINAL)
  Q_PROPERTY(QString profileName READ profileName NOTIFY changed FINAL)
  Q_PROPERTY(bool loading READ isLoading NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed FINAL)
  // A change is being made. No other begins meanwhile.
  Q_PROPERTY(bool busy READ isBusy NOTIFY changed FINAL)

 public:
  SavedRulesController(const Services &services, AppDatabase &database, SetupActionController &connection);
  ~SavedRulesController() override;

  QAbstractItemModel *rules() { return &m_list; }
  bool isReady() const { return currentScope().has_value(); }
  bool isAccountBound() const;
  QString profileName() const;
  bool isLoading() const { return !m_rules || !m_disabledIds; }
  bool hasFailed() const { return isLoading() && m_hasFailed; }
  bool isBusy() const { return m_busy; }

  Q_INVOKABLE void addRule() { detach(askForRule({})); }
  Q_INVOKABLE void editRule(const QString &id);
  Q_INVOKABLE void deleteRule(const QString &id);
  Q_INVOKABLE void setRuleEnabled(const QString &id, bool enabled);
  // `to` is the place that the rule has afterwards.
  Q_INVOKABLE void reorder(int from, int to) { detach(moveRule(from, to)); }
  Q_INVOKABLE void retry();

 signals:
  void changed();

 private:
  struct Scope {
    std::optional<QString> accountKey;
    qint64 profileId;
    bool operator==(const Scope &) const = default;
  };
  struct Change;

  std::optional<Scope> currentScope() const;
  std::optional<Rule> ruleOf(const QString &id) const;
  void watch();
  void show();

  // With what was typed already, if that could not be kept.
  QCoro::Task<> askForRule(std::optional<Rule> former, std::optional<Rule> typed = {});
  QCoro::Task<> askAndDelete(Rule rule);
  QCoro::Task<> moveRule(int from, int to);
  QCoro::Task<> runMutation(Change change, Scope scope);
  QCoro::Task<> storeAndApply(Change change, Scope scope);

  AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  AppDatabase &m_database;
  SetupActionController &m_connection;
  IdGenerator m_ids;

  SavedRuleList m_list;
  std::optional<Scope> m_shownScope;
  // What the database has told of the current profile; none as long as it hasn't.
  std::unique_ptr<QObject> m_watcher;
  std::optional<std::optional<QString>> m_boundAccountKey;
  std::optional<QList<Rule>> m_rules;
  std::optional<QSet<qint64>> m_disabledIds;
  bool m_hasFailed = false;  // one of them, since they were asked for

  BusyMark m_busy{[this] { emit changed(); }};
  QPointer<ViewRequest> m_editor;
  Existence m_exists;
};
