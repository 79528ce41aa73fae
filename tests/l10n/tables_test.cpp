#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>
#include <QResource>
#include <QTest>

QByteArray fileOf(const QString &language) {
  return QResource(":/Tarsil/L10n/" + language + ".json").uncompressedData();
}

QJsonObject tableOf(const QString &language) { return QJsonDocument::fromJson(fileOf(language)).object(); }

// What is filled into a text, in any of its plural forms: "12" or "n".
QString argumentsOf(const QJsonValue &text) {
  QString forms = text.toString(), found;
  for (const QJsonValue &form : text.toObject()) forms += form.toString();
  for (const char argument : {'1', '2', '3', 'n'})
    if (forms.contains(QString("%") + argument)) found += argument;
  return found;
}

// The texts without arguments.
QMap<QString, QString> constantsOf(const QString &language) {
  QMap<QString, QString> texts;
  const QJsonObject table = tableOf(language);
  for (auto entry = table.begin(); entry != table.end(); ++entry)
    if (entry->isString() && argumentsOf(*entry).isEmpty()) texts.insert(entry.key(), entry->toString());
  return texts;
}

QStringList keysWith(const QString &pattern, const QString &language) {
  const QRegularExpression sign(pattern);
  const QMap<QString, QString> texts = constantsOf(language);
  QStringList keys = texts.keys();
  keys.removeIf([&](const QString &key) { return !texts[key].contains(sign); });
  return keys;
}

// Few keys are told by name, many by their number.
QString told(const QStringList &keys) {
  return keys.size() > 4 ? QString::number(keys.size()) + " texts" : keys.join(' ');
}

class TablesTest : public QObject {
  Q_OBJECT

  void eachLanguage() {
    QTest::addColumn<QString>("language");
    for (const char *language : {"en", "ja", "ru", "zh_CN"}) QTest::newRow(language) << language;
  }

 private slots:
  void keysStandInOrderOneToALine_data() {
    eachLanguage();
    for (const char *table : {"failures.en", "failures.ja", "failures.ru"}) QTest::newRow(table) << table;
  }
  void keysStandInOrderOneToALine() {
    QFETCH(QString, language);
    QStringList keys;
    for (const QByteArray &line : fileOf(language).split('\n'))
      if (line.startsWith("  \"")) keys += QString::fromUtf8(line.split('"')[1]);
    const QStringList expected = tableOf(language.startsWith("failures") ? "failures.en" : "en").keys();
    QCOMPARE(keys, expected);
    QCOMPARE(tableOf(language).keys(), expected);
  }

  void textsTakeTheSameArguments_data() { eachLanguage(); }
  void textsTakeTheSameArguments() {
    QFETCH(QString, language);
    const QJsonObject texts = tableOf(language), english = tableOf("en");
    for (const QString &key : english.keys())
      QVERIFY2(argumentsOf(texts[key]) == argumentsOf(english[key]), qPrintable(key));
  }

  void noTextIsLost() {
    QMap<QString, int> textsWith;
    for (const QJsonValue &text : tableOf("en")) ++textsWith[argumentsOf(text)];
    const QMap<QString, int> atLeast{{"", 1442}, {"1", 67}, {"n", 5}, {"12", 10}, {"123", 1}};
    for (const auto &[arguments, count] : atLeast.asKeyValueRange())
      QVERIFY2(textsWith.value(arguments) >= count, qPrintable(arguments));
  }

  void textsHaveNoBlanksAround_data() { eachLanguage(); }
  void textsHaveNoBlanksAround() {
    QFETCH(QString, language);
    QCOMPARE(told(keysWith(R"(^\s|\s$|^$)", language)), "entries");  // it follows a number
  }

  void progressEndsInTheSameDots_data() { eachLanguage(); }
  void progressEndsInTheSameDots() {
    QFETCH(QString, language);
    for (const char *dots : {"…$", R"(\.\.\.$)"}) QCOMPARE(keysWith(dots, language), keysWith(dots, "en"));
  }

