#pragma once

#include <QCoroTask>
#include <QQuickAsyncImageProvider>
#include <QUrl>
#include <functional>

// Pictures from the net for RemotePicture. Whoever serves them may be careless or hostile: there is a limit for their
// pixels, and formats that could name other files aren't read.
class RemotePictures : public QQuickAsyncImageProvider {
 public:
  // Gives what lies behind an address, or fails. It is called in the thread of the views, and ends with the owner.
  using Fetch = std::function<QCoro::Task<QByteArray>(QUrl address, const QObject *owner)>;

  // Under which the engine gets it.
  static constexpr auto name = "remote";

  explicit RemotePictures(Fetch fetch) : m_fetch(std::move(fetch)) {}

  // The id is the encoded address.
  QQuickImageResponse *requestImageResponse(const QString &id, const QSize &requestedSize) override;

 private:
  const Fetch m_fetch;
};
