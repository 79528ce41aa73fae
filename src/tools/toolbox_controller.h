/*
 * Gives QML a single object through which it opens tools and links and reads the lists of
 * websites. It owns none of the controllers it forwards to: it holds references, so they have to
 * outlive it.
 */
#pragma once

#include <QQmlEngine>

#include "deployment.h"
#include "waiting.h"

class ChainProxyDialogController;
class Dialogs;
class IpLookupDialogController;
class PreferredIpPageController;
struct Services;
class StreamingUnlockPageController;
class WebLinks;

// The page of tools. Each opens in a dialog; two of them only list websites.
class ToolboxController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(QVariantList speedTests READ speedTests CONSTANT)  // { name, provider, address }
  Q_PROPERTY(QVariantList apps READ apps CONSTANT)              // { name, brand, address }

 public:
  enum class PracticalToolType { speedTest, cloudflare, ipLookup, streaming, chainProxy, popularApps };
  Q_ENUM(PracticalToolType)

  struct Tools {
    PreferredIpPageController &preferredIp;
    IpLookupDialogController &ipLookup;
    StreamingUnlockPageController &streaming;
    ChainProxyDialogController &chainProxy;
  };
  ToolboxController(const Services &services, const Deployment::Tools &addresses, const Tools &tools);

  // The enum is written with its class because moc records parameter types as text, and QML finds
  // them by that name.
  Q_INVOKABLE void openPracticalTool(ToolboxController::PracticalToolType type);
  // Returns at once; the question to the user goes on in the detached coroutine.
  Q_INVOKABLE void openLink(const QString &address) { detach(askAndOpen(address)); }

  QVariantList speedTests() const;
  QVariantList apps() const;

 private:
  QCoro::Task<> askAndOpen(QString address);

  Dialogs &m_dialogs;
  const WebLinks &m_links;
  const QStringList m_speedTests;
  const QStringList m_apps;
  // A copy of the struct, which copies references: the controllers stay the same objects.
  const Tools m_tools;
};
