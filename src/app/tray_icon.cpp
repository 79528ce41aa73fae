#include "tray_icon.h"

#include <QFontDatabase>
#include <QMenu>
#include <QPainter>
#include <cmath>

#include "app_state.h"
#include "mac_front.h"
#include "shield_mark.h"

constexpr int height = 18;  // of the icon, and of the two lines beside it
constexpr int scale = 2;    // drawn for the finest screens

// Other systems' trays have room for a square alone: there the speeds stand in the tool tip.
#ifdef Q_OS_MACOS
constexpr bool hasRoomForTitle = true;
#else
constexpr bool hasRoomForTitle = false;
#endif

static QString trayTrafficValue(double bytes) {
  int unit = 0;
  for (; bytes >= 1024 && unit < 4; ++unit) bytes /= 1024;
  return QStringLiteral("%1 %2").arg(std::round(bytes), 0, 'f', 0).arg(QStringList{"B", "KB", "MB", "GB", "TB"}[unit]);
}

QString traySpeedText(const Traffic &traffic) {
  return trayTrafficValue(traffic.up) + "/s\n" + trayTrafficValue(traffic.down) + "/s";
}

// Black on nothing: the menu bar gives it its colour. An icon can't have a text beside it, so that is part of it.
static QIcon trayPicture(const QString &title) {
  QFont font = QFontDatabase::systemFont(QFontDatabase::GeneralFont);
  font.setPixelSize(height / 2);
  // As wide for all figures, or the icons beside it would move every second.
  const int textWidth = title.isEmpty() ? 0 : QFontMetrics(font).horizontalAdvance(" 1024 MB/s");

  QPixmap picture(QSize(height + textWidth, height) * scale);
  picture.setDevicePixelRatio(scale);
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setFont(font);
  QRect line(height, 0, textWidth, height / 2);
  for (const QString &speed : title.split('\n')) {
    painter.drawText(line, Qt::AlignRight | Qt::AlignVCenter | Qt::TextDontClip, speed);
    line.translate(0, line.height());
  }
  drawShield(painter, QSizeF(height, height), Qt::black, 2);
  painter.end();

  QIcon icon(picture);
  icon.setIsMask(true);
  return icon;
}

TrayIcon::TrayIcon(const AppState &state, const TrayMenu &menu) : m_state(state), m_items(menu) {
  connect(&m_icon, &QSystemTrayIcon::activated, this, [this](QSystemTrayIcon::ActivationReason reason) {
    if (reason == QSystemTrayIcon::Trigger) emit clicked();
    if (reason == QSystemTrayIcon::Context) openMenu();
  });
  state.trayTitleStateProvider.listen(this, [this](const auto &, const TrayTitleState &title) {
    if (m_icon.isVisible()) draw(title);
  });
}

void TrayIcon::setShown(bool shown) {
  if (shown) draw(m_state.trayTitleStateProvider.read());
  m_icon.setVisible(shown);
}

void TrayIcon::draw(const TrayTitleState &state) {
  const QString title = state.showTrayTitle ? traySpeedText(state.traffic) : QString();
  if (std::exchange(m_drawnTitle, title) == title) return;
  m_icon.setIcon(trayPicture(hasRoomForTitle ? title : QString()));
  m_icon.setToolTip(hasRoomForTitle || title.isEmpty() ? "Tarsil" : "Tarsil\n" + title);
}

void TrayIcon::openMenu() {
  delete m_menu;
  m_menu = new QMenu;
  m_menu->setAttribute(Qt::WA_DeleteOnClose);
  fill(*m_menu, m_items.items());
  bringMacToFront();  // the system shows nothing of a program that is hidden
  m_menu->popup(QCursor::pos());
  m_menu->activateWindow();
}

void TrayIcon::fill(QMenu &menu, const QList<TrayItem> &items) {
  for (const TrayItem &item : items) {
    const QString label = QString(item.label).replace('&', "&&");
    if (label.isEmpty()) {
      menu.addSeparator();
    } else if (!item.action) {
      fill(*menu.addMenu(label), item.items);
    } else {
      QAction *entry = menu.addAction(label);
      entry->setCheckable(item.checked.has_value());
      entry->setChecked(item.checked.value_or(false));
      connect(entry, &QAction::triggered, this, [this, action = item.action] {
        action();
        emit itemChosen();
      });
    }
  }
}
