#include "geodata_controller.h"

#include "core_api.h"
#include "guarded_call.h"
#include "toast_host.h"

void GeodataController::updateGeoResource(const QString &name) {
  for (const GeoResource resource : valuesOf<GeoResource>())
    if (nameOf(resource) == name) detach(updateAlone(resource));
}

QCoro::Task<> GeodataController::updateAlone(GeoResource resource) { co_await updateOne(resource); }

void GeodataController::updateAllGeoResources() {
  if (!m_updatingAll) detach(updateAll());
}

QCoro::Task<> GeodataController::updateAll() {
  const auto updated = co_await m_updatingAll.during(m_exists, updateInOrder());
  if (!updated.get()) co_return;
  // It says what is still to be read of each.
  for (const GeoResource resource : valuesOf<GeoResource>())
    for (const char *text : {"geoUpdated", "geoSkipped"}) m_toasts.withdraw(qtTrId(text).arg(nameOf(resource)));
  m_toasts.show(qtTrId("allGeodataUpdated"));
}

// Whether none has failed. One that is being updated already is left to that.
QCoro::Task<bool> GeodataController::updateInOrder() {
  bool allUpdated = true;
  for (const GeoResource resource : {GeoResource::GEOIP, GeoResource::GEOSITE, GeoResource::MMDB, GeoResource::ASN})
    allUpdated &= co_await whileWanted(m_exists, updateOne(resource));
  co_return allUpdated;
}

// The core tells by its events how it ended. Only if it can't be asked at all, that has to be told here.
QCoro::Task<bool> GeodataController::updateOne(GeoResource resource) {
  const QString name = nameOf(resource);
  if (m_updating.contains(name)) co_return true;
  m_updating.append(name);
  emit changed();
  const auto answer = co_await whileWanted(m_exists, outcomeOf(m_core.updateGeoData(resource)));
  m_updating.removeAll(name);
  m_toasts.withdraw(qtTrId("geoUpdating").arg(name));
  emit changed();
  if (answer.failure) reportFailure(m_toasts, name, answer.failure, qtTrId("geoUpdateFailed").arg(name));
  co_return !answer.failure && answer.value->isEmpty();
}
