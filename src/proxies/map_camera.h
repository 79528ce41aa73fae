#pragma once

#include <QQmlEngine>
#include <QRectF>

// The part of the world that a map shows. Places are shares of the world's width; distances are those of the view.
class MapCamera : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QSizeF view MEMBER m_view NOTIFY moved FINAL)
  Q_PROPERTY(QPointF centre READ centre WRITE setCentre NOTIFY moved FINAL)
  Q_PROPERTY(
      double zoom READ zoom WRITE setZoom NOTIFY moved FINAL)  // from 1, where the world just fills the view, to 5
  Q_PROPERTY(QRectF world READ world NOTIFY moved FINAL)       // where the whole world lies in the view

 public:
  // Never beyond the world's edge.
  QPointF centre() const;
  void setCentre(QPointF centre);
  double zoom() const { return m_zoom; }
  void setZoom(double zoom);
  QRectF world() const;

  Q_INVOKABLE void drag(double x, double y);
  // What lies at the point stays there.
  Q_INVOKABLE void zoomAt(QPointF point, double zoom);

 signals:
  void moved();

 private:
  QSizeF m_view;
  QPointF m_centre{0.5, 0.5};
  double m_zoom = 1;
};
