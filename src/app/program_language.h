#pragma once

#include "message_catalog.h"

class AppWindow;
class QQmlEngine;
struct AppState;

// Speaks the language of the settings. It is made before every controller, so that each of them finds its texts in a
// new language as soon as it hears of one. The views read all texts anew, whoever made them, in a font for the
// language.
class ProgramLanguage {
 public:
  ProgramLanguage(const AppState &state, AppWindow &window, QQmlEngine &engine);
  ~ProgramLanguage();

 private:
  MessageCatalog m_catalog;
};
