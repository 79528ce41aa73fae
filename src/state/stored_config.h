#pragma once

#include "deployment_settings.h"
#include "records/settings.h"

// The configuration as it stands in the preferences.

// Throws FormatError when a value can't be read, except in those sections that then fall back to their defaults.
Config configFromJson(const Json &json, const DeploymentSettings &deployment);

// The passwords of chain proxies aren't in it: they belong into the secret store.
QString configText(const Config &config, const DeploymentSettings &deployment);

// The WebDAV password is stored in a form that nobody reads by accident; it protects no more than that. Older data hold
// it as it is, which is read too.
QString scrambleDavPassword(const QString &password, const QString &mask);
QString unscrambleDavPassword(const QString &stored, const QString &mask);
