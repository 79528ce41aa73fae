#pragma once

#include <optional>
#include <string_view>
#include <tuple>

#include "ordered.h"

// A record is a plain struct with a defaulted == and one list of its fields:
//
//   struct Traffic {
//     double up = 0;
//     double down = 0;
//     static constexpr auto fields = std::tuple{Field{"up", &Traffic::up}, Field{"down", &Traffic::down}};
//     bool operator==(const Traffic &) const = default;
//   };
//
// From that list come its text form, its JSON, its hash and the map that QML reads. Traits follow the field:
// Field{"password", &Account::password}.secret().
template <class Record, class Value>
struct Field {
  enum class Broken { fails, unknownTextIsDefault, isDefault };

  const char *name;
  Value Record::*member;
  const char *jsonKey;
  bool isSecret = false;
  bool isRequired = false;
  bool isId = false;
  Broken broken = Broken::fails;

  constexpr Field(const char *name, Value Record::*member) : name(name), member(member), jsonKey(name) {}

  // Its key in JSON, where that isn't the field's name.
  constexpr Field key(const char *text) const { return with(&Field::jsonKey, text); }
  // The text form shows "***".
  constexpr Field secret() const { return with(&Field::isSecret, true); }
  // JSON without it can't be read.
  constexpr Field required() const { return with(&Field::isRequired, true); }
  // A 64-bit id: QML gets it as text, since its numbers would round it.
  constexpr Field id() const { return with(&Field::isId, true); }
  // A stored value that can't be read counts as absent, instead of failing the whole record.
  constexpr Field orDefault() const { return with(&Field::broken, Broken::isDefault); }
  // The same, but only for an enumeration's unknown text.
  constexpr Field orDefaultIfUnknown() const { return with(&Field::broken, Broken::unknownTextIsDefault); }

 private:
  template <class Trait>
  constexpr Field with(Trait Field::*trait, Trait value) const {
    Field changed = *this;
    changed.*trait = value;
    return changed;
  }
};

template <class T>
concept IsRecord = requires {
  std::remove_cvref_t<T>::fields;
};

// Calls visit(field, value) for every field in order.
template <IsRecord Record, class Visit>
void forEachField(Record &&record, Visit &&visit) {
  std::apply([&](const auto &...field) { (visit(field, record.*field.member), ...); },
             std::remove_cvref_t<Record>::fields);
}

// What kinds of fields there are besides numbers, texts, enumerations, times and records.
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool isList = false;
template <class T>
inline constexpr bool isList<QList<T>> = true;
template <class T>
inline constexpr bool isSet = false;
template <class T>
inline constexpr bool isSet<OrderedSet<T>> = true;
template <class T>
inline constexpr bool isMap = false;
template <class Key, class Value>
inline constexpr bool isMap<OrderedMap<Key, Value>> = true;

// The type's name without its namespace.
template <class T>
constexpr std::string_view typeName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("T = ") + 4);
  text = text.substr(0, text.find_first_of(";]"));
  const size_t scope = text.rfind("::");
  return scope == text.npos ? text : text.substr(scope + 2);
}

#include "record_hash.h"
#include "record_json.h"
#include "record_qml.h"
#include "record_text.h"
