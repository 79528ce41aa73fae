#pragma once

#include <QQmlEngine>

#include "provider.h"

// One setting that is on or off, as QML shows and changes it.
class SettingSwitch : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(bool value READ value WRITE set NOTIFY changed FINAL)

 public:
  // `part` finds the setting in its record, which may be constant: &PatchClashConfig::allowLan.
  template <class Record, class Part>
  SettingSwitch(QObject *parent, Provider<Record> &provider, Part part)
      : QObject(parent),
        m_read([&provider, part] { return std::invoke(part, provider.read()); }),
        m_write(
            [&provider, part](bool on) { provider.update([&](Record &record) { std::invoke(part, record) = on; }); }) {
    connect(&provider, &AnyProvider::changed, this, &SettingSwitch::changed);
  }

  bool value() const { return m_read(); }
  void set(bool on) { m_write(on); }

 signals:
  void changed();

 private:
  const std::function<bool()> m_read;
  const std::function<void(bool)> m_write;
};
