#include "yaml_writer.h"

#include <random>

#include "read_yaml.h"

// Documents of all that has a meaning in YAML somewhere.
class RandomDocuments {
 public:
  explicit RandomDocuments(uint seed) : m_random(seed) {}

  Json map(int depth) {
    Json map = Json::object();
    for (int i = number(5); i >= 0; --i) map[text()] = value(depth);
    return map;
  }

 private:
  int number(int below) { return std::uniform_int_distribution(0, below - 1)(m_random); }

  Json value(int depth) {
    switch (depth > 0 ? number(8) : number(6)) {
      case 0:
        return nullptr;
      case 1:
        return number(2) == 1;
      case 2:
        return qint64(m_random()) << number(32);
      case 3:
        return std::ldexp(double(m_random()) - 0x1p31, number(300) - 150);
      case 6:
        return number(6) ? map(depth - 1) : Json::object();
      case 7: {
        Json list = Json::array();
        for (int i = number(5); i > 0; --i) list.push_back(value(depth - 1));
        return list;
      }
      default:
        return text();
    }
  }

  std::string text() {
    static const QStringList words{"null",
                                   "~",
                                   "true",
                                   "No",
                                   "on",
                                   "y",
                                   "0x1F",
                                   "0o17",
                                   "017",
                                   "1_000",
                                   "1e3",
                                   "1.",
                                   ".5",
                                   "-.inf",
                                   ".nan",
                                   "12:30",
                                   "2024-01-01",
                                   "<<",
                                   "=",
                                   "---",
                                   "...",
                                   "- a",
                                   "a: b",
                                   "a #b",
                                   "[a]",
                                   "{a: b}",
                                   "&a",
                                   "*a",
                                   "!a",
                                   "%YAML 1.2",
                                   "|",
                                   ">-",
                                   "? a",
                                   "@a",
                                   "`a`",
                                   "",
                                   "port",
                                   "a.b-c_d",
                                   "node",
                                   "é",
                                   "a\n",
                                   "a\n\n",
                                   "a\n ",
                                   "a\n \n",
                                   "a\n\n  b\n\tc",
                                   " a\nb",
                                   "#a\n---\nb: c"};
    static const QString characters =
        " \t\n\r\"'\\:#-?,[]{}&*!|>%@`=~<0aeEnNuxX.中" +
        QStringView(u"\0\1\x1B\x1F\x7F\x80\x85\x9F\xA0\x2028\x2029\x3000\xD7FF\xE000\xFEFF\xFFFD\xFFFE\xFFFF", 18)
            .toString();
    if (number(3) == 0) return words[number(words.size())].toStdString();
    if (number(300) == 0) return std::string(1000 + number(50), '"');
    QString text;
    for (int i = number(12); i > 0; --i) {
      const int place = number(characters.size() + 1);
      text += place < characters.size() ? QString(characters[place]) : QString("😀");
    }
    return text.toStdString();
  }

  std::mt19937 m_random;
};

class YamlWriterTest : public QObject {
  Q_OBJECT
 private slots:
  void itsFormIsPlain() {
    const Json document = parseJson(R"({"port": 80, "on": true, "*.lan": null, "rate": 1e30, "none": {}, "list": [
      "a\\b", [], [1, 2.5], {"name": "x", "lines": "a\n b\n", "more": "c\nd"}], "last": "\rb: c\n"})");
    QCOMPARE(writeYamlDocument(document), R"(port: 80
"on": true
"*.lan": null
rate: 1.0e+30
none: {}
list:
  - "a\\b"
  - []
  - - 1
    - 2.5
  - name: "x"
    lines: |
      a
       b
    more: |-
      c
      d
last: "\u000Db: c\n"
)");
  }

  void everyTextStaysInItsPlace() {
    constexpr uint seed = 20260101;
    qInfo() << "seed" << seed;
    RandomDocuments documents(seed);
    Json written = Json::array();
    QByteArrayList texts;
    for (int i = 0; i < 5000; ++i) {
      written.push_back(documents.map(3));
      texts.append(writeYamlDocument(written.back()));
    }

    const Json read = readYaml(texts);

    for (int i = 0; i < texts.size(); ++i)
      if (dumpJson(read[i]) != dumpJson(written[i]))
        QFAIL(
            qPrintable(QString("document %1: %2 was read as %3").arg(i).arg(dumpJson(written[i]), dumpJson(read[i]))));
  }
};
QTEST_GUILESS_MAIN(YamlWriterTest)
#include "yaml_writer_test.moc"
