#pragma once

#include "message_catalog.h"

class AppWindow;
struct AppState;

// Speaks the language of the settings. It is made before every controller, so that each of them finds its texts in a
// new language as soon as it hears of one. The views read all texts anew, whoever made them.
class ProgramLanguage {
 public:
  ProgramLanguage(const AppState &state, AppWindow &window);
  ~ProgramLanguage();

 private:
  MessageCatalog m_catalog;
};
