#include "yaml_writer.h"

#include <QSet>
#include <string_view>

namespace {

// Readers refuse these characters or take them for the end of a line. Gives the bytes that the first character of the
// text has if it is one of them, and 0 if it may stand as it is.
size_t forbiddenSize(std::string_view text) {
  const uchar first = text.front();
  if (first < 0x20) return first != '\t' && first != '\n';
  if (first == 0x7F) return 1;
  if (first == 0xC2) return uchar(text[1]) < 0xA0 ? 2 : 0;  // U+0080 to U+009F
  if (first != 0xE2 && first != 0xEF) return 0;
  for (const char *forbidden : {"\xE2\x80\xA8", "\xE2\x80\xA9", "\xEF\xBB\xBF", "\xEF\xBF\xBE", "\xEF\xBF\xBF"})
    if (text.starts_with(forbidden)) return 3;  // U+2028, U+2029, U+FEFF, U+FFFE, U+FFFF
  return 0;
}

std::string escaped(std::string_view character) {
  uint code = uchar(character.back());
  if (character.size() == 3) code = (character[0] & 0x0F) << 12 | (character[1] & 0x3F) << 6 | (code & 0x3F);
  char text[7];
  snprintf(text, sizeof text, "\\u%04X", code & 0xFFFF);
  return text;
}

bool suitsBlock(std::string_view text) {
  if (text.find('\n') == text.npos || text.ends_with("\n\n")) return false;
  if (text.front() == ' ' || text.front() == '\t' || text.front() == '\n') return false;
  for (; !text.empty(); text.remove_prefix(1))
    if (forbiddenSize(text)) return false;
  return true;
}

// Whether a key needs no quotes to be read as this text.
bool isPlainKey(const std::string &key) {
  static const std::string letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
  static const QSet<QString> otherKinds{"null", "true", "false", "yes", "no", "on", "off", "y", "n"};
  if (key.empty() || letters.find(key.front()) == letters.npos) return false;
  if (key.find_first_not_of(letters + "0123456789_.-") != key.npos) return false;
  return key.size() > 5 || !otherKinds.contains(QString::fromStdString(key).toLower());
}

class YamlWriter {
 public:
  // Goes on where the text ends. Further lines begin with the indent.
  void write(const Json &value, size_t indent) {
    if (isNested(value)) {
      value.is_object() ? writeMap(value, indent) : writeList(value, indent);
    } else {
      value.is_string() ? writeText(value.get_ref<const std::string &>(), indent) : writeOther(value);
      m_text += '\n';
    }
  }

  const std::string &text() const { return m_text; }

 private:
  static bool isNested(const Json &value) { return value.is_structured() && !value.empty(); }

  void beginLine(size_t indent) { m_text.append(indent, ' '); }

  void writeMap(const Json &map, size_t indent) {
    bool first = true;
    for (const auto &[key, value] : map.get_ref<const Json::object_t &>()) {
      if (!std::exchange(first, false)) beginLine(indent);
      writeKey(key, indent);
      m_text += isNested(value) ? '\n' : ' ';
      if (isNested(value)) beginLine(indent + 2);
      write(value, indent + 2);
    }
  }

  void writeList(const Json &list, size_t indent) {
    bool first = true;
    for (const Json &item : list) {
      if (!std::exchange(first, false)) beginLine(indent);
      m_text += "- ";
      write(item, indent + 2);
    }
  }

  void writeKey(const std::string &key, size_t indent) {
    const size_t start = m_text.size();
    isPlainKey(key) ? void(m_text += key) : writeQuoted(key);
    if (m_text.size() - start > 1000) {  // readers don't look further than 1024 characters for the colon
      m_text.insert(start, "? ");
      m_text += '\n';
      beginLine(indent);
    }
    m_text += ':';
  }

  void writeText(const std::string &text, size_t indent) {
    suitsBlock(text) ? writeBlock(text, indent) : writeQuoted(text);
  }

  void writeBlock(std::string_view text, size_t indent) {
    const bool endsLine = text.ends_with('\n');
    m_text += endsLine ? "|\n" : "|-\n";
    beginLine(indent);
    for (const char character : text.substr(0, text.size() - endsLine)) {
      m_text += character;
      if (character == '\n') beginLine(indent);
    }
  }

  void writeQuoted(std::string_view text) {
    m_text += '"';
    while (!text.empty()) {
      const size_t forbidden = forbiddenSize(text);
      if (forbidden) {
        m_text += escaped(text.substr(0, forbidden));
      } else if (text.front() == '\n') {
        m_text += "\\n";
      } else {
        if (text.front() == '"' || text.front() == '\\') m_text += '\\';
        m_text += text.front();
      }
      text.remove_prefix(std::max<size_t>(forbidden, 1));
    }
    m_text += '"';
  }

  void writeOther(const Json &value) {
    std::string text = value.dump();
    const size_t exponent = value.is_number_float() ? text.find('e') : text.npos;
    if (exponent != text.npos && text.find('.') == text.npos) text.insert(exponent, ".0");  // 1e+30 would be a text
    m_text += text;
  }

  std::string m_text;
};

}  // namespace

QByteArray writeYamlDocument(const Json &document) {
  YamlWriter writer;
  writer.write(document, 0);
  return QByteArray::fromStdString(writer.text());
}
