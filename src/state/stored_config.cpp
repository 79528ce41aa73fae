/*
 * Reads the configuration from its stored JSON and turns it back into text. Both ways treat the
 * WebDAV password specially: it is scrambled only in the stored text and plain in the Config that
 * the program uses.
 */
#include "stored_config.h"

#include "crypto.h"
#include "settings_defaults.h"

Config configFromJson(const Json &json, const DeploymentSettings &deployment) {
  Config config = fromJson(json, storedConfigDefaults(deployment));
  QString &testUrl = config.appSettingProps.testUrl;
  // Whoever still has a former default address moves on to the present one; any other address
  // stays.
  if (deployment.formerTestUrls.contains(testUrl)) testUrl = deployment.defaultTestUrl;
  if (config.davProps)
    config.davProps->password = unscrambleDavPassword(config.davProps->password, deployment.davPasswordMask);
  return config;
}

QString configText(const Config &config, const DeploymentSettings &deployment) {
  // Works on a copy, so that the caller's password stays readable.
  Config stored = config;
  if (stored.davProps)
    stored.davProps->password = scrambleDavPassword(stored.davProps->password, deployment.davPasswordMask);
  return QString::fromUtf8(dumpJson(stored));
}

// XOR undoes itself, so this one function both scrambles and unscrambles. Key and mask repeat
// along the data and must not be empty when there is data.
static QByteArray combined(QByteArray data, const QByteArray &key, const QByteArray &mask) {
  for (qsizetype i = 0; i < data.size(); ++i) data[i] = data[i] ^ key[i % key.size()] ^ mask[i % mask.size()];
  return data;
}

QString scrambleDavPassword(const QString &password, const QString &mask) {
  if (password.isEmpty()) return {};
  const QByteArray key = randomBytes(16);
  const QByteArray scrambled = combined(password.toUtf8(), key, QByteArray::fromHex(mask.toLatin1()));
  return "v1." + key.toBase64(QByteArray::Base64UrlEncoding) + '.' + scrambled.toBase64(QByteArray::Base64UrlEncoding);
}

QString unscrambleDavPassword(const QString &stored, const QString &mask) {
  const QStringList parts = stored.split('.');
  // Text of any other shape, such as "abc", counts as an older password and is returned unchanged.
  if (parts.size() != 3 || parts[0] != "v1") return stored;
  try {
    const QByteArray key = fromBase64(parts[1].toUtf8());
    const QByteArray scrambled = fromBase64(parts[2].toUtf8());
    if (key.size() != 16) return {};
    const QByteArray password = combined(scrambled, key, QByteArray::fromHex(mask.toLatin1()));
    return password.isValidUtf8() ? QString::fromUtf8(password) : QString();
  } catch (const FormatError &) {
    return {};
  }
}
