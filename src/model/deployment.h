#pragma once

#include "deployment_settings.h"

enum class StreamingPlatform { netflix, disneyPlus, youtubePremium, chatGpt, gemini, claude, tikTok };

enum class SolvaPaymentMethod { alipay, weChat, usdt };

// The operator's addresses, keys and start values, from the file deployment.json beside the program. A text that may be
// missing there is then empty.
struct Deployment {
  struct Backend {
    QStringList configSources;  // where the remote configuration is fetched, in this order
    QString contentKey;         // AES-256 key of configuration and update manifests, base64url
    QString verificationKey;    // Ed25519 key that checks their signatures, base64url
    QString authentication;     // the word that both carry
    QString gatewayLabel;
    static constexpr auto fields = std::tuple{Field{"configSources", &Backend::configSources}.required(),
                                              Field{"contentKey", &Backend::contentKey}.required(),
                                              Field{"verificationKey", &Backend::verificationKey}.required(),
                                              Field{"authentication", &Backend::authentication}.required(),
                                              Field{"gatewayLabel", &Backend::gatewayLabel}.required()};
    bool operator==(const Backend &) const = default;
  };

  struct System {
    QString fallbackDns;
    QString legacySecretService;  // may be missing: nothing is moved from a former key store
    QString toolsDirectory;       // may be missing: the system's own commands are used
    QString caFile;               // may be missing: no authority besides the system's
    static constexpr auto fields =
        std::tuple{Field{"fallbackDns", &System::fallbackDns}.required(),
                   Field{"legacySecretService", &System::legacySecretService},
                   Field{"toolsDirectory", &System::toolsDirectory}, Field{"caFile", &System::caFile}};
    bool operator==(const System &) const = default;
  };

  struct IpService {
    QString address;
    QString reader;  // the form of its answer, A to E
    static constexpr auto fields =
        std::tuple{Field{"address", &IpService::address}.required(), Field{"reader", &IpService::reader}.required()};
    bool operator==(const IpService &) const = default;
  };

  struct Cloudflare {
    QString speedTest;  // without path
    QString ranges;
    static constexpr auto fields = std::tuple{Field{"speedTest", &Cloudflare::speedTest}.required(),
                                              Field{"ranges", &Cloudflare::ranges}.required()};
    bool operator==(const Cloudflare &) const = default;
  };

  struct StreamingService {
    QString address;  // without a final slash
    QString domain;   // as the pattern for the region wants it; only two services have one
    static constexpr auto fields =
        std::tuple{Field{"address", &StreamingService::address}.required(), Field{"domain", &StreamingService::domain}};
    bool operator==(const StreamingService &) const = default;
  };

  struct Tools {
    QStringList connectivityChecks;
    QString youtube;
    QList<IpService> ipServices;
    Cloudflare cloudflare;
    OrderedMap<StreamingPlatform, StreamingService> streaming;
    QStringList speedTests;
    QStringList apps;
    static constexpr auto fields = std::tuple{Field{"connectivityChecks", &Tools::connectivityChecks}.required(),
                                              Field{"youtube", &Tools::youtube}.required(),
                                              Field{"ipServices", &Tools::ipServices}.required(),
                                              Field{"cloudflare", &Tools::cloudflare}.required(),
                                              Field{"streaming", &Tools::streaming}.required(),
                                              Field{"speedTests", &Tools::speedTests}.required(),
                                              Field{"apps", &Tools::apps}.required()};
    bool operator==(const Tools &) const = default;
  };

  struct Store {
    QString api;  // without path
    QString web;
    OrderedMap<SolvaPaymentMethod, int> payTypes;  // a method that isn't here isn't offered
    static constexpr auto fields =
        std::tuple{Field{"api", &Store::api}.required(), Field{"web", &Store::web}.required(),
                   Field{"payTypes", &Store::payTypes}.required()};
    bool operator==(const Store &) const = default;
  };

  struct Support {
    QString host;
    QString websiteId;
    static constexpr auto fields =
        std::tuple{Field{"host", &Support::host}.required(), Field{"websiteId", &Support::websiteId}.required()};
    bool operator==(const Support &) const = default;
  };

  struct Update {
    QStringList manifests;
    QString packageKey;  // may be missing: the processor decides
    static constexpr auto fields =
        std::tuple{Field{"manifests", &Update::manifests}.required(), Field{"packageKey", &Update::packageKey}};
    bool operator==(const Update &) const = default;
  };

  Backend backend;
  DeploymentSettings settings;
  System system;
  Tools tools;
  Store store;
  std::optional<Support> support;  // without it there is no support chat
  Update update;
  static constexpr auto fields =
      std::tuple{Field{"backend", &Deployment::backend}.required(), Field{"settings", &Deployment::settings}.required(),
                 Field{"system", &Deployment::system}.required(),   Field{"tools", &Deployment::tools}.required(),
                 Field{"store", &Deployment::store}.required(),     Field{"support", &Deployment::support},
                 Field{"update", &Deployment::update}.required()};
  bool operator==(const Deployment &) const = default;
};

// Reads the file, in which comments may stand and paths count from its own folder. Throws FormatError with the name of
// what is missing or wrong.
Deployment readDeployment(const QString &path);
