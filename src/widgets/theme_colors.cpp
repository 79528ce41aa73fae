#include "theme_colors.h"

#include <QQmlComponent>

ThemeColors::ThemeColors(QObject *parent) : QObject(parent) {
  m_fading.setStartValue(0.0);
  m_fading.setEndValue(1.0);
  m_fading.setDuration(200);
  connect(&m_fading, &QVariantAnimation::stateChanged, this, &ThemeColors::fadingChanged);
  QMetaObject::invokeMethod(
      this, [this] { m_viewsAreUp = true; }, Qt::QueuedConnection);
}

ThemeColors &ThemeColors::of(QQmlEngine &engine) {
  // A singleton written in QML is only found from QML.
  QQmlComponent finder(&engine);
  finder.setData("import QtQml\nimport Tarsil.Widgets\nQtObject { property ThemeColors theme: Theme }", QUrl());
  const std::unique_ptr<QObject> found(finder.create());
  if (!found) qFatal("Theme doesn't load: %s", qPrintable(finder.errorString()));
  return *found->property("theme").value<ThemeColors *>();
}

void ThemeColors::update() {
  emit inputsChanged();
  if (!m_viewsAreUp) {
    m_shown.reset();
    emit faded();
  } else if (!std::exchange(m_fadeIsDue, true)) {
    // Inputs that change together give one fade.
    QMetaObject::invokeMethod(this, &ThemeColors::fade, Qt::QueuedConnection);
  }
}

void ThemeColors::fade() {
  m_fadeIsDue = false;
  m_fading.stop();
  disconnect(&m_fading, &QVariantAnimation::valueChanged, this, nullptr);
  const ThemePalette from = shown();
  const ThemePalette to = themePaletteOf(m_inputs.seed, m_inputs.variant, m_inputs.dark, m_inputs.pureBlack);
  connect(&m_fading, &QVariantAnimation::valueChanged, this, [=, this](const QVariant &progress) {
    m_shown = blended(from, to, progress.toDouble());
    emit faded();
  });
  m_fading.start();
}

const ThemePalette &ThemeColors::shown() const {
  if (!m_shown) m_shown = themePaletteOf(m_inputs.seed, m_inputs.variant, m_inputs.dark, m_inputs.pureBlack);
  return *m_shown;
}
