#include "html_blocks.h"

#include <QRegularExpression>
#include <QTextDocumentFragment>

namespace {

// Of the source, which may hold whole pictures, and of what is shown.
constexpr int mostSource = 2'000'000;
constexpr int mostShown = 50'000;
constexpr int mostBlocks = 500;
constexpr int mostPictures = 30;
constexpr int mostEntities = 200;
constexpr int deepestList = 5;

struct Tag {
  QString name;
  bool closes = false;
  // Only what is read of it.
  QString address;
};

// How words are written.
struct Style {
  bool bold = false;
  bool italic = false;
  QString link;
  bool operator==(const Style &) const = default;
};

bool isOneOf(const QString &name, std::initializer_list<const char *> names) {
  return std::any_of(names.begin(), names.end(), [&](const char *each) { return name == QLatin1String(each); });
}

class HtmlReader {
 public:
  HtmlReader(const QString &html, const QUrl &base) : m_html(html.left(mostSource)), m_base(base) {}

  QList<HtmlBlock> read() {
    while (m_place < m_html.size() && m_blocks.size() < mostBlocks && m_shown < mostShown) {
      const auto next = m_html.indexOf(u'<', m_place);
      addWords(decoded(m_html.mid(m_place, next < 0 ? -1 : next - m_place)));
      if (next < 0) break;
      m_place = next;
      readMarkup();
    }
    endBlock();
    if (!m_blocks.isEmpty()) m_blocks.last().goesOn = false;
    return m_blocks;
  }

 private:
  void readMarkup() {
    const QChar next = m_place + 1 < m_html.size() ? m_html[m_place + 1] : QChar();
    if (m_html.mid(m_place, 4) == "<!--") return skipBehind("-->");
    if (next == u'!' || next == u'?') return skipBehind(">");
    if (!next.isLetter() && next != u'/') {
      addWords("<");
      ++m_place;
      return;
    }
    const Tag tag = readTag();
    if (!tag.closes && isOneOf(tag.name, {"script", "style", "title", "template", "iframe", "object", "svg"}))
      return skipBehind("</" + tag.name);
    apply(tag);
  }

  // What isn't closed reaches to the end, as in a browser.
  void skipBehind(const QString &end) {
    const auto found = m_html.indexOf(end, m_place, Qt::CaseInsensitive);
    m_place = found < 0 ? m_html.size() : found + end.size();
    if (end.startsWith("</") && found >= 0) skipBehind(">");
  }

  Tag readTag() {
    const auto start = m_place + 1;
    QChar quote;
    while (++m_place < m_html.size()) {
      const QChar letter = m_html[m_place];
      if (quote.isNull() && letter == u'>') break;
      if (letter == quote)
        quote = QChar();
      else if (quote.isNull() && (letter == u'"' || letter == u'\''))
        quote = letter;
    }
    const QStringView inside = QStringView(m_html).sliced(start, m_place - start);
    ++m_place;

    Tag tag{.closes = inside.startsWith(u'/')};
    const QStringView rest = inside.sliced(tag.closes);
    const auto nameEnd =
        std::find_if(rest.begin(), rest.end(), [](QChar letter) { return !letter.isLetterOrNumber(); });
    tag.name = rest.first(nameEnd - rest.begin()).toString().toLower();
    if (tag.name == "a" || tag.name == "img") {
      static const QRegularExpression address(R"re([\s"'/](?:href|src)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+)))re",
                                              QRegularExpression::CaseInsensitiveOption);
      const auto found = address.match(inside);
      tag.address = decoded(found.captured(found.lastCapturedIndex()));
    }
    return tag;
  }

  void apply(const Tag &tag) {
    const int step = tag.closes ? -1 : 1;
    if (isOneOf(tag.name, {"b", "strong"})) m_bold = std::max(0, m_bold + step);
    if (isOneOf(tag.name, {"i", "em"})) m_italic = std::max(0, m_italic + step);
    if (isOneOf(tag.name, {"td", "th", "tr", "table"})) m_isHeadCell = tag.name == "th" && !tag.closes;
    if (isOneOf(tag.name, {"td", "th"}) && !tag.closes && m_hasWords) addWords(QString(3, QChar::Nbsp) + u' ');

    if (tag.name == "a") m_link = tag.closes ? QString() : admittedAddress(tag.address, m_base).toEncoded();
    if (tag.name == "br") addBreak();
    if (tag.name == "img") addPicture(admittedAddress(tag.address, m_base));

    const bool isHeading = tag.name.size() == 2 && tag.name[0] == u'h' && tag.name[1] >= u'1' && tag.name[1] <= u'6';
    const bool isList = isOneOf(tag.name, {"ul", "ol"});
    static const QSet<QString> blocks{"p",  "div",        "section", "article", "header",     "footer",
                                      "li", "blockquote", "pre",     "hr",      "table",      "tr",
                                      "dl", "dt",         "dd",      "figure",  "figcaption", "body"};
    if (isHeading || isList || blocks.contains(tag.name)) endBlock();
    if (isHeading) m_heading = tag.closes ? 0 : tag.name[1].digitValue();
    if (tag.name == "pre") m_isPlain = !tag.closes;
    if (tag.name == "blockquote") m_quotes = std::max(0, m_quotes + step);
    if (isList && !tag.closes) m_lists.append(tag.name == "ol" ? 1 : 0);
    if (isList && tag.closes && !m_lists.isEmpty()) m_lists.removeLast();
    if (tag.name == "li" && !tag.closes) m_mark = nextMark();
  }

