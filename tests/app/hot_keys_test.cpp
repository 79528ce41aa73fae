#include <QTest>

#include "../state/program_start.h"
#include "app_state.h"
#include "mac_hot_keys.h"
#include "system_action_notifier.h"

// The system's keys, pressed by the test.
struct PressedKeys : SystemHotKeys {
  struct Registered {
    std::map<qint64, std::function<void()>> keys;
    std::optional<qint64> refused;
  };
  explicit PressedKeys(Registered &registered) : registered(registered) {}

  void add(const HotKeyAction &key, std::function<void()> pressed) override {
    if (key.key == registered.refused) throw std::runtime_error("taken");
    registered.keys[*key.key] = std::move(pressed);
  }
  void removeAll() override { registered.keys.clear(); }

  Registered &registered;
};

class HotKeysTest : public QObject {
  Q_OBJECT
 private slots:
  void keysDoWhatTheSettingsSay() {
    const ProgramHome home;
    ProgramStart start(home);
    AppState state(start.load());
    SystemActionNotifier system(state, start.store, {});
    PressedKeys::Registered registered{.refused = 3};
    QStringList asked;
    Mode wanted = Mode::rule;  // the core may not have it yet
    const HotKeys hotKeys(state, system,
                          {.toggleWindow = [&] { asked.append("window"); },
                           .toggleConnection = [&] { asked.append("connection"); },
                           .switchMode = [&](Mode mode) { asked.append(nameOf(wanted = mode)); },
                           .wantedMode = [&] { return wanted; }},
                          std::make_unique<PressedKeys>(registered));
    QVERIFY(registered.keys.empty());

    const OrderedSet shift{KeyboardModifier::shift};
    state.hotKeyActionsProvider.set({{HotAction::start, 1, shift},
                                     {HotAction::tun, 2, {}},
                                     {HotAction::proxy, 3, shift},
                                     {HotAction::proxy, {}, shift},
                                     {HotAction::view, 4, shift},
                                     {HotAction::mode, 5, shift}});
    QCOMPARE(registered.keys.size(), 3);
    for (const int key : {1, 4, 5, 5, 5}) registered.keys.at(key)();
    QCOMPARE(asked, QStringList({"connection", "window", "global", "direct", "rule"}));

    state.hotKeyActionsProvider.set({{HotAction::tun, 5, shift}});
    QCOMPARE(registered.keys.size(), 1);
    registered.keys.at(5)();
    QVERIFY(state.tunActiveProvider.read());
  }

  void aMacKnowsTheStoredKeys() {
    const auto codes = [](qint64 first, int count) {
      QByteArray codes;
      for (int i = 0; i < count; ++i) codes.append(char(macKeyCode(first + i).value()));
      return codes.toHex();
    };
    QCOMPARE(codes(0x70004, 3), "000b08");
    QCOMPARE(codes(0x7001D, 3), "061213");  // Z, 1, 2
    QCOMPARE(codes(0x70026, 2), "191d");
    QVERIFY(!macKeyCode(0x70028) && !macKeyCode(4));
    QCOMPARE(macModifiers({KeyboardModifier::meta, KeyboardModifier::alt, KeyboardModifier::fn}), 0x900u);
  }
};
QTEST_GUILESS_MAIN(HotKeysTest)
#include "hot_keys_test.moc"
