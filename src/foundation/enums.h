/*
 * Declares enumerations whose values double as texts, and registers them with Qt's meta-object
 * system for QML. The numbers count from 0 without gaps, since the names are gathered by counting
 * up until a number has no enumerator. Tables after the namespace replace single names or give an
 * enumeration its own stored texts; where there is none, the enumerator itself is the text, and
 * reading demands its exact case. Renaming an enumerator without a table therefore changes what is
 * written and makes the old text unreadable.
 */
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>

#include "enum_text.h"

// The enumerations of the whole program. In QML they are reached by name: Tarsil.Mode.global.
//
// A value is stored, sent and logged by its name, unless a table at the end of this file gives it another text. So a
// name here is part of files on people's disks.
namespace Tarsil {
// Gives the namespace the meta object in which each Q_ENUM_NS below registers its enumeration, so
// it has to stand before them.
Q_NAMESPACE
QML_ELEMENT
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")  // several enumerations may have a value of one name

// Core and connection

enum class CoreMethod {
  // No table covers these, so textOf(CoreMethod::initClash) is "initClash", and a new spelling
  // here is a new text for whoever exchanges it.
  message,
  initClash,
  getIsInit,
  forceGc,
  shutdown,
  validateConfig,
  updateConfig,
  getConfig,
  getProxies,
  changeProxy,
  getTraffic,
  getTotalTraffic,
  resetTraffic,
  asyncTestDelay,
  getConnections,
  closeConnections,
  resetConnections,
  closeConnection,
  getExternalProviders,
  getExternalProvider,
  updateGeoData,
  updateExternalProvider,
  sideLoadExternalProvider,
  startLog,
  stopLog,
  startListener,
  stopListener,
  getCountryCode,
  getMemory,
  crash,
  setupConfig,
  clearEffect,
  updateDns
};
Q_ENUM_NS(CoreMethod)

enum class CoreEventType { log, delay, request, loaded, crash, geoUpdate };
// CoreMethod has a crash too. Scoped enumerations with separate tables keep them apart: the same
// text is number 4 here and 29 there.
Q_ENUM_NS(CoreEventType)

enum class CoreStatus { disconnected, connecting, connected };
// The first value is also what CoreStatus{} gives, so whatever stands first serves as the default.
Q_ENUM_NS(CoreStatus)

enum class CoreLifecycleOutcome { applied, coalesced, superseded };
Q_ENUM_NS(CoreLifecycleOutcome)

enum class CoreProcessOwner { direct };
// Counting stops at number 1, which has no name, so "direct" is the only text that is read.
Q_ENUM_NS(CoreProcessOwner)

enum class DesktopCorePhase { idle, starting, running, stopping, closed, failed };
Q_ENUM_NS(DesktopCorePhase)

enum class DesktopTransportState { idle, starting, ready, connected, closed, failed };
Q_ENUM_NS(DesktopTransportState)

enum class LifecycleTarget { running, restarted, stopped, closed };
Q_ENUM_NS(LifecycleTarget)

enum class LifecycleAchievement { runningFresh, runningExisting, idle, closed };
Q_ENUM_NS(LifecycleAchievement)

enum class ApplyOutcome { completed, handoffToCoreRestart };
Q_ENUM_NS(ApplyOutcome)

// Outbound mode; a switch goes through the values in this order.
enum class Mode { rule, global, direct };
// Reordering these would change the order in which valuesOf<Mode>() lists them, and their numbers
// 0, 1 and 2.
Q_ENUM_NS(Mode)

enum class ModeSwitchResult { switched, unchanged, failed, cancelled };
Q_ENUM_NS(ModeSwitchResult)

// What must follow a mode switch on the running connection.
enum class ModeSwitchRecovery { none, restartTarget, restartOriginal, recover };
Q_ENUM_NS(ModeSwitchRecovery)

enum class HongKongSelectionResult { selected, unavailable, failed, cancelled };
Q_ENUM_NS(HongKongSelectionResult)

enum class ApplicationReadiness { pending, ready, failed, timedOut, disposed };
Q_ENUM_NS(ApplicationReadiness)

// Which page the window begins with.
enum class SignInStage { loading, login, home };
Q_ENUM_NS(SignInStage)

// System

enum class LocalPortProbeStatus { ready, invalidPort, timedOut, cancelled };
Q_ENUM_NS(LocalPortProbeStatus)

enum class MacOSProxyRepairStatus { active, cancelled, cleaned, cleanupFailed, notOwned };
Q_ENUM_NS(MacOSProxyRepairStatus)

enum class DesktopProxyFailureKind {
  addressInUse,
  addressNotAvailable,
  configurationFailed,
  invalidBindAddress,
  listenerAccessDenied,
  localPortUnavailable,
  systemProxyAccessDenied,
  systemProxyFailed,
  systemProxyReadbackFailed,
  systemProxyWriteFailed
};
// The names are in alphabetical order, so a new one in its place shifts the numbers after it.
// Texts stay the same; a kept number wouldn't.
Q_ENUM_NS(DesktopProxyFailureKind)

enum class DesktopProxyFailureChoice { retry, changePort, logs };
Q_ENUM_NS(DesktopProxyFailureChoice)

enum class TunAuthorizationState { none, unauthorized, authorized };
Q_ENUM_NS(TunAuthorizationState)

// How the administrator's prompt ended; none: it wasn't needed.
enum class AuthorizeCode { none, success, error };
Q_ENUM_NS(AuthorizeCode)

enum class WifiSsidPermission { granted, denied, permanentlyDenied };
Q_ENUM_NS(WifiSsidPermission)

enum class SupportPlatform { MacOS };
// Case counts here: "MacOS" is read, "macos" throws UnknownText.
Q_ENUM_NS(SupportPlatform)

// Core configuration, rules and DNS

enum class LogLevel { debug, info, warning, error, silent };
// The numbers rise from debug, 0, to silent, 4, so comparing two levels by number relies on this
// order.
Q_ENUM_NS(LogLevel)

enum class DnsMode { normal, fakeIp, redirHost, hosts };
// nameOf gives "fakeIp" but textOf "fake-ip", and only the latter can be read back.
Q_ENUM_NS(DnsMode)

enum class TunStack { gvisor, system, mixed };
Q_ENUM_NS(TunStack)

enum class FindProcessMode { always, off };
Q_ENUM_NS(FindProcessMode)

enum class ExternalControllerStatus { close, open };
// Stored as texts of the table below and not as "close" and "open"; those two words aren't read.
Q_ENUM_NS(ExternalControllerStatus)

enum class GeodataLoader { standard, memconservative };
Q_ENUM_NS(GeodataLoader)

enum class GeoResource { MMDB, ASN, GEOIP, GEOSITE };
Q_ENUM_NS(GeoResource)

enum class RouteMode { bypassPrivate, config };
Q_ENUM_NS(RouteMode)

enum class RuleAction {
  DOMAIN_EXACT,  // named DOMAIN, which is a macro in the mathematics header of macOS
  // The texts keep their underscores, as in "DOMAIN_SUFFIX"; a spelling with hyphens has to be
  // converted before it is read.
  DOMAIN_SUFFIX,
  DOMAIN_KEYWORD,
  DOMAIN_REGEX,
  GEOSITE,
  IP_CIDR,
  IP_CIDR6,
  IP_SUFFIX,
  IP_ASN,
  GEOIP,
  SRC_GEOIP,
  SRC_IP_ASN,
  SRC_IP_CIDR,
  SRC_IP_SUFFIX,
  DST_PORT,
  SRC_PORT,
  IN_PORT,
  IN_TYPE,
  IN_USER,
  IN_NAME,
  PROCESS_PATH,
  PROCESS_PATH_REGEX,
  PROCESS_NAME,
  PROCESS_NAME_REGEX,
  UID,
  NETWORK,
  DSCP,
  RULE_SET,
  // Capitals are needed here in any case: and, or and not in lower case are operators in C++.
  AND,
  OR,
  NOT,
  SUB_RULE,
  MATCH
};
Q_ENUM_NS(RuleAction)

enum class RuleTarget { DIRECT, REJECT };
// "DIRECT" here and "direct" in Mode are different texts, and neither enumeration reads the
// other's.
Q_ENUM_NS(RuleTarget)

// What a rule does in a profile: it is the user's own, one of the profile's that is switched off, or part of a profile
// made of custom rules alone.
enum class RuleScene { added, disabled, custom };
Q_ENUM_NS(RuleScene)

enum class SavedRuleAction { edit, remove };
// Called remove because delete is a keyword; the table below gives it the text "delete".
Q_ENUM_NS(SavedRuleAction)

enum class OverwriteType { standard, script, custom };
Q_ENUM_NS(OverwriteType)

enum class RestoreStrategy { compatible, override };
// Unlike delete, override is special only in certain places of a declaration, so it can be an
// enumerator without a table.
Q_ENUM_NS(RestoreStrategy)

// Proxy groups and nodes

enum class GroupType { Selector, URLTest, Fallback, LoadBalance, Relay };
// Read in any case by the table below. The second texts there also let the enumerators' own names
// be read: "URLTest" becomes "urltest".
Q_ENUM_NS(GroupType)

enum class ProxiesSortType { none, delay, name };
Q_ENUM_NS(ProxiesSortType)

enum class NodeSort { original, name, delayAscending, delayDescending };
// The value name is 1 here but 2 in ProxiesSortType, so a cast from one to the other would pick
// the wrong order.
Q_ENUM_NS(NodeSort)

enum class ProxiesType { tab, list };
Q_ENUM_NS(ProxiesType)

enum class ProxiesLayout { loose, standard, tight };
Q_ENUM_NS(ProxiesLayout)

enum class ProxyCardType { expand, shrink, min };
Q_ENUM_NS(ProxyCardType)

enum class ProxiesIconStyle { none, standard, icon };
Q_ENUM_NS(ProxiesIconStyle)

enum class XboardNodeDisplayStatus { online, offline, unknown };
Q_ENUM_NS(XboardNodeDisplayStatus)

// Backend and accounts

enum class ApiNetworkFailure {
  network,
  timeout,
  dns,
  connectionRefused,
  connectionReset,
  tls,
  permissionDenied,
  http,
  cancelled,
  configuration,
  configDecrypt,
  configSignature,
  noEndpoints
};
Q_ENUM_NS(ApiNetworkFailure)

enum class ApiNetworkTimeoutPhase { connect, send, receive, operation };
Q_ENUM_NS(ApiNetworkTimeoutPhase)

enum class ApiTlsFailure {
  missingIssuer,
  expired,
  notYetValid,
  hostnameMismatch,
  untrusted,
  revoked,
  certificateVerifyFailed,
  handshakeFailed
};
Q_ENUM_NS(ApiTlsFailure)

enum class ApiRemoteConfigFailure { dns, timeout, http, decrypt, signature, endpointsEmpty, configuration };
// Shares dns, timeout and http with ApiNetworkFailure, but not their numbers: http is 2 here and 7
// there. Convert case by case.
Q_ENUM_NS(ApiRemoteConfigFailure)

enum class RemoteConfigCipherFailure {
  invalidEnvelope,
  invalidKeyMaterial,
  invalidPayload,
  decryption,
  keyMismatch,
  signature
};
Q_ENUM_NS(RemoteConfigCipherFailure)

enum class ApiHealthLevel { healthy, warning, critical, unavailable };
// Listed from best to worst, so a larger number means a worse state.
Q_ENUM_NS(ApiHealthLevel)

enum class XboardAuthFailure {
  authenticationRejected,
  coreUnavailable,
  invalidResponse,
  noAvailableHost,
  passwordResetRejected,
  rateLimited,
  registrationRejected,
  secureProtocolRejected,
  secureServiceRejected,
  subscriptionRejected,
  subscriptionUnavailable,
  unavailable,
  verificationRejected
};
Q_ENUM_NS(XboardAuthFailure)

enum class SubscriptionAccess { available, expired, notPurchased, unknown };
Q_ENUM_NS(SubscriptionAccess)

enum class SubscriptionPlanAction { upgrade, reset, renew };
Q_ENUM_NS(SubscriptionPlanAction)

// Plans and the partner's store

enum class PlanType { overseasAccounts, oneTime, recurring, all };
// valuesOf<PlanType>() contains all as a fourth value beside the three kinds, which a loop over
// the kinds must allow for.
Q_ENUM_NS(PlanType)

enum class CheckoutStage { edit, review, payment, success };
Q_ENUM_NS(CheckoutStage)

enum class PaymentStage { loading, ready, submitting, waiting, success, failure };
Q_ENUM_NS(PaymentStage)

enum class SolvaPaymentMethod { alipay, weChat, usdt };
Q_ENUM_NS(SolvaPaymentMethod)

enum class SolvaStoreFailure { api, http, network, invalidInput, invalidResponse };
Q_ENUM_NS(SolvaStoreFailure)

enum class SolvaCheckoutStage { edit, review, payment };
// Has the first three stages of CheckoutStage but no success, so reading "success" here throws.
Q_ENUM_NS(SolvaCheckoutStage)

enum class SolvaCheckoutError { catalog, catalogChanged, create, status, stock, storage };
Q_ENUM_NS(SolvaCheckoutError)

// Updates

enum class AppUpdateStatus { available, upToDate, unavailable };
Q_ENUM_NS(AppUpdateStatus)

enum class AppUpdateCheckStatus { idle, checking, available, upToDate, unavailable, failed };
// available, upToDate and unavailable come from AppUpdateStatus but are 2, 3 and 4 here instead of
// 0, 1 and 2, so casting between the two gives wrong values.
Q_ENUM_NS(AppUpdateCheckStatus)

enum class AppUpdateDownloadStatus { idle, downloading, verifying, ready, cancelled, failed, installing };
// The order isn't that of progress: installing comes after cancelled and failed, so a comparison
// by number doesn't tell how far a download is.
Q_ENUM_NS(AppUpdateDownloadStatus)

enum class AppUpdateDownloadFailure {
  downloadFailed,
  unsupportedPackage,
  missingChecksum,
  checksumMismatch,
  launchFailed
};
Q_ENUM_NS(AppUpdateDownloadFailure)

enum class AppUpdateDecision { update, ignoreVersion, later };
Q_ENUM_NS(AppUpdateDecision)

// Network tools

enum class PracticalToolType { chainProxy, cloudflare, ipLookup, popularApps, speedTest, streaming };
Q_ENUM_NS(PracticalToolType)

enum class StreamingPlatform { netflix, disneyPlus, youtubePremium, chatGpt, gemini, claude, tikTok };
Q_ENUM_NS(StreamingPlatform)

enum class StreamingUnlockStatus { unlocked, restricted, reachable, failed };
Q_ENUM_NS(StreamingUnlockStatus)

enum class StreamingUnlockFailureReason { network, service, timeout };
Q_ENUM_NS(StreamingUnlockFailureReason)

enum class Brand { netflix, disneyPlus, youtube, openAi, gemini, claude, tikTok, telegram, x, cloudflare };
// The first seven match StreamingPlatform by position but not always by text: number 3 is openAi
// here and chatGpt there. A conversion by text would throw for such pairs.
Q_ENUM_NS(Brand)

enum class NetworkDiagnosticHttpFailure { network, timeout, tls, http };
Q_ENUM_NS(NetworkDiagnosticHttpFailure)

enum class CloudflareOptimizeStage { loading, latency, download, completed };
Q_ENUM_NS(CloudflareOptimizeStage)

enum class ChainProxyProtocol { socks5, http };
Q_ENUM_NS(ChainProxyProtocol)

enum class ChainProxyValidationStatus { available, unavailable };
Q_ENUM_NS(ChainProxyValidationStatus)

enum class ResultType { success, error };
Q_ENUM_NS(ResultType)

// Views and settings

// By the window's width: mobile up to 600, laptop up to 840, desktop above.
enum class ViewMode { mobile, laptop, desktop };
Q_ENUM_NS(ViewMode)

enum class NavigationItemMode { mobile, desktop, more };
// desktop is 1 here but 2 in ViewMode, which has laptop between, so the two can't be cast into
// each other.
Q_ENUM_NS(NavigationItemMode)

enum class PageLabel {
  dashboard,
  proxies,
  profiles,
  requests,
  connections,
  resources,
  logs,
  tools,
  practicalTools,
  traffic,
  orders,
  invite
};
Q_ENUM_NS(PageLabel)

enum class DashboardWidget {
  networkSpeed,
  // A value of its own beside outboundMode, with its own text; neither is read as the other.
  outboundModeV2,
  outboundMode,
  trafficUsage,
  networkDetection,
  tunButton,
  vpnButton,
  systemProxyButton,
  intranetIp,
  memoryInfo
};
Q_ENUM_NS(DashboardWidget)

enum class ThemeMode { system, light, dark };
Q_ENUM_NS(ThemeMode)

enum class Brightness { light, dark };
// Has no system, so that ThemeMode has to be resolved first. light and dark are also one lower
// here than there.
Q_ENUM_NS(Brightness)

enum class SchemeVariant {
  tonalSpot,
  fidelity,
  monochrome,
  neutral,
  vibrant,
  expressive,
  content,
  rainbow,
  fruitSalad
};
Q_ENUM_NS(SchemeVariant)

enum class CommonCardType { plain, filled };
Q_ENUM_NS(CommonCardType)

enum class ChipType { action, remove };
Q_ENUM_NS(ChipType)

enum class SheetType { page, bottomSheet, sideSheet };
Q_ENUM_NS(SheetType)

// Place in a grouped list, which decides the rounded corners.
enum class ItemPosition { start, middle, end, startAndEnd };
// These aren't flags: start and end joined by their bits would be 0 | 2, which is end alone. Hence
// the fourth value.
Q_ENUM_NS(ItemPosition)

enum class TrafficUnit { B, KB, MB, GB, TB };
// Ordered by size, so the next number is the next larger unit, and nameOf gives a label such as
// "KB".
Q_ENUM_NS(TrafficUnit)

enum class AccessControlMode { acceptSelected, rejectSelected };
Q_ENUM_NS(AccessControlMode)

enum class AccessSortType { none, name, time };
Q_ENUM_NS(AccessSortType)

enum class HotAction { start, view, mode, proxy, tun };
Q_ENUM_NS(HotAction)

enum class KeyboardModifier { alt, capsLock, control, fn, meta, shift };
// Numbers, not bits: alt is 0 and control is 2, so several modifiers need a list or set instead of
// one combined number.
Q_ENUM_NS(KeyboardModifier)

// Keys of delayed and limited actions
enum class FunctionTag {
  applyProfile,
  changeProxy,
  checkIp,
  handleWill,
  loadedProvider,
  logs,
  renderPause,
  requests,
  savePreferences,
  suspend,
  updateConfig,
  updateDelay,
  updateGroups
};
Q_ENUM_NS(FunctionTag)

enum class LoadingTag { profiles, proxies, subscriptionProfile, batteryOptimization };
Q_ENUM_NS(LoadingTag)

}  // namespace Tarsil
using namespace Tarsil;

