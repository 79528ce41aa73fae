#pragma once

#include <QColor>

#include "app_state.h"
#include "dialogs.h"

// What the theme is made of.
struct Look {
  QRgb seed;
  SchemeVariant variant;
  bool dark;
  bool pureBlack;
  double textScale;
  bool operator==(const Look &) const = default;
};

// Changes theme and language for the panels that choose them.
class AppearanceController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the program")
  // Of the theme if the user had chosen no colour.
  Q_PROPERTY(QColor defaultColor READ defaultColor NOTIFY lookChanged)

 public:
  AppearanceController(AppState &state, Dialogs &dialogs);

  Computed<Look> lookProvider;
  QColor defaultColor() const;

  Q_INVOKABLE void setThemeMode(Settings::ThemeMode mode);
  Q_INVOKABLE void setPureBlack(bool pureBlack);
  Q_INVOKABLE void setPrimaryColor(const QVariant &color);  // null for the system's
  Q_INVOKABLE void setLocale(const QString &locale);        // empty for the system's

  Q_INVOKABLE void openThemeColorDialog();
  Q_INVOKABLE void chooseColorScheme();

  // For texts: the id of a variant's name, and a stored colour.
  Q_INVOKABLE static QString schemeNameId(ColorSchemes::SchemeVariant variant);
  Q_INVOKABLE static QColor colorOf(quint32 stored) { return QColor::fromRgba(stored); }

 signals:
  void lookChanged();

 private:
  QCoro::Task<> pickColorScheme();

  AppState &m_state;
  Dialogs &m_dialogs;
};
