#pragma once

#include "clock.h"
#include "managed_profile.h"

class AppController;
class AppDatabase;
class AppPaths;
struct AppState;
class CoreApi;
class ForegroundActionQueue;
class HttpRequestService;
class ProfileList;
class SecureProfiles;
class SetupActionController;
class XboardApiClient;

// How far the program's start has come. Nothing is brought into the core before it is ready.
enum class ApplicationReadiness { pending, ready, timedOut, failed, disposed };

// What only the sign-in knows, which stands below.
struct SignInFacts {
  std::function<QCoro::Task<ApplicationReadiness>()> readiness = []() -> QCoro::Task<ApplicationReadiness> {
    co_return ApplicationReadiness::ready;
  };
  std::function<bool()> isSigningOut = [] { return false; };
};

// What the profiles are brought in with.
struct ProfileTools {
  AppState &state;
  AppController &app;
  AppDatabase &database;
  ProfileList &list;
  const AppPaths &paths;
  ManagedProfileUrl managedUrl;
  ForegroundActionQueue &foreground;
  const CoreApi &core;
  SetupActionController &connection;
  HttpRequestService &http;
  XboardApiClient &api;
  SecureProfiles &secure;
  std::function<void(const QString &text)> showToast;
  SignInFacts signIn = {};
  Clock now = &std::chrono::system_clock::now;
};
