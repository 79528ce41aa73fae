#pragma once

#include <QElapsedTimer>
#include <QPointer>
#include <QQuickItem>
#include <QVariantAnimation>
#include <QWheelEvent>

// How the user scrolls a page or list, by wheel, trackpad or keys. A Flickable alone follows a dragged mouse, as on a
// phone, and loses steps of a fast wheel.
class UserScroll : public QObject {
  Q_OBJECT
  QML_ELEMENT
  // The Flickable.
  Q_PROPERTY(QQuickItem *view READ view WRITE setView REQUIRED FINAL)
  Q_PROPERTY(bool enabled MEMBER m_isEnabled FINAL)

 public:
  explicit UserScroll(QObject *parent = nullptr);

  QQuickItem *view() const { return m_view; }
  void setView(QQuickItem *view);

  // Glides there; another one that comes meanwhile goes on from where this would have ended.
  Q_INVOKABLE void by(double distance);

 signals:
  void moved(double distance);
  // At an end already when the gesture began: nothing moves any more.
  void pulled(double distance);

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  // Whether the view could move.
  bool scroll(double distance, bool glides);
  bool turn(const QWheelEvent &wheel);
  double number(const char *property) const { return m_view->property(property).toDouble(); }

  QPointer<QQuickItem> m_view;
  bool m_isEnabled = true;
  QVariantAnimation m_glide;
  // A gesture lasts as long as its events follow each other.
  QElapsedTimer m_sinceWheel;
  bool m_gestureMoved = false;
};
