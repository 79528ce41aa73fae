#pragma once

#include <QColor>
#include <QQmlEngine>
#include <QVariantAnimation>
#include <optional>

#include "theme_palette.h"

// A colour of the palette as a property of the same name.
#define THEME_COLOR(name)                              \
  Q_PROPERTY(QColor name READ name NOTIFY faded FINAL) \
 public:                                               \
  QColor name() const { return QColor::fromRgba(shown().name); }

// The colours of all pages; QML reads them from `Theme`. `app` sets the four inputs. A change fades over, everywhere at
// once, but not before the first view is up.
class ThemeColors : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QColor seed READ seed WRITE setSeed NOTIFY inputsChanged FINAL)
  Q_PROPERTY(ColorSchemes::SchemeVariant variant READ variant WRITE setVariant NOTIFY inputsChanged FINAL)
  Q_PROPERTY(bool dark READ dark WRITE setDark NOTIFY inputsChanged FINAL)
  Q_PROPERTY(bool pureBlack READ pureBlack WRITE setPureBlack NOTIFY inputsChanged FINAL)
  // While all colours move, nobody may fade his own besides.
  Q_PROPERTY(bool fading READ fading NOTIFY fadingChanged FINAL)

  THEME_COLOR(primary)
  THEME_COLOR(onPrimary)
  THEME_COLOR(primaryContainer)
  THEME_COLOR(onPrimaryContainer)
  THEME_COLOR(secondary)
  THEME_COLOR(onSecondary)
  THEME_COLOR(secondaryContainer)
  THEME_COLOR(onSecondaryContainer)
  THEME_COLOR(tertiary)
  THEME_COLOR(onTertiary)
  THEME_COLOR(tertiaryContainer)
  THEME_COLOR(onTertiaryContainer)
  THEME_COLOR(error)
  THEME_COLOR(onError)
  THEME_COLOR(errorContainer)
  THEME_COLOR(onErrorContainer)
  THEME_COLOR(surface)
  THEME_COLOR(surfaceContainerLowest)
  THEME_COLOR(surfaceContainerLow)
  THEME_COLOR(surfaceContainer)
  THEME_COLOR(surfaceContainerHigh)
  THEME_COLOR(surfaceContainerHighest)
  THEME_COLOR(onSurface)
  THEME_COLOR(onSurfaceVariant)
  THEME_COLOR(outline)
  THEME_COLOR(outlineVariant)
  THEME_COLOR(page)
  THEME_COLOR(panel)
  THEME_COLOR(tile)
  THEME_COLOR(overlay)
  THEME_COLOR(overlayTile)
  THEME_COLOR(line)
  THEME_COLOR(overlayLine)
  THEME_COLOR(good)
  THEME_COLOR(waiting)
  THEME_COLOR(information)
  THEME_COLOR(blue)
  THEME_COLOR(orange)
  THEME_COLOR(green)
  THEME_COLOR(violet)
  THEME_COLOR(azure)
  THEME_COLOR(cyan)

 public:
  explicit ThemeColors(QObject *parent = nullptr);

  // The engine's `Theme`, for setting its inputs before the first view loads.
  static ThemeColors &of(QQmlEngine &engine);

  QColor seed() const { return m_inputs.seed; }
  SchemeVariant variant() const { return m_inputs.variant; }
  bool dark() const { return m_inputs.dark; }
  bool pureBlack() const { return m_inputs.pureBlack; }
  bool fading() const { return m_fading.state() == QVariantAnimation::Running; }
  void setSeed(const QColor &seed) { change(&Inputs::seed, seed.rgb()); }
  void setVariant(SchemeVariant variant) { change(&Inputs::variant, variant); }
  void setDark(bool dark) { change(&Inputs::dark, dark); }
  void setPureBlack(bool pureBlack) { change(&Inputs::pureBlack, pureBlack); }

 signals:
  void inputsChanged();
  void faded();
  void fadingChanged();

 private:
  struct Inputs {
    QRgb seed = 0xff08749f;
    SchemeVariant variant = SchemeVariant::content;
    bool dark = false;
    bool pureBlack = false;
    bool operator==(const Inputs &) const = default;
  };

  template <class Value>
  void change(Value Inputs::*input, Value value) {
    if (std::exchange(m_inputs.*input, value) != value) update();
  }
  void update();
  void fade();
  const ThemePalette &shown() const;

  Inputs m_inputs;
  bool m_viewsAreUp = false;
  bool m_fadeIsDue = false;
  // Worked out when the first colour is read.
  mutable std::optional<ThemePalette> m_shown;
  QVariantAnimation m_fading;
};
