#include "provider.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QTest>

#include "family.h"
#include "qml_state.h"

struct LogSettings {
  QString locale;
  bool openLogs = false;
  static PlainFields fields();
  bool operator==(const LogSettings &) const = default;
};

PlainFields LogSettings::fields() {
  static const auto list =
      plainFields(Field{"locale", &LogSettings::locale}, Field{"openLogs", &LogSettings::openLogs});
  return list;
}

// The changes that a listener heard, each as "previous>next".
class Heard : public QStringList {
 public:
  auto listener() {
    return [this](const auto &previous, const auto &next) { append(toText(previous) + ">" + toText(next)); };
  }
};

class ProviderTest : public QObject {
  Q_OBJECT
 private slots:
  void listenersHearDifferencesOnly() {
    Provider<LogSettings> settings;
    Heard heard;
    settings.follow(this, [&](const LogSettings &now) { heard.append("now " + now.locale); });
    settings.listen(&LogSettings::openLogs, this, heard.listener());

    settings.update([](LogSettings &changed) { changed.locale = "ja"; });
    settings.set({.locale = "ja"});
    settings.update([](LogSettings &changed) { changed.openLogs = true; });

    QCOMPARE(heard, (QStringList{"now ", "now ja", "now ja", "false>true"}));
  }

  void listenersSeeAllThatIsComputed() {
    Provider<int> width{500};
    Computed<bool> narrow{[&] { return width.read() <= 600; }};
    Computed<QString> layout{[&] { return narrow.read() ? "column" : "row"; }};
    QStringList seen;
    width.listen(this, [&](int, int) { seen.append(layout.read()); });
    narrow.listen(this, [&](bool, bool) { seen.append("narrow changed"); });

    width.set(600);
    width.set(601);

    seen.sort();
    QCOMPARE(seen, (QStringList{"column", "narrow changed", "row"}));
  }

  void aListenerMayChangeWhatItListensTo() {
    Provider<int> source{1};
    Computed<int> tenfold{[&] { return source.read() * 10; }};
    Heard heard;
    source.listen(this, [&](int, int next) { source.set(qMin(next, 5)); });
    tenfold.listen(this, [&](int, int next) { source.set(qMax(next / 10, 3)); });
    tenfold.listen(this, heard.listener());

    source.set(9);
    QCOMPARE(tenfold.read(), 50);
    source.set(0);
    QCOMPARE(tenfold.read(), 30);
    QCOMPARE(heard.constFirst().section('>', 0, 0), "10");
    QCOMPARE(heard.constLast().section('>', 1), "30");
  }

  void changesTogetherAreHeardOnce() {
    Provider<int> a{1}, b{2};
    Computed<int> sum{[&] { return a.read() + b.read(); }};
    Heard heard;
    sum.listen(this, heard.listener());

    changeTogether([&] {
      a.set(10);
      b.set(20);
      QCOMPARE(sum.read(), 30);
    });
    changeTogether([&] {
      a.set(20);
      b.set(10);
    });

    QCOMPARE(heard, QStringList{"3>30"});
  }

  void listeningEndsWithTheOwner() {
    Provider<int> number;
    Heard heard;
    auto first = std::make_unique<QObject>(), second = std::make_unique<QObject>();
    number.listen(first.get(), [&](int, int) { second.reset(); });
    number.listen(second.get(), heard.listener());

    number.set(1);
    first.reset();
    number.set(2);

    QCOMPARE(heard, QStringList());
  }

  void aListenerThatFailsKeepsNobodyFromHearing() {
    Provider<int> number, other;
    Heard heard;
    number.listen(this, [](int, int) { throw std::runtime_error("no"); });
    number.listen(this, heard.listener());
    other.listen(this, heard.listener());

    changeTogether([&] {
      number.set(1);
      other.set(2);
    });

    QCOMPARE(heard, (QStringList{"0>1", "0>2"}));
  }

  void aFamilyHasOneProviderForEachKey() {
    Family<QString, Provider<int>> delay;
    Family<QString, Computed<QString>> label{[&](const QString &node) { return node + toText(delay(node).read()); }};
    DisposableFamily<QString, Provider<bool>> updating;

    delay("a").set(7);
    QCOMPARE(label("a").read(), "a7");
    QCOMPARE(label("b").read(), "b0");

    auto held = updating("GEOIP");
    held->set(true);
    QVERIFY(updating("GEOIP")->read());
    held.reset();
    QVERIFY(!updating("GEOIP")->read());
  }

  void qmlReadsByTheSameNames() {
    const QByteArray source = R"(
      import QtQml
      import Tarsil.State
      QtObject {
        property string shown: App.state.settingsProvider.locale
        function spoil() { App.state.settingsProvider = 3 }
      })";
    Provider<LogSettings> settings{{.locale = "ja"}};
    QQmlEngine engine;
    engine.addImportPath("qrc:/");
    QmlState::of(engine).add("settingsProvider", settings);
    QQmlComponent component(&engine);
    component.setData(source, {});
    const std::unique_ptr<QObject> view(component.create());
    QVERIFY2(view, qPrintable(component.errorString()));
    QCOMPARE(view->property("shown"), "ja");

    settings.update([](LogSettings &changed) { changed.locale = "ru"; });
    QCOMPARE(view->property("shown"), "ru");

    QTest::ignoreMessage(QtWarningMsg, "a view tried to change \"settingsProvider\"");
    QMetaObject::invokeMethod(view.get(), "spoil");
    QCOMPARE(view->property("shown"), "ru");
  }
};
QTEST_GUILESS_MAIN(ProviderTest)
#include "provider_test.moc"
