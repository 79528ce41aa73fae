#include "themed_picture.h"

#include <QFile>
#include <QSvgRenderer>

constexpr const char *placeholders[]{"#E8DEF8", "#6750A4", "#FDF7FF", "#C4C7C5"};

bool ThemedPicture::failed() const { return !m_source.isEmpty() && !QSvgRenderer(drawing()).isValid(); }

void ThemedPicture::paint(QPainter *painter) {
  QSvgRenderer renderer(drawing());
  renderer.setAspectRatioMode(Qt::KeepAspectRatio);
  renderer.render(painter, boundingRect());
}

QByteArray ThemedPicture::drawing() const {
  QFile file(m_source);
  if (!file.open(QFile::ReadOnly)) return {};
  QByteArray svg = file.readAll();
  for (qsizetype i = 0; i < m_colors.size() && i < std::ssize(placeholders); ++i)
    svg.replace(placeholders[i], m_colors[i].name().toLatin1());
  return svg;
}
