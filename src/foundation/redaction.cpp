#include "redaction.h"

#include <QRegularExpression>
#include <algorithm>
#include <vector>

namespace {

constexpr qsizetype longestText = 2048;
constexpr qsizetype longestEventName = 80;
constexpr qsizetype longestSearch = 64 * 1024;  // nothing behind it is logged anyway

struct Rule {
  QStringView needs;  // a text without any of these characters can't match, which is quicker to see
  QRegularExpression pattern;
  QString replacement;
};
using Rules = std::vector<Rule>;

Rule rule(QStringView needs, const QString &pattern, const QString &replacement) {
  return {needs, QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption), replacement};
}

void apply(const Rules &rules, QString &text) {
  for (const Rule &rule : rules) {
    const bool mayMatch = std::any_of(rule.needs.begin(), rule.needs.end(), [&](QChar c) { return text.contains(c); });
    if (mayMatch) text.replace(rule.pattern, rule.replacement);
  }
}

// Parts of the patterns. Texts may hold JSON, whose quotation marks and slashes can be escaped, and percent-encoded
// links. "\h\v" is any white space; "\s" would leave out what isn't ASCII.
const QString colon = R"((?::|%(?:25)*3a))";
const QString slashes = R"((?:\\*/|%(?:25)*2f){2})";
const QString inUrl = R"([^\h\v\]\[)("'<>])";
const QString inAuthority = R"([^\h\v\]\[)("'<>/?#\\])";
const QString ipv6Host = R"(\[[0-9a-f.]*:[\w:.%]*\])";
const QString is = R"((?:\\*["']|%(?:25)*22)?[\h\v]*(?:[:=]|%(?:25)*3[ad])[\h\v]*)";
const QString value = R"((?:(?<quote>\\*["'])[^\r\n]*?(?<!\\)\k<quote>[^\r\n,;]*|[^\r\n,;]+))";

void hideUrls(QString &text) {
  static const Rules rules{
      rule(u":%", "https?(?:" + colon + slashes + "|%3a)(?:" + inUrl + "++|" + ipv6Host + ")++", "<redacted-url>"),
      // Links to single servers hold their passwords.
      rule(u":", R"(\b[a-z][a-z0-9+.-]{1,15}://(?!/))" + inUrl + "+", "<redacted-url>")};
  apply(rules, text);
}

// A character as it stands in a path, in a link or in JSON.
QString inAnyForm(char32_t character) {
  if (character == U'/') return R"((?:\\*/|%(?:25)*2[Ff]))";
  const QString text = QString::fromUcs4(&character, 1);
  const QString inLink = QString::fromLatin1(text.toUtf8().toPercentEncoding());
  if (!inLink.startsWith(u'%')) return QRegularExpression::escape(text);
  QString inJson;
  for (const QChar unit : text) inJson += R"(\\+u)" + QString::number(0x10000 + unit.unicode(), 16).mid(1);
  return "(?:" + QRegularExpression::escape(text) + "|(?i:" + QString(inLink).replace("%", "%(?:25)*") + '|' + inJson +
         "))";
}

void hideHome(QString &text) {
  const QString home = qEnvironmentVariable("HOME");
  if (home.size() < 2 || !(text.contains(u'/') || text.contains(u'%'))) return;
  QString pattern;
  for (const char32_t character : home.toUcs4()) pattern += inAnyForm(character);
  text.replace(QRegularExpression(pattern), "<home>");
}

void hidePersonalData(QString &text) {
  static const Rules rules{
      rule(u"@", R"(\b[A-Z0-9._%+-]+@[A-Z0-9.-]+\.[A-Z]{2,}\b)", "<redacted-email>"),
      rule(u".", R"((?<!\d)(?<!\d\.)(?:\d{1,3}\.){3}\d{1,3}(?!\.?\d))", "<redacted-ip>"),
      rule(u":", R"((?<![\w:])(?:[0-9a-f]{1,4}:(?=[0-9a-f]{0,4}:)|::(?=[0-9a-f]))[0-9a-f:]*+(?!\w))", "<redacted-ip>"),
      // The second half passes over what is no host in one step, instead of trying again from each of its words.
      rule(u".", R"(\b(?:[a-z0-9-]++\.)+[a-z]{2,}(?::\d{1,5})?\b|\b(?:[a-z0-9-]++\.?)++(*SKIP)(*FAIL))",
           "<redacted-host>"),
      rule(u"\\", R"(C:\\Users\\[^\\\h\v]+)", R"(C:\Users\<user>)")};
  apply(rules, text);
}

