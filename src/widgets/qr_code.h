#pragma once

#include <QImage>
#include <QQuickPaintedItem>

// A text as a code for cameras: black on white with a white margin, in both themes. It takes as much of `limit` as
// whole pixels for each module allow, or cameras fail.
class QrCode : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString text MEMBER m_text NOTIFY changed FINAL)
  Q_PROPERTY(int limit MEMBER m_limit NOTIFY changed FINAL)
  Q_PROPERTY(int margin MEMBER m_margin NOTIFY changed FINAL)
  // No code can hold the text.
  Q_PROPERTY(bool overlong READ isOverlong NOTIFY made FINAL)

 public:
  explicit QrCode(QQuickItem *parent = nullptr);
  void paint(QPainter *painter) override;
  bool isOverlong() const { return !m_text.isEmpty() && m_modules.isNull(); }

 signals:
  void changed();
  void made();

 private:
  void make();

  QString m_text;
  int m_limit = 220;
  int m_margin = 12;
  // One pixel for each module; null for a text that is empty or too long.
  QImage m_modules;
};
