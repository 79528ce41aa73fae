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
    static PlainFields fields();
  };

  struct System {
    QString fallbackDns;
    QString legacySecretService;  // may be missing: nothing is moved from a former key store
    QString toolsDirectory;       // may be missing: the system's own commands are used
    QString caFile;               // may be missing: the system's authorities are trusted
    static PlainFields fields();
  };

  struct IpService {
    QString address;
    QString reader;  // the form of its answer, A to E
    static PlainFields fields();
  };

  struct Cloudflare {
    QString speedTest;  // without path
    QString ranges;
    static PlainFields fields();
  };

  struct StreamingService {
    QString address;  // without a final slash
    QString domain;   // as the pattern for the region wants it; only two services have one
    static PlainFields fields();
  };

  struct Tools {
    QStringList connectivityChecks;
    QString youtube;
    QList<IpService> ipServices;
    Cloudflare cloudflare;
    OrderedMap<StreamingPlatform, StreamingService> streaming;
    QStringList speedTests;
    QStringList apps;
    static PlainFields fields();
  };

  struct Store {
    QString api;  // without path
    QString web;
    OrderedMap<SolvaPaymentMethod, int> payTypes;  // a method that isn't here isn't offered
    static PlainFields fields();
  };

  struct Support {
    QString host;
    QString websiteId;
    static PlainFields fields();
  };

  struct Update {
    QStringList manifests;
    QString packageKey;  // may be missing: the processor decides
    static PlainFields fields();
  };

  Backend backend;
  DeploymentSettings settings;
  System system;
  Tools tools;
  Store store;
  std::optional<Support> support;  // without it there is no support chat
  Update update;
  static PlainFields fields();
};

// Reads the file, in which comments may stand and paths count from its own folder. Throws FormatError with the name of
// what is missing or wrong.
Deployment readDeployment(const QString &path);
