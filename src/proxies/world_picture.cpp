#include "world_picture.h"

#include <QQuickImageProvider>

namespace {

// The file's colours stand in a table, so that it is quickly darkened.
struct DarkPicture : QQuickImageProvider {
  DarkPicture() : QQuickImageProvider(Image, ForceAsynchronousImageLoading) {}

  QImage requestImage(const QString &file, QSize *size, const QSize &) override {
    QImage picture(u':' + file);
    QList<QRgb> colors = picture.colorTable();
    const auto darken = [](int channel) { return qRound(255 - 0.62 * channel); };
    for (QRgb &color : colors)
      color = qRgba(darken(qRed(color)), darken(qGreen(color)), darken(qBlue(color)), qAlpha(color));
    picture.setColorTable(colors);
    *size = picture.size();
    return picture;
  }
};

const QString file = "/Tarsil/Proxies/images/world_map_static.png";

}  // namespace

WorldPicture::WorldPicture(QQmlEngine &engine) { engine.addImageProvider("dark", new DarkPicture); }

WorldPicture *WorldPicture::create(QQmlEngine *engine, QJSEngine *) { return new WorldPicture(*engine); }

QString WorldPicture::source(bool dark) const { return (dark ? "image://dark" : "qrc:") + file; }
