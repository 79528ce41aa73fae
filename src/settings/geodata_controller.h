#pragma once

#include <QQmlEngine>

#include "busy_mark.h"

class CoreApi;
enum class GeoResource;
class ToastHost;

// The databases by which the core knows countries and sites. It fetches them itself, and tells the user how that goes.
class GeodataController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // The names of those that are being updated.
  Q_PROPERTY(QStringList updating READ updating NOTIFY changed FINAL)
  Q_PROPERTY(bool updatingAll READ isUpdatingAll NOTIFY changed FINAL)

 public:
  GeodataController(const CoreApi &core, ToastHost &toasts) : m_core(core), m_toasts(toasts) {}

  QStringList updating() const { return m_updating; }
  bool isUpdatingAll() const { return m_updatingAll; }

  Q_INVOKABLE void updateGeoResource(const QString &name);
  Q_INVOKABLE void updateAllGeoResources();

 signals:
  void changed();

 private:
  QCoro::Task<> updateAlone(GeoResource resource);
  QCoro::Task<> updateAll();
  QCoro::Task<bool> updateInOrder();
  QCoro::Task<bool> updateOne(GeoResource resource);

  const CoreApi &m_core;
  ToastHost &m_toasts;
  QStringList m_updating;
  BusyMark m_updatingAll{[this] { emit changed(); }};
  Existence m_exists;
};
