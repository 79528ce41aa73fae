#pragma once

#include <QByteArray>

#include "records/profiles.h"

// What can be told of a subscription from its address and from the headers of its answer.

// A subscription that the gateway hands out has no address but an id: "tarsil-v2://…". It is compared and kept as the
// text that it is, since QUrl would change it.
bool isVersion2SourceId(const QString &url);
// The address by which the same subscription could once be downloaded.
bool isVersion2HttpForm(const QString &url);

// All 0 if the server told nothing.
SubscriptionInfo readSubscriptionInfo(const QByteArray &userInfoHeader);
// Empty if the server named no file.
QString subscriptionFileName(const QByteArray &dispositionHeader);
