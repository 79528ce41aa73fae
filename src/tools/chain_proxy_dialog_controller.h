#pragma once

#include <QQmlEngine>

#include "chain_proxy_switch.h"
#include "named_rows.h"

class Dialogs;
class ToastHost;

// The user's own proxies: their list, and which one is used. It can only be changed while none is.
class ChainProxyDialogController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QAbstractItemModel *entries READ entries CONSTANT)  // name, address
  Q_PROPERTY(QString activeName READ activeName NOTIFY changed)
  Q_PROPERTY(QString busyName READ busyName NOTIFY changed)
  Q_PROPERTY(bool editable READ editable NOTIFY changed)

 public:
  ChainProxyDialogController(const ChainProxySwitch::Tools &tools, Dialogs &dialogs, ToastHost &toasts);

  Q_INVOKABLE void openChainProxyDialog();

  // Asks for a new entry, or for changes of one.
  Q_INVOKABLE void saveChainProxyEntry(const QString &name = {});
  Q_INVOKABLE void deleteChainProxyEntry(const QString &name);
  Q_INVOKABLE void setChainProxyActive(const QString &name, bool active);

  // Whether an entry besides the edited one has the name.
  Q_INVOKABLE bool isChainProxyNameTaken(const QString &name, const QString &edited) const;
  Q_INVOKABLE bool isPortText(const QString &text) const;

  QAbstractItemModel *entries() { return &m_entries; }
  QString activeName() const;
  const QString &busyName() const { return m_busyName; }
  bool editable() const { return activeName().isEmpty() && m_busyName.isEmpty(); }

 signals:
  void changed();

 private:
  void update();
  QCoro::Task<> askForEntry(QString name);
  QCoro::Task<> askAndDelete(QString name);
  QCoro::Task<> switchProxy(QString name, bool active);

  AppState &m_state;
  Dialogs &m_dialogs;
  ToastHost &m_toasts;
  ChainProxySwitch m_switch;
  NamedRows m_entries;
  QString m_busyName;
  Existence m_exists;
};
