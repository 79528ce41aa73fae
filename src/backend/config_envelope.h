#pragma once

#include "deployment.h"

// The form in which the operator publishes his documents: signed, so that nobody else can, and encrypted.
//
// Gives the JSON inside. Throws RemoteConfigEnvelopeError if it isn't the operator's, whole and unchanged.
Json openRemoteConfigEnvelope(const QByteArray &envelope, const Deployment::Backend &keys);

// Names a verification key in the envelopes that it checks.
QByteArray remoteConfigKeyId(const QByteArray &verificationKey);
