#include "remote_pictures.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QImageReader>

#include "html_blocks.h"
#include "waiting.h"

namespace {

constexpr qint64 mostPixels = 40'000'000;

// Qt asks for pictures in a thread of its own. There they are decoded; but they are fetched where the program's state
// may be read.
class PictureFetch : public QObject {
  Q_OBJECT

 public:
  PictureFetch(const QUrl &address, RemotePictures::Fetch fetch) : m_address(address), m_fetch(std::move(fetch)) {
    moveToThread(QCoreApplication::instance()->thread());
  }

  void start() { detach(load()); }
  void abort() { m_request.reset(); }

 signals:
  // Without data if it failed.
  void done(const QByteArray &data);

 private:
  QCoro::Task<> load() {
    const auto fetched = co_await whileWanted(m_exists, outcomeOf(m_fetch(m_address, m_request.get())));
    emit done(fetched.value.value_or(QByteArray()));
  }

  const QUrl m_address;
  const RemotePictures::Fetch m_fetch;
  std::unique_ptr<QObject> m_request = std::make_unique<QObject>();
  Existence m_exists;
};

QImage decoded(QByteArray data, QSize wanted) {
  QBuffer buffer(&data);
  QImageReader reader(&buffer);
  static const QList<QByteArray> formats{"png", "jpeg", "gif", "webp", "bmp"};
  if (!formats.contains(reader.format())) return {};
  const QSize size = reader.size();
  if (size.isEmpty() || qint64(size.width()) * size.height() > mostPixels) return {};
  if (wanted.width() > 0 && wanted.width() < size.width())
    reader.setScaledSize(size.scaled(wanted.width(), size.height(), Qt::KeepAspectRatio));
  return reader.read();
}

// A picture that doesn't come is an empty one: nobody needs to hear of it.
class PictureResponse : public QQuickImageResponse {
 public:
  PictureResponse(PictureFetch *fetch, QSize wanted) : m_fetch(fetch) {
    connect(fetch, &PictureFetch::done, this, [=, this](const QByteArray &data) {
      m_picture = decoded(data, wanted);
      emit finished();
    });
    QMetaObject::invokeMethod(fetch, &PictureFetch::start, Qt::QueuedConnection);
  }
  ~PictureResponse() override { m_fetch->deleteLater(); }

  QQuickTextureFactory *textureFactory() const override {
    return QQuickTextureFactory::textureFactoryForImage(m_picture);
  }
  void cancel() override { QMetaObject::invokeMethod(m_fetch, &PictureFetch::abort, Qt::QueuedConnection); }

 private:
  PictureFetch *const m_fetch;
  QImage m_picture;
};

}  // namespace

QQuickImageResponse *RemotePictures::requestImageResponse(const QString &id, const QSize &requestedSize) {
  const QUrl address = admittedAddress(QUrl::fromPercentEncoding(id.toUtf8()), {});
  return new PictureResponse(new PictureFetch(address, m_fetch), requestedSize);
}

#include "remote_pictures.moc"
