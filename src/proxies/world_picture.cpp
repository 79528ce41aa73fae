#include "world_picture.h"

#include <QQuickImageProvider>
#include <QQuickWindow>

namespace {

// Once it is on its way to the screen, the picture itself isn't kept: it takes 16 MB.
class LandTexture : public QQuickTextureFactory {
 public:
  explicit LandTexture(bool dark) : m_dark(dark), m_picture(draw()), m_size(m_picture.size()) {}

  QSGTexture *createTexture(QQuickWindow *window) const override {
    const QImage picture = std::exchange(m_picture, {});
    return window->createTextureFromImage(picture.isNull() ? draw() : picture);
  }
  QSize textureSize() const override { return m_size; }
  int textureByteCount() const override { return 4 * m_size.width() * m_size.height(); }
  QImage image() const override { return draw(); }

 private:
  QImage draw() const;

  const bool m_dark;
  mutable QImage m_picture;
  const QSize m_size;
};

struct Land : QQuickImageProvider {
  Land() : QQuickImageProvider(Texture, ForceAsynchronousImageLoading) {}

  QQuickTextureFactory *requestTexture(const QString &theme, QSize *size, const QSize &) override {
    auto *texture = new LandTexture(theme == "dark");
    *size = texture->textureSize();
    return texture;
  }
};

// The file's colours stand in a table, so that it is quickly darkened.
QImage LandTexture::draw() const {
  QImage picture(":/Tarsil/Proxies/images/world_map_static.png");
  if (m_dark) {
    QList<QRgb> colors = picture.colorTable();
    const auto darken = [](int channel) { return qRound(255 - 0.62 * channel); };
    for (QRgb &color : colors)
      color = qRgba(darken(qRed(color)), darken(qGreen(color)), darken(qBlue(color)), qAlpha(color));
    picture.setColorTable(colors);
  }
  return picture.convertToFormat(QImage::Format_RGBA8888_Premultiplied);
}

}  // namespace

WorldPicture::WorldPicture(QQmlEngine &engine) { engine.addImageProvider("land", new Land); }

WorldPicture *WorldPicture::create(QQmlEngine *engine, QJSEngine *) { return new WorldPicture(*engine); }

QString WorldPicture::source(bool dark) const { return dark ? "image://land/dark" : "image://land/light"; }
