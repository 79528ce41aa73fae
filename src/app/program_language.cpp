#include "program_language.h"

#include <QCoreApplication>

#include "app_state.h"
#include "app_window.h"
#include "mac_menu_bar.h"
#include "records/app_settings.h"

ProgramLanguage::ProgramLanguage(const AppState &state, AppWindow &window) {
  state.appSettingProvider.follow(&AppSettingProps::locale, &m_catalog,
                                  [this](const auto &locale) { m_catalog.setLanguage(locale.value_or(QString())); });
  QCoreApplication::installTranslator(&m_catalog);
  QObject::connect(&m_catalog, &MessageCatalog::languageChanged, &window, &AppWindow::readTextsAnew);
  translateMacMenu();
  QObject::connect(&m_catalog, &MessageCatalog::languageChanged, &window, &translateMacMenu);
}

ProgramLanguage::~ProgramLanguage() { QCoreApplication::removeTranslator(&m_catalog); }