void hideSecrets(QString &text) {
  static const Rules rules{
      rule(u":=%", "(?<!tun_)authorization" + is + value, "authorization=<redacted>"),
      rule(u"bB", R"(\bbearer(?:[\h\v]++|%(?:25)*+20)++[^\h\v,;]+)", "bearer <redacted>"),
      rule(u":=%", "(token|password|passwd|secret|auth_?data|subscribe_?url)" + is + value, R"(\1=<redacted>)")};
  apply(rules, text);
}

void hideServers(QString &text) {
  static const Rules rules{rule(u":=%", R"(\b(server|host|sni))" + is + value, R"(\1=<redacted>)")};
  apply(rules, text);
}

// "https://user:password@host:1/path" becomes "https://host:1". A link to a single server is one long word that holds
// its password.
void shortenUrls(QString &text) {
  static const Rules rules{
      rule(u":%", R"((?<!\bhttp)(?<!\bhttps)()" + colon + slashes + R"()(?!/)[\w%+/=-]{20})" + inUrl + "*",
           R"(\1<redacted>)"),
      rule(u":%",
           "(" + colon + slashes + "(?!/)(?:(?!%(?:25)*(?:2f|3f|23))" + inAuthority + "|" + ipv6Host + ")*+)" + inUrl +
               "*",
           R"(\1)"),
      rule(u"@%", "(" + colon + slashes + ")" + inAuthority + "*(?:@|%(?:25)*40)", R"(\1)")};
  apply(rules, text);
}

// Patterns find nothing at all in broken UTF-16.
QString wellFormed(const QString &text) { return text.isValidUtf16() ? text : QString::fromUtf8(text.toUtf8()); }

bool isSensitive(const QString &key) {
  static const QStringList whole{"subscription", "profile", "profilecontent", "nodeaddress", "server"};
  static const QStringList endings{"password",      "passwd",   "token",       "secret",
                                   "authorization", "authdata", "subscribeurl"};
  QString plain = key.toLower().remove(u'_').remove(u'-');
  if (plain == "tunauthorization") return false;  // a state
  return whole.contains(plain) ||
         std::any_of(endings.begin(), endings.end(), [&](const QString &ending) { return plain.endsWith(ending); });
}

}  // namespace

QString scrubLogText(const QString &text) {
  QString clean = wellFormed(text.left(longestSearch));
  hideUrls(clean);  // before the home, which may be part of a URL's path and would cut it in two
  hideHome(clean);
  hidePersonalData(clean);
  hideSecrets(clean);
  hideServers(clean);
  return clean.size() > longestText ? clean.left(longestText) + "<truncated>" : clean;
}

Json redactLogValue(const Json &value) {
  if (value.is_string()) return scrubLogText(jsonToText(value));
  if (value.is_object()) return redactLogFields(value);
  if (!value.is_array()) return value;
  Json clean = Json::array();
  for (const Json &element : value) clean.push_back(redactLogValue(element));
  return clean;
}

Json redactLogFields(const Json &fields) {
  Json clean = Json::object();
  for (const auto &[key, value] : fields.items()) {
    const QString name = QString::fromStdString(key);
    clean[scrubLogText(name).toStdString()] = isSensitive(name) ? Json("<redacted>") : redactLogValue(value);
  }
  return clean;
}

QString normalizeEventName(const QString &name) {
  static const QRegularExpression others("[^a-z0-9._-]+");
  const QString clean = name.trimmed().toLower().replace(others, "_").left(longestEventName);
  return clean.isEmpty() ? "unknown" : clean;
}

QString hideCredentials(const QString &line) {
  QString clean = wellFormed(line);
  shortenUrls(clean);
  hideSecrets(clean);
  return clean;
}
