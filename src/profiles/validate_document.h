#pragma once

#include <QByteArray>
#include <QString>

#include "failures.h"
#include "waiting.h"

class CoreApi;

// Tells what is wrong with a subscription's document.
class RefusedDocument : public Failure {
 public:
  explicit RefusedDocument(const QString &fault) : Failure("validation_rejected", fault) {}
};

// Lets the core look at a subscription's document before it becomes a profile's. Throws RefusedDocument.
QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document);
