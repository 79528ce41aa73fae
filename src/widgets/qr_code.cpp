#include "qr_code.h"

#include <QPainter>
#include <QPainterPath>
#include <qrcodegen/qrcodegen.hpp>

// Below it cameras begin to fail.
constexpr int smallestModule = 4;

namespace {

QImage modulesOf(const QString &text) {
  if (text.isEmpty()) return {};
  try {
    const auto code = qrcodegen::QrCode::encodeText(text.toUtf8().constData(), qrcodegen::QrCode::Ecc::LOW);
    QImage modules(code.getSize(), code.getSize(), QImage::Format_RGB32);
    for (int y = 0; y < modules.height(); ++y)
      for (int x = 0; x < modules.width(); ++x) modules.setPixel(x, y, code.getModule(x, y) ? 0xff000000 : 0xffffffff);
    return modules;
  } catch (const qrcodegen::data_too_long &) {
    return {};
  }
}

}  // namespace

QrCode::QrCode(QQuickItem *parent) : QQuickPaintedItem(parent) {
  connect(this, &QrCode::changed, this, &QrCode::make);
  make();
}

void QrCode::make() {
  m_modules = modulesOf(m_text);
  const int count = std::max(1, m_modules.width());
  const int module = std::max(smallestModule, (m_limit - 2 * m_margin) / count);
  const int side = m_modules.isNull() ? m_limit : module * count + 2 * m_margin;
  setImplicitSize(side, side);
  emit made();
  update();
}

void QrCode::paint(QPainter *painter) {
  QPainterPath ground;
  ground.addRoundedRect(boundingRect(), m_margin, m_margin);
  painter->setRenderHint(QPainter::Antialiasing);
  painter->fillPath(ground, Qt::white);
  painter->drawImage(boundingRect().adjusted(m_margin, m_margin, -m_margin, -m_margin), m_modules);
}
