#pragma once

#include <QNetworkProxy>
#include <QQuickAsyncImageProvider>
#include <functional>

// What a picture may cost.
struct PictureLimits {
  std::chrono::milliseconds time{20'000};
  qint64 bytes = 8 << 20;
  qint64 pixels = 40'000'000;
};

// Pictures from the net for RemotePicture. Whoever serves them may be careless or hostile: there are limits for time,
// bytes and pixels, and formats that could name other files aren't read.
class RemotePictures : public QQuickAsyncImageProvider {
 public:
  // The proxy for an address. It is asked in the thread of the views.
  using ProxyRule = std::function<QNetworkProxy(const QUrl &address)>;

  // Under which the engine gets it.
  static constexpr auto name = "remote";

  explicit RemotePictures(ProxyRule proxyRule, PictureLimits limits = {})
      : m_proxyRule(std::move(proxyRule)), m_limits(limits) {}

  // The id is the encoded address.
  QQuickImageResponse *requestImageResponse(const QString &id, const QSize &requestedSize) override;

 private:
  const ProxyRule m_proxyRule;
  const PictureLimits m_limits;
};
