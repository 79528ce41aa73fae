#include "api_status_controller.h"
#include "power_switch.h"
#include "program.h"

// Every page of the program. Its line here adds a page: the label, the view, and the properties that the view requires.
// Its entry in the navigation comes with it.
QList<Page> Program::pages() {
  return {
      {PageLabel::dashboard,
       "Tarsil/App/HomePage.qml",
       {{"settings", QVariant::fromValue(&m_settings)},
        {"apiStatus", QVariant::fromValue(&m_backend.status)},
        {"power", QVariant::fromValue(&m_power)}}},
  };
}
