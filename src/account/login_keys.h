#pragma once

// The names under which a login is kept.

namespace preference {
inline constexpr const char *rememberMe = "xboard.remember_me";
inline constexpr const char *forgetRequested = "xboard.forget_requested";
inline constexpr const char *email = "xboard.email";
inline constexpr const char *credentialsEnabled = "xboard.credentials_enabled";
inline constexpr const char *credentialsVersion = "xboard.credentials_version";
inline constexpr const char *sessionEnabled = "xboard.session_enabled";
inline constexpr const char *sessionAccount = "xboard.session_account";
inline constexpr const char *endpoint = "xboard.endpoint";
inline constexpr const char *isAdmin = "xboard.is_admin";
inline constexpr const char *secure = "xboard.secure_subscription";
inline constexpr const char *autoLogin = "xboard.auto_login";
inline constexpr const char *savePending = "xboard.save_pending";        // a save has begun and not ended
inline constexpr const char *cleanupPending = "xboard.cleanup_pending";  // not all could be removed
inline constexpr const char *offlineMode = "xboard.offline_mode";
inline constexpr const char *offlineCache = "xboard.offline_cache";
}  // namespace preference

namespace secret {
inline constexpr const char *token = "xboard.token";
inline constexpr const char *authData = "xboard.auth_data";
inline constexpr const char *credentials = "xboard.credentials_v2";
inline constexpr const char *formerPassword = "xboard.password";  // of former versions
inline constexpr const char *deviceSeed = "subscription_v2.device_seed";
}  // namespace secret