// Lists only the exceptions; other rules keep their own names. "DOMAIN" is both written and read,
// while "DOMAIN_EXACT" isn't read. A specialisation must come before the first use of the
// enumeration's texts.
template <>
inline constexpr std::array valueNames<RuleAction>{EnumText{RuleAction::DOMAIN_EXACT, "DOMAIN"}};
template <>
inline constexpr std::array valueNames<SavedRuleAction>{EnumText{SavedRuleAction::remove, "delete"}};
template <>
inline constexpr std::array valueNames<ChipType>{EnumText{ChipType::remove, "delete"}};

// Unlike valueNames this replaces the whole list, so each value needs a row: one without would be
// written as an empty text and could not be read back.
template <>
inline constexpr std::array storedTexts<DnsMode>{
    EnumText{DnsMode::normal, "normal"}, EnumText{DnsMode::fakeIp, "fake-ip"},
    EnumText{DnsMode::redirHost, "redir-host"}, EnumText{DnsMode::hosts, "hosts"}};

// Only the exact address in this row is read as open; another host or port throws UnknownText.
template <>
inline constexpr std::array storedTexts<ExternalControllerStatus>{
    EnumText{ExternalControllerStatus::close, ""}, EnumText{ExternalControllerStatus::open, "127.0.0.1:9090"}};

