/*
 * Works out a two-letter region for a node from its tags and name, and turns it back into a flag
 * for views. A tag that is itself two letters wins, then a flag or keyword in the joined tags; the
 * name is read only if the tags give nothing. The keyword table and the country codes are loaded
 * at first use and kept from then on.
 */
#include "node_regions.h"

#include "node_words.h"
#include "record.h"

// The first entry that fits counts, so Indonesia stands before India.
static const OrderedMap<QString, QStringList> &regionKeywordTable() {
  static const auto table = fromJson<OrderedMap<QString, QStringList>>(nodeWords("regions"));
  return table;
}

static const QSet<QString> &countryCodeSet() {
  static const auto codes = fromJson<QStringList>(nodeWords("countries"));
  static const QSet<QString> set(codes.begin(), codes.end());
  return set;
}

constexpr char32_t firstFlagLetter = U'\U0001F1E6';
static bool isFlagLetter(char32_t character) {
  return character >= firstFlagLetter && character < firstFlagLetter + 26;
}

static QString regionOfFlag(const QString &text) {
  const QList<uint> characters = text.toUcs4();
  // Starts at 1 and looks back, so a text of fewer than two characters skips the loop.
  for (qsizetype i = 1; i < characters.size(); ++i)
    if (isFlagLetter(characters[i - 1]) && isFlagLetter(characters[i])) {
      // The letters of 🇭🇰 lie 7 and 10 past the first flag letter, which gives "HK".
      const char32_t region[] = {characters[i - 1] - firstFlagLetter + U'A', characters[i] - firstFlagLetter + U'A'};
      return QString::fromUcs4(region, 2);
    }
  return {};
}

QString regionCodeFromText(const QString &text) {
  if (const QString region = regionOfFlag(text); !region.isEmpty()) return region;
  // Only the text is lowered, so the keywords in the table have to be in lower case to match.
  const QString lower = text.toLower();
  for (const auto &[region, words] : regionKeywordTable())
    if (std::any_of(words.begin(), words.end(), [&](const QString &word) { return lower.contains(word); }))
      return region;
  return {};
}

static bool isCapital(QChar character) { return character >= u'A' && character <= u'Z'; }

QString regionCodeFromTags(const QStringList &tags) {
  for (const QString &tag : tags)
    if (const QString code = tag.trimmed().toUpper(); code.size() == 2 && isCapital(code[0]) && isCapital(code[1]))
      return code;
  return regionCodeFromText(tags.join(u' '));
}

QString regionOfNode(const QString &name, const QStringList &tags) {
  const QString region = regionCodeFromTags(tags);
  return region.isEmpty() ? regionCodeFromText(name) : region;
}

QSet<QString> distinctCountryCodes(const QStringList &texts) {
  QSet<QString> codes;
  for (const QString &text : texts) codes.insert(text.trimmed().toUpper());
  // Tags that aren't country codes, such as "VIP", drop out here, and "hk" and "HK " have already
  // become one entry.
  return codes.intersect(countryCodeSet());
}

QString nodeFlagText(const QString &nodeName, const QStringList &tags) {
  const QString region = regionOfNode(nodeName, tags);
  if (region.isEmpty()) return "🌐";
  // Relies on a region being either empty or two capital letters.
  const char32_t flag[] = {firstFlagLetter + region[0].unicode() - u'A', firstFlagLetter + region[1].unicode() - u'A'};
  return QString::fromUcs4(flag, 2);
}
