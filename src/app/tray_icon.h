#pragma once

#include <QPointer>
#include <QSystemTrayIcon>

#include "tray_menu.h"

class QMenu;

// The program's icon in the menu bar, beside it how fast the traffic goes. A click brings the window, a right click the
// menu.
class TrayIcon : public QObject {
  Q_OBJECT
 public:
  TrayIcon(const AppState &state, const TrayMenu &menu);

  void setShown(bool shown);

 signals:
  void clicked();
  void itemChosen();  // after what it does has begun

 private:
  void draw(const TrayTitleState &title);
  void openMenu();
  void fill(QMenu &menu, const QList<TrayItem> &items);

  const AppState &m_state;
  const TrayMenu &m_items;
  QSystemTrayIcon m_icon{qApp};
  std::optional<QString> m_drawnTitle;
  QPointer<QMenu> m_menu;
};

// Two lines, up and down: "12 KB/s\n2 MB/s".
QString traySpeedText(const Traffic &traffic);