  void signsStandWhereTheyBelong_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QString>("pattern");
    QTest::addColumn<QString>("keys");
    const auto row = [](const char *name, const char *language, const char *pattern, const char *keys) {
      QTest::newRow(name) << language << pattern << keys;
    };
    row("foreign characters", "en", R"([^\x01-\x7f…’–—“”])", "connectivity");
    row("one-character dots", "en", "…$", "15 texts");
    row("three dots", "en", R"(\.\.\.$)", "8 texts");
    row("curly apostrophe", "en", "’",
        "dnsAdvancedLocalSettings solvaEmbyDeliveryHint solvaSmsPriceHint solvaSmsRefundHint");
    row("straight apostrophe", "en", "'", "13 texts");
    row("en dash", "en", "–", "solvaInvalidShippingAddress solvaQuantityHint");
    row("em dash", "en", "—", "inviteHeroSubtitle rememberedLoginHint");
    row("half-width signs", "ja", "[ぁ-ヿ一-鿿].*[,:()?!]|[,:()?!].*[ぁ-ヿ一-鿿]",
        "bypassDomainDnsInvalid proxyProtocolMismatch ruleActionDomainRegexDesc ruleActionDscpDesc");
    row("half-width full stop", "ja", R"([ぁ-ヿ一-鿿]\.(?!\.))", "");
    row("range of ports and prefixes", "ja", "～",
        "desktopProxyPortHint desktopProxyPortRange dnsAdvancedRangeInvalid");
    row("range in the store", "ja", "〜", "solvaInvalidShippingAddress solvaQuantityHint");
    row("not in Japanese", "ja", "^[^ぁ-ヿ一-鿿]*$", "32 texts");
    row("too long", "ja", "(?s).{129}", "");
  }
  void signsStandWhereTheyBelong() {
    QFETCH(QString, language);
    QFETCH(QString, pattern);
    QFETCH(QString, keys);
    QCOMPARE(told(keysWith(pattern, language)), keys);
  }

  // A text that reads like another one is mostly a slip.
  void equalTextsAreCounted_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<int>("keys");
    QTest::addColumn<int>("texts");
    QTest::newRow("English") << "en" << 84 << 42;
    QTest::newRow("Chinese") << "zh_CN" << 84 << 41;
    QTest::newRow("Japanese") << "ja" << 114 << 55;
  }
  void equalTextsAreCounted() {
    QFETCH(QString, language);
    QStringList texts = constantsOf(language).values();
    QMap<QString, int> uses;
    for (const QString &text : texts) ++uses[text];
    texts.removeIf([&](const QString &text) { return uses[text] == 1; });
    QTEST(int(texts.size()), "keys");
    texts.removeDuplicates();
    QTEST(int(texts.size()), "texts");
  }

  void theseKeysShareOneText_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QStringList>("keys");
    const auto row = [](const char *language, const char *keys) {
      QTest::newRow(keys) << language << QString(keys).split(' ');
    };
    row("ja", "exit ticketClosed");
    row("ja", "optional options");
    row("ja", "refreshNodes ticketRefresh update");
    row("ja", "autoRefresh autoRenew autoUpdate geoAutoUpdate");
    row("ru", "refreshData refreshNodes ticketRefresh update");
    row("ru", "action_proxy systemProxy tunUseSystemProxy");
    row("ru", "appUpdateRetry redo retry");
    row("ru", "autoRefresh autoUpdate geoAutoUpdate");
    row("ru", "account personalCenter");
    row("ru", "action actions");
    row("ru", "delete remove");
    row("ru", "disabled disconnected");
    row("ru", "orderStatusPending solvaAwaitingPayment");
    row("ru", "solvaAlipay withdrawalMethodAlipay");
    row("ru", "solvaUsdt withdrawalMethodUsdt");
    row("ru", "solvaWeChat withdrawalMethodWechat");
  }
  void theseKeysShareOneText() {
    QFETCH(QString, language);
    QFETCH(QStringList, keys);
    const QJsonObject texts = tableOf(language);
    for (const QString &key : keys) QCOMPARE(texts[key], texts[keys.first()]);
  }

  void englishStaysWhereItIsMeant() {
    const QMap<QString, QString> english = constantsOf("en"), japanese = constantsOf("ja");
    QStringList same = english.keys();
    same.removeIf([&](const QString &key) { return japanese[key] != english[key]; });
    QCOMPARE(told(same), "29 texts");

    QStringList likeTheirKeys = english.keys();
    likeTheirKeys.removeIf([&](const QString &key) { return english[key] != key; });
    QCOMPARE(likeTheirKeys,
             QStringList({"Hide Others", "Services", "Show All", "hours", "none", "redo", "tip", "undo"}));

    for (const char *key : {"brandName", "locationPermissionGuide"}) QCOMPARE(tableOf("ru")[key], tableOf("en")[key]);
  }
};
QTEST_GUILESS_MAIN(TablesTest)
#include "tables_test.moc"
