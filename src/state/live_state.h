#pragma once

#include <QRgb>
#include <QSizeF>

#include "app_log.h"
#include "bounded_list.h"
#include "family.h"
#include "loading_mark.h"
#include "records/account.h"
#include "records/view_states.h"

enum class PageLabel {
  dashboard,
  proxies,
  profiles,  // the plans
  requests,
  connections,
  resources,  // the settings
  logs,
  tools,           // the account centre
  practicalTools,  // the toolbox
  traffic,
  orders,
  invite
};

enum class LoadingTag { profiles, proxies, subscriptionProfile, batteryOptimization };

enum class CoreStatus { disconnected, connecting, connected };

enum class TunAuthorizationState { none, unauthorized, authorized };

enum class WifiSsidPermission { granted, denied, permanentlyDenied };

// What the computer told when the program started.
struct SystemFacts {
  int osVersion = 0;  // the first number alone
  Brightness brightness = Brightness::light;
  QRgb accentColor = 0xFF08749F;  // the program's own where the system has none
};

// Latencies in milliseconds by test address and node: 0 while the test runs, less than 0 after it failed.
using DelayTable = QHash<QString, QHash<QString, int>>;

// What the program knows only while it runs.
struct LiveState {
  explicit LiveState(const SystemFacts &facts);

  Provider<bool> initProvider;  // the start is complete

  // Account; AppController changes it. Who waited for something compares the session itself or its generation.
  Provider<std::shared_ptr<const SignedInSession>> sessionProvider;
  Provider<int> sessionGenerationProvider;
  Provider<std::optional<QString>> ruleAccountKeyProvider;  // binds the user's rules to the account
  Provider<std::optional<AccountSubscription>> accountSubscriptionProvider;
  Provider<QString> awaitingPlanProvider;  // the account that has paid for a plan which isn't here yet
  Provider<bool> offlineModeProvider;

  // Window
  Provider<PageLabel> currentPageLabelProvider{PageLabel::dashboard};
  Provider<QSizeF> viewSizeProvider;  // of the whole view
  Provider<Brightness> systemBrightnessProvider;
  Provider<int> versionProvider;  // of the operating system
  Provider<QRgb> accentColorProvider;
  Family<LoadingTag, LoadingMark> loadingProvider;
  DisposableFamily<QString, Provider<bool>> isUpdatingProvider;  // by the name of what is updated

  // Core and connection
  Provider<CoreStatus> coreStatusProvider{CoreStatus::connecting};
  Provider<bool> connectionPendingProvider;         // the user's wish to connect or disconnect is being fulfilled
  Provider<std::optional<qint64>> runTimeProvider;  // milliseconds since the connection became ready
  Provider<TunAuthorizationState> authorizedTunEnableProvider{TunAuthorizationState::none};
  Provider<BoundedList<Traffic>> trafficsProvider{BoundedList<Traffic>(30)};  // one for each second
  Provider<Traffic> totalTrafficProvider;
  Provider<BoundedList<TrackerInfo>> requestsProvider{BoundedList<TrackerInfo>(1000)};
  Provider<BoundedList<Log>> logsProvider{BoundedList<Log>(1000)};

  // Profiles and nodes
  Provider<QList<Profile>> profilesProvider;
  Provider<QList<Group>> groupsProvider;
  Provider<QList<ExternalProvider>> providersProvider;
  Provider<DelayTable> delayDataSourceProvider;
  Provider<int> sortNumProvider;  // one more asks for the nodes to be sorted anew

  // Network
  Provider<std::optional<QString>> localIpProvider;
  Provider<std::optional<QString>> currentSSIDProvider;
  Provider<WifiSsidPermission> locationPermissionsProvider{WifiSsidPermission::denied};
  Provider<NetworkDetectionState> networkDetectionProvider;
  Provider<int> checkIpNumProvider;  // one more asks for the public address to be looked up
};
