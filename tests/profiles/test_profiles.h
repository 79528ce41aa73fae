/*
 * Sets up a program that is already connected through a stored profile, with a local server as the
 * source of its subscription. Tests work through `actions`, which shares state, database and
 * connection with the rest of the fixture, and compare everything() before and after. The fields
 * `now` and `readiness` can be changed at any time, since the controller asks for them by
 * callbacks, and its messages collect in `told`.
 */
#pragma once

#include "../core/test_connection.h"
#include "../foundation/test_server.h"
#include "../widgets/test_services.h"
#include "account_keys.h"
#include "backend_controllers.h"
#include "deployment.h"
#include "profiles_action_controller.h"
#include "profiles_dao.h"
#include "secure_profile.h"

// It differs from profileText in its name for the place, so a test can tell a downloaded document
// from that one.
inline const QByteArray romeProfile = QByteArray(profileText).replace("Oslo", "Rome");

// A program that is connected by a profile of the user's own, and a subscription on the net.
class TestProfiles : public TestConnection, public TestServices {
 public:
  // The bases come first, as `state` and `core` belong to them. The members are ready too when the
  // body runs, so the server's address can be stored in the profile.
  explicit TestProfiles(const Deployment &outside = {}) : TestServices(state, core.paths), deployment(outside) {
    resultOf(profiles.putProfile(
        {.id = 7, .label = "Mine", .url = server.url("/mine").toString(), .autoUpdateDuration = 24h}));
    resultOf(connection.requestConnection(true));
  }

  // All that has to agree.
  Json everything() {
    const QDir folder(core.paths.profilesDirectoryPath());
    Json files;
    // Hidden files are included so that leftovers with a leading dot are noticed. Each file is
    // kept as a hash, which is enough to see a change; an empty folder gives null.
    for (const QString &name : folder.entryList(QDir::Files | QDir::Hidden))
      files[name.toStdString()] = sha256Hex(QString::fromUtf8(readFile(folder.filePath(name)).value()));
    // The same facts are taken from disk, provider, database and running core, so a step that was
    // undone in only one of them shows up. With no current profile, the id is 0.
    return {{"files", files},
            {"list", state.profilesProvider.read()},
            {"stored", resultOf(ProfilesDao(database).selectAllOrdered().read()).size()},
            {"current", state.currentProfileIdProvider.read().value_or(0)},
            {"document", document()},
            {"nodes", nodes()},
            {"shown", shown()}};
  }
  // An id that isn't listed gives a default profile instead of a failure.
  Profile listed(qint64 id) const { return state.profileProvider(id).read().value_or(Profile()); }

  // The order of the members matters from here on: `backend` is built from `deployment`, `secure`
  // from `backend`, and `actions` from both.
  TestServer server{answerWith(200, romeProfile)};
  Deployment deployment;
  BackendControllers backend{services, deployment, core.file("assets"), []() -> QCoro::Task<bool> { co_return true; }};
  SecureProfiles secure{backend.gateway, backend.device};
  std::chrono::system_clock::time_point now = std::chrono::system_clock::now();
  ApplicationReadiness readiness = ApplicationReadiness::ready;
  QStringList told;
  ProfilesActionController actions{{.state = state,
                                    .app = app,
                                    .database = database,
                                    .list = profiles,
                                    .paths = core.paths,
                                    .managedUrl = ManagedProfileUrl(preferences),
                                    .foreground = foreground,
                                    .core = api,
                                    .connection = connection,
                                    .http = backend.requests,
                                    .api = backend.api,
                                    .secure = secure,
                                    .showToast = [this](const QString &text) { told.append(text); },
                                    .signIn = {.readiness = [this] { return readinessNow(); }},
                                    .now = [this] { return now; }}};

 private:
  // It reads the field when the coroutine runs, so a test can change the readiness after the
  // controller was built.
  QCoro::Task<ApplicationReadiness> readinessNow() { co_return readiness; }
};
