#include "order_key.h"

#include <algorithm>
#include <stdexcept>

// A key is a number: an integer part and, behind it, a fraction without trailing zeros. The integer part begins with a
// letter that tells its length and sign ("a" for one digit, "b" for two, "Z" and "Y" for the same below zero), so that
// text order is the order of the numbers.

static const QString digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
static const QString zero = "a0";

// No key by itself: before it there would be no room.
static const QString smallestInteger = "A" + QString(26, '0');

[[noreturn]] static void fail(const char *message, const QString &values) {
  throw std::invalid_argument((message + values).toStdString());
}

[[noreturn]] static void failOrder(const QString &first, const QString &second) {
  fail("Second order key must be greater than the first: ", first + ", " + second);
}

static int orderKeyIntegerLength(QChar head) {
  if (head >= 'a' && head <= 'z') return head.unicode() - 'a' + 2;
  if (head >= 'A' && head <= 'Z') return 'Z' - head.unicode() + 2;
  fail("Invalid order key head: ", head);
}

struct OrderKey {
  QString integer;
  QString fraction;
};

static OrderKey readOrderKey(const QString &key) {
  if (key.isEmpty() || key == smallestInteger) fail("Invalid order key: ", key);
  const int length = orderKeyIntegerLength(key[0]);
  if (key.size() < length || (key.size() > length && key.endsWith('0'))) fail("Invalid order key: ", key);
  return {key.left(length), key.mid(length)};
}

// None after the largest integer.
static std::optional<QString> incrementOrderKeyInteger(QString integer) {
  for (qsizetype i = integer.size() - 1; i > 0; --i) {
    if (integer[i] != 'z') {
      integer[i] = digits[digits.indexOf(integer[i]) + 1];
      return integer;
    }
    integer[i] = '0';
  }
  const QChar head = integer[0];
  if (head == 'Z') return zero;
  if (head == 'z') return std::nullopt;
  integer[0] = QChar(head.unicode() + 1);
  if (head >= 'a') return integer + '0';
  return integer.chopped(1);
}

// Keys aren't checked digit by digit; what is no digit counts as 0.
static qsizetype valueOf(QChar digit) { return std::max<qsizetype>(digits.indexOf(digit), 0); }

// Only asked for integers above the smallest.
static QString decrementOrderKeyInteger(QString integer) {
  for (qsizetype i = integer.size() - 1; i > 0; --i) {
    if (integer[i] != '0') {
      integer[i] = digits[std::max<qsizetype>(valueOf(integer[i]) - 1, 0)];
      return integer;
    }
    integer[i] = 'z';
  }
  const QChar head = integer[0];
  if (head == 'a') return "Zz";
  integer[0] = QChar(head.unicode() - 1);
  if (head <= 'Z') return integer + 'z';
  return integer.chopped(1);
}

// A fraction between two others; none stands for 1.
static QString orderKeyMidpoint(const QString &first, const std::optional<QString> &second) {
  if (second) {
    if (first >= *second) failOrder(first, *second);
    qsizetype common = 0;
    while ((common < first.size() ? first[common] : QChar('0')) == second->at(common)) ++common;
    if (common > 0) return second->left(common) + orderKeyMidpoint(first.mid(common), second->mid(common));
  }
  const qsizetype low = first.isEmpty() ? 0 : valueOf(first[0]);
  const qsizetype high = second ? valueOf(second->at(0)) : digits.size();
  if (high - low > 1) return digits[(low + high + 1) / 2];
  if (second && second->size() > 1) return second->left(1);
  return digits[low] + orderKeyMidpoint(first.mid(1), std::nullopt);
}

static QString orderKeyAfter(const OrderKey &key) {
  const auto next = incrementOrderKeyInteger(key.integer);
  return next ? *next : key.integer + orderKeyMidpoint(key.fraction, std::nullopt);
}

static QString orderKeyBefore(const OrderKey &key) {
  if (key.integer == smallestInteger) return key.integer + orderKeyMidpoint("", key.fraction);
  return key.fraction.isEmpty() ? decrementOrderKeyInteger(key.integer) : key.integer;
}

QString orderKeyBetween(const std::optional<QString> &first, const std::optional<QString> &second) {
  const auto low = first ? std::optional(readOrderKey(*first)) : std::nullopt;
  const auto high = second ? std::optional(readOrderKey(*second)) : std::nullopt;
  if (!low) return high ? orderKeyBefore(*high) : zero;
  if (!high) return orderKeyAfter(*low);
  if (*first >= *second) failOrder(*first, *second);

  if (low->integer == high->integer) return low->integer + orderKeyMidpoint(low->fraction, high->fraction);
  const QString next = orderKeyAfter(*low);
  return next < *second ? next : low->integer + orderKeyMidpoint(low->fraction, std::nullopt);
}

QStringList generateOrderKeys(qsizetype count) {
  QStringList keys;
  while (keys.size() < count)
    keys.append(orderKeyBetween(keys.isEmpty() ? std::nullopt : std::optional(keys.last()), std::nullopt));
  return keys;
}
