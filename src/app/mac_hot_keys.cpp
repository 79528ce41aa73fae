#include "mac_hot_keys.h"

#include "records/settings.h"

#ifdef Q_OS_MACOS
#include <Carbon/Carbon.h>
#endif

std::optional<quint32> macKeyCode(qint64 usbKey) {
  static const std::pair<qint64, QByteArray> rows[] = {
      // A to Z
      {0x70004, QByteArray::fromHex("00 0B 08 02 0E 03 05 04 22 26 28 25 2E 2D 1F 23 0C 0F 01 11 20 09 0D 07 10 06")},
      // 1 to 9, then 0
      {0x7001E, QByteArray::fromHex("12 13 14 15 17 16 1A 1C 19 1D")},
      // F1 to F12
      {0x7003A, QByteArray::fromHex("7A 78 63 76 60 61 62 64 65 6D 67 6F")}};
  for (const auto &[first, codes] : rows)
    if (usbKey >= first && usbKey < first + codes.size()) return quint8(codes[usbKey - first]);
  return {};
}

quint32 macModifiers(const OrderedSet<KeyboardModifier> &modifiers) {
  quint32 bits = 0;
  for (const KeyboardModifier modifier : modifiers) switch (modifier) {
      case KeyboardModifier::meta:
        bits |= 0x100;
        break;
      case KeyboardModifier::shift:
        bits |= 0x200;
        break;
      case KeyboardModifier::capsLock:
        bits |= 0x400;
        break;
      case KeyboardModifier::alt:
        bits |= 0x800;
        break;
      case KeyboardModifier::control:
        bits |= 0x1000;
        break;
      case KeyboardModifier::fn:  // the system doesn't tell it
        break;
    }
  return bits;
}

namespace {

#ifdef Q_OS_MACOS
class MacHotKeys : public SystemHotKeys {
 public:
  MacHotKeys() {
    const EventTypeSpec press{kEventClassKeyboard, kEventHotKeyPressed};
    InstallEventHandler(GetApplicationEventTarget(), &MacHotKeys::take, 1, &press, this, &m_handler);
  }
  ~MacHotKeys() override {
    removeAll();
    RemoveEventHandler(m_handler);
  }

  void add(const HotKeyAction &key, std::function<void()> pressed) override {
    const auto code = macKeyCode(key.key.value_or(0));
    const quint32 modifiers = macModifiers(key.modifiers);
    // Without a modifier nobody could type that letter any more.
    if (!code || !modifiers) throw std::runtime_error("not a key for this system");
    EventHotKeyRef registered = nullptr;
    const EventHotKeyID id{'Tars', quint32(m_keys.size())};
    const OSStatus status = RegisterEventHotKey(*code, modifiers, id, GetApplicationEventTarget(), 0, &registered);
    if (status != noErr) throw std::runtime_error("status " + std::to_string(status));
    m_keys.emplace_back(registered, std::move(pressed));
  }

  void removeAll() override {
    for (const auto &[registered, pressed] : m_keys) UnregisterEventHotKey(registered);
    m_keys.clear();
  }

 private:
  static OSStatus take(EventHandlerCallRef, EventRef event, void *self) {
    EventHotKeyID id{};
    GetEventParameter(event, kEventParamDirectObject, typeEventHotKeyID, nullptr, sizeof(id), nullptr, &id);
    const auto &keys = static_cast<MacHotKeys *>(self)->m_keys;
    if (id.id >= keys.size()) return eventNotHandledErr;
    const auto pressed = keys[id.id].second;  // it may change the list
    pressed();
    return noErr;
  }

  EventHandlerRef m_handler = nullptr;
  std::vector<std::pair<EventHotKeyRef, std::function<void()>>> m_keys;
};
#else
class MacHotKeys : public SystemHotKeys {
 public:
  void add(const HotKeyAction &, std::function<void()>) override { throw std::runtime_error("only a Mac has them"); }
  void removeAll() override {}
};
#endif

}  // namespace

std::unique_ptr<SystemHotKeys> macHotKeys() { return std::make_unique<MacHotKeys>(); }
