/*
 * Turns the stored theme and application settings into what the appearance panels show, and writes
 * their choices back. Nothing is cached here: getters read the providers anew, and setters only
 * update a settings record. The provider of that record then reports the change, which raises
 * changed and lets the panels read again. The look itself is computed from the theme settings
 * together with the brightness and accent colour of the system.
 */
#include "appearance_controller.h"

#include "app_state.h"
#include "dialogs.h"
#include "records/app_settings.h"
#include "records/theme_settings.h"
#include "waiting.h"

namespace {
Brightness brightnessOf(const AppState &state) {
  switch (state.themeSettingProvider.read().themeMode) {
    case ThemeMode::light:
      return Brightness::light;
    case ThemeMode::dark:
      return Brightness::dark;
    case ThemeMode::system:
      break;
  }
  // Reached only in system mode; a fixed light or dark mode has returned before and ignores what
  // the system reports.
  return state.systemBrightnessProvider.read();
}

Look lookOf(const AppState &state) {
  const ThemeProps theme = state.themeSettingProvider.read();
  // The argument of value_or is evaluated in any case, so the accent colour is read even when the
  // user has chosen a colour. A text scale that is switched off counts as 1, whatever number is
  // stored with it.
  return {.seed = theme.primaryColor.value_or(state.accentColorProvider.read()),
          .variant = theme.schemeVariant,
          .dark = brightnessOf(state) == Brightness::dark,
          .pureBlack = theme.pureBlack,
          .textScale = theme.textScale.enable ? theme.textScale.scale : 1};
}

// An id for qtTrId, not yet a text to show.
QString nameIdOf(SchemeVariant variant) { return nameOf(variant) + "Scheme"; }
}  // namespace

AppearanceController::AppearanceController(AppState &state, Dialogs &dialogs)
    : lookProvider([&state] { return lookOf(state); }), m_state(state), m_dialogs(dialogs) {
  // The look also changes with the system's brightness or accent colour, which neither settings
  // provider reports. One new theme setting may come by two of these ways, so changed can be
  // raised more than once for it.
  connect(&lookProvider, &AnyProvider::changed, this, &AppearanceController::changed);
  connect(&state.themeSettingProvider, &AnyProvider::changed, this, &AppearanceController::changed);
  connect(&state.appSettingProvider, &AnyProvider::changed, this, &AppearanceController::changed);
}

ThemeProps AppearanceController::theme() const { return m_state.themeSettingProvider.read(); }

QColor AppearanceController::primaryColor() const {
  const std::optional<quint32> color = theme().primaryColor;
  return color ? QColor::fromRgba(*color) : QColor();
}

QString AppearanceController::locale() const { return m_state.appSettingProvider.read().locale.value_or(QString()); }

QVariantMap AppearanceController::languages() const {
  return {{"en", "English"}, {"ja", "日本語"}, {"ru", "Русский"}, {"zh_CN", "中文简体"}};
}

QColor AppearanceController::defaultColor() const {
  // Follows the brightness in force, so it can differ between light and dark mode.
  return QColor::fromRgb(m_state.systemColorSchemeProvider(brightnessOf(m_state)).read().primary);
}

void AppearanceController::setThemeMode(ThemeMode mode) {
  m_state.themeSettingProvider.update([=](ThemeProps &theme) { theme.themeMode = mode; });
}

void AppearanceController::setPureBlack(bool pureBlack) {
  m_state.themeSettingProvider.update([=](ThemeProps &theme) { theme.pureBlack = pureBlack; });
}

void AppearanceController::setPrimaryColor(const QColor &color) {
  m_state.themeSettingProvider.update([&](ThemeProps &theme) {
    // Emptied first, so that an invalid colour leaves none stored and lookOf falls back to the
    // accent colour.
    theme.primaryColor.reset();
    if (color.isValid()) theme.primaryColor = color.rgba();
  });
}

void AppearanceController::setLocale(const QString &locale) {
  m_state.appSettingProvider.update([&](AppSettingProps &app) {
    app.locale.reset();
    if (!locale.isEmpty()) app.locale = locale;
  });
}

void AppearanceController::openThemeColorDialog() {
  m_dialogs.open("Tarsil/Appearance/ThemeColorDialog.qml", {{"appearance", QVariant::fromValue(this)}});
}

void AppearanceController::chooseColorScheme() { detach(pickColorScheme()); }

QCoro::Task<> AppearanceController::pickColorScheme() {
  // The names are built in the order of this list, so the index that the dialog gives back fits
  // both.
  const QList<SchemeVariant> variants = valuesOf<SchemeVariant>();
  QStringList names;
  for (const SchemeVariant variant : variants) names.append(qtTrId(nameIdOf(variant).toLatin1().constData()));

  const auto current = variants.indexOf(theme().schemeVariant);
  const std::optional<int> chosen = co_await m_dialogs.pick(qtTrId("colorSchemes"), names, current);
  // Without a choice the stored scheme stays as it is.
  if (!chosen) co_return;
  m_state.themeSettingProvider.update([&](ThemeProps &theme) { theme.schemeVariant = variants[*chosen]; });
}

QString AppearanceController::schemeNameId() const { return nameIdOf(theme().schemeVariant); }
