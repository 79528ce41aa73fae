#pragma once

#include <QByteArray>
#include <QString>

#include "waiting.h"

class CoreApi;

// Lets the core look at a subscription's document before it becomes a profile's. Throws what is wrong with it.
QCoro::Task<> validateDocument(const CoreApi &core, QByteArray document);
