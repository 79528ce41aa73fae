#pragma once

#include <QColor>

#include "provider.h"
#include "records/theme_settings.h"

struct AppState;
class Dialogs;

// What the theme is made of.
struct Look {
  QRgb seed;
  SchemeVariant variant;
  bool dark;
  bool pureBlack;
  double textScale;
  bool operator==(const Look &) const = default;
};

// Theme and language, for the panels that choose them.
class AppearanceController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  Q_PROPERTY(Settings::ThemeMode themeMode READ themeMode NOTIFY changed)
  Q_PROPERTY(bool pureBlack READ pureBlack NOTIFY changed)
  Q_PROPERTY(QColor primaryColor READ primaryColor NOTIFY changed)  // invalid if the user has chosen none
  Q_PROPERTY(QColor defaultColor READ defaultColor NOTIFY changed)  // of the theme if he had chosen none
  Q_PROPERTY(QString schemeNameId READ schemeNameId NOTIFY changed)
  Q_PROPERTY(QString locale READ locale NOTIFY changed)      // empty for the system's
  Q_PROPERTY(QVariantMap languages READ languages CONSTANT)  // by their codes, each in its own words

 public:
  AppearanceController(AppState &state, Dialogs &dialogs);

  Computed<Look> lookProvider;

  ThemeMode themeMode() const { return theme().themeMode; }
  bool pureBlack() const { return theme().pureBlack; }
  QColor primaryColor() const;
  QColor defaultColor() const;
  QString schemeNameId() const;
  QString locale() const;
  QVariantMap languages() const;

  Q_INVOKABLE void setThemeMode(Settings::ThemeMode mode);
  Q_INVOKABLE void setPureBlack(bool pureBlack);
  Q_INVOKABLE void setPrimaryColor(const QColor &color);  // an invalid one for the system's
  Q_INVOKABLE void setLocale(const QString &locale);

  Q_INVOKABLE void openThemeColorDialog();
  Q_INVOKABLE void chooseColorScheme();

 signals:
  void changed();

 private:
  QCoro::Task<> pickColorScheme();
  ThemeProps theme() const;

  AppState &m_state;
  Dialogs &m_dialogs;
};
