#include "program_language.h"

#include <QFont>
#include <QGuiApplication>

#include "app_state.h"
#include "app_window.h"
#include "mac_menu_bar.h"
#include "records/app_settings.h"
#include "theme_colors.h"

// Chinese and Japanese draw many shared characters differently. Unless a font is named for them, the system takes that
// of its own language, which needn't be the program's.
static void nameFontFor(const QString &language, ThemeColors &theme) {
#ifdef Q_OS_MACOS
  static const QHash<QString, QString> names{{"zh_CN", "PingFang SC"}, {"ja", "Hiragino Sans"}};
#else
  static const QHash<QString, QString> names{{"zh_CN", "Noto Sans CJK SC"}, {"ja", "Noto Sans CJK JP"}};
#endif
  QFont font = QGuiApplication::font();
  QStringList families{font.family()};
  if (names.contains(language)) families.append(names[language]);
  font.setFamilies(families);
  // Qt finds a font that it has loaded by its first name and its hint, which is the language's own here: otherwise it
  // would go on with the former language's letters.
  font.setStyleHint(language == "ja" ? QFont::System : language == "zh_CN" ? QFont::SansSerif : QFont::AnyStyle);
  QGuiApplication::setFont(font);
  theme.setProperty("applicationFont", font);
}

ProgramLanguage::ProgramLanguage(const AppState &state, AppWindow &window, QQmlEngine &engine) {
  state.appSettingProvider.follow(&AppSettingProps::locale, &m_catalog,
                                  [this](const auto &locale) { m_catalog.setLanguage(locale.value_or(QString())); });
  QCoreApplication::installTranslator(&m_catalog);
  const auto nameFont = [this, &theme = ThemeColors::of(engine)] { nameFontFor(m_catalog.language(), theme); };
  nameFont();
  QObject::connect(&m_catalog, &MessageCatalog::languageChanged, &window, nameFont);
  QObject::connect(&m_catalog, &MessageCatalog::languageChanged, &window, &AppWindow::readTextsAnew);
  translateMacMenu();
  QObject::connect(&m_catalog, &MessageCatalog::languageChanged, &window, &translateMacMenu);
}

ProgramLanguage::~ProgramLanguage() { QCoreApplication::removeTranslator(&m_catalog); }
