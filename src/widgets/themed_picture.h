#pragma once

#include <QColor>

#include "painted_shape.h"

// An SVG drawing in the colours of the theme, which take the place of four colours in the file.
class ThemedPicture : public PaintedShape {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString source MEMBER m_source NOTIFY changed FINAL)
  // For #E8DEF8, #6750A4, #FDF7FF and #C4C7C5.
  Q_PROPERTY(QList<QColor> colors MEMBER m_colors NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)

 public:
  void paint(QPainter *painter) override;
  bool failed() const;

 private:
  QByteArray drawing() const;

  QString m_source;
  QList<QColor> m_colors;
};
