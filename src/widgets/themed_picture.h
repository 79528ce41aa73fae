#pragma once

#include <QColor>
#include <QQuickPaintedItem>

// An SVG drawing in the colours of the theme, which take the place of four colours in the file.
class ThemedPicture : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString source MEMBER m_source NOTIFY changed FINAL)
  // For #E8DEF8, #6750A4, #FDF7FF and #C4C7C5.
  Q_PROPERTY(QList<QColor> colors MEMBER m_colors NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)

 public:
  explicit ThemedPicture(QQuickItem *parent = nullptr);
  void paint(QPainter *painter) override;
  bool failed() const;

 signals:
  void changed();

 private:
  QByteArray drawing() const;

  QString m_source;
  QList<QColor> m_colors;
};