  // Items of a numbered list are counted from 1.
  QString nextMark() {
    return m_lists.isEmpty() || !m_lists.last() ? QStringLiteral("•") : QString::number(m_lists.last()++) + u'.';
  }

  void addWords(QString words) {
    if (m_isPlain) {
      const QStringList lines = words.replace(u' ', QChar::Nbsp).split(u'\n');
      for (const QString &line : lines) {
        if (&line != &lines.first()) addBreak();
        write(line);
      }
      return;
    }
    static const QRegularExpression spaces("[ \\t\\r\\n]+");
    words.replace(spaces, " ");
    if (m_endsInSpace && words.startsWith(u' ')) words.remove(0, 1);
    write(words);
  }

  void write(const QString &words) {
    if (words.isEmpty()) return;
    const Style style{m_bold > 0 || m_isHeadCell, m_italic > 0, m_link};
    if (style != m_style) endRun();
    m_style = style;
    m_run += words.left(std::max<qsizetype>(0, mostShown - m_shown));
    m_shown += words.size();
    m_endsInSpace = words.endsWith(u' ');
    m_hasWords |= !words.trimmed().isEmpty();
  }

  // One empty line is enough.
  void addBreak() {
    endRun();
    if (m_hasWords && !m_text.endsWith("<br><br>")) m_text += "<br>";
    m_endsInSpace = true;
  }

  void endRun() {
    QString run = std::exchange(m_run, {}).toHtmlEscaped();
    if (run.isEmpty()) return;
    run.replace(QChar::Nbsp, "&nbsp;");  // StyledText would make one blank of many
    if (m_style.bold) run = "<b>" + run + "</b>";
    if (m_style.italic) run = "<i>" + run + "</i>";
    // StyledText hands an address back as it stands there.
    if (!m_style.link.isEmpty()) run = "<a href=\"" + m_style.link + "\">" + run + "</a>";
    m_text += run;
  }

  void endBlock() {
    endRun();
    QString text = std::exchange(m_text, {});
    while (text.endsWith("<br>")) text.chop(4);
    if (std::exchange(m_hasWords, false)) add({.text = text, .heading = m_heading, .mark = std::exchange(m_mark, {})});
    m_endsInSpace = true;
  }

  void addPicture(const QUrl &address) {
    if (!address.isValid() || ++m_pictures > mostPictures) return;
    endBlock();
    add({.picture = address});
  }

  void add(HtmlBlock block) {
    block.depth = int(std::min<qsizetype>(m_lists.size(), deepestList));
    block.quoted = m_quotes > 0;
    if (!m_blocks.isEmpty()) {
      HtmlBlock &last = m_blocks.last();
      last.goesOn = (last.quoted && block.quoted) || (last.depth && block.depth);
    }
    m_blocks.append(block);
  }

  // Qt knows the names of characters, but asking it costs more than a hostile text should be able to spend.
  QString decoded(const QString &text) {
    static const QRegularExpression entity("&(#?[A-Za-z0-9]{1,10});");
    QString result;
    qsizetype done = 0;
    for (auto found = entity.globalMatch(text); found.hasNext();) {
      const auto match = found.next();
      const QString name = match.captured();
      if (!m_entities.contains(name))
        m_entities[name] =
            m_entities.size() < mostEntities ? QTextDocumentFragment::fromHtml(name).toPlainText() : name;
      result += text.mid(done, match.capturedStart() - done) + m_entities[name];
      done = match.capturedEnd();
    }
    return result + text.mid(done);
  }

  const QString m_html;
  const QUrl m_base;
  qsizetype m_place = 0;
  QHash<QString, QString> m_entities;

  QList<HtmlBlock> m_blocks;
  int m_pictures = 0;
  qsizetype m_shown = 0;

  // The block that is being read: what is written, and its last words, which share a style.
  QString m_text, m_run, m_mark;
  Style m_style;
  bool m_hasWords = false;
  bool m_endsInSpace = true;

  // What is open.
  int m_bold = 0, m_italic = 0, m_quotes = 0, m_heading = 0;
  bool m_isPlain = false, m_isHeadCell = false;
  QString m_link;
  // The next number of each, or 0 for one without numbers.
  QList<int> m_lists;
};

}  // namespace

QUrl admittedAddress(const QString &text, const QUrl &base) {
  if (text.trimmed().isEmpty()) return {};
  QUrl address(text.trimmed());
  if (address.isRelative()) address = base.resolved(address);
  const bool isAdmitted = (address.scheme() == "http" || address.scheme() == "https") && !address.host().isEmpty();
  return isAdmitted ? address : QUrl();
}

QList<HtmlBlock> htmlBlocks(const QString &html, const QUrl &base) { return HtmlReader(html, base).read(); }

QVariantList HtmlText::blocks(const QString &html, const QUrl &base) {
  QVariantList blocks;
  for (const HtmlBlock &block : htmlBlocks(html, base)) blocks.append(QVariant::fromValue(block));
  return blocks;
}
