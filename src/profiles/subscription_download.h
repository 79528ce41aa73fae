#pragma once

#include "http_client.h"
#include "records/profiles.h"

class HttpRequestService;

// A subscription as its server gives it.
struct FetchedSubscription {
  Profile profile;                     // with what the server told of it
  std::optional<QByteArray> document;  // none if the profile's file is fresh as it is
};

// Its text is for the user.
class SubscriptionDownloadError : public HttpFailure {
 public:
  explicit SubscriptionDownloadError(const NetworkFailure &facts);
  const char *what() const noexcept override { return m_text.constData(); }

 private:
  QByteArray m_text;
};

// Downloads the document at the profile's address, past the core, and if that fails as the program does its other
// requests. Ends within a second after nobody wants it any more. Throws SubscriptionDownloadError.
QCoro::Task<FetchedSubscription> fetchSubscription(HttpRequestService &http, Profile profile, Wanted stillWanted,
                                                   std::chrono::milliseconds limit = std::chrono::minutes(2));
