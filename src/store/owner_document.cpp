/*
 * Keeps the list of one owner as a JSON text in the secret store. It checks only the outer form
 * and the size; the entries themselves are checked by OwnerDocument.
 */
#include "owner_document.h"

#include "account_keys.h"
#include "local_secret_store.h"

constexpr qsizetype largestText = 1 << 20;

QString OwnerDocumentFile::placeOf(const QString &owner) const {
  if (owner.isEmpty()) throw FormatError("Nobody owns the list");
  // The hash gives every owner a place name of fixed length that doesn't show who he is.
  return m_name + u'_' + sha256Hex(owner);
}

QCoro::Task<Json> OwnerDocumentFile::read(QString owner) const {
  const bool isVersioned = m_form == OwnerDocumentForm::versioned;
  const auto text = co_await m_secrets.read(placeOf(owner));
  // An owner without a stored text has an empty list, which is no error.
  if (!text) co_return Json::array();
  const Json document = parseJson(text->toUtf8());
  if (isVersioned && (!document.is_object() || document.value("version", Json()) != 1))
    throw FormatError("Invalid list of an owner");
  const Json entries = isVersioned ? document.value("orders", Json()) : document;
  if (!entries.is_array()) throw FormatError("Invalid list of an owner");
  co_return Json(entries);
}

QCoro::Task<> OwnerDocumentFile::write(QString owner, Json entries) const {
  const Json document = m_form == OwnerDocumentForm::bare ? entries : Json{{"version", 1}, {"orders", entries}};
  const QString text = QString::fromUtf8(dumpJson(document));
  // Checked before the write, so that a list that is too long leaves the stored one untouched.
  if (text.size() > largestText) throw FormatError("The list of an owner exceeds its limit");
  co_await m_secrets.write(placeOf(owner), text);
}