// The order of rows matters: the first for a value is the one written, so swapping the two of
// GEOSITE would change stored files to "geo-site".
template <>
inline constexpr std::array storedTexts<GeoResource>{
    EnumText{GeoResource::MMDB, "mmdb"},       EnumText{GeoResource::ASN, "asn"},
    EnumText{GeoResource::GEOIP, "geoip"},     EnumText{GeoResource::GEOIP, "geo-ip"},
    EnumText{GeoResource::GEOSITE, "geosite"}, EnumText{GeoResource::GEOSITE, "geo-site"}};

// The second texts are what the core calls its groups.
template <>
inline constexpr std::array storedTexts<GroupType>{
    EnumText{GroupType::Selector, "select"},         EnumText{GroupType::Selector, "selector"},
    EnumText{GroupType::URLTest, "url-test"},        EnumText{GroupType::URLTest, "urltest"},
    EnumText{GroupType::Fallback, "fallback"},       EnumText{GroupType::LoadBalance, "load-balance"},
    EnumText{GroupType::LoadBalance, "loadbalance"}, EnumText{GroupType::Relay, "relay"}};
// The text to be read is put into lower case before the lookup, so a row above with a capital
// letter could not be found.
template <>
inline constexpr bool readsAnyCase<GroupType> = true;
