#pragma once

#include <QTimer>
#include <functional>

#include "provider.h"

// Brings what a view shows up to date once its sources have changed: once for all changes of a moment, and only while
// somebody sees it.
class ViewUpdate {
 public:
  ViewUpdate(std::function<bool()> isShown, std::function<void()> update) : m_isShown(std::move(isShown)) {
    m_soon.setSingleShot(true);
    m_soon.setInterval(0);
    QObject::connect(&m_soon, &QTimer::timeout, &m_soon, std::move(update));
  }

  void follow(const std::initializer_list<const AnyProvider *> &sources) {
    for (const AnyProvider *source : sources)
      QObject::connect(source, &AnyProvider::changed, &m_soon, [this] {
        if (m_isShown() && !m_soon.isActive()) m_soon.start();
      });
  }

 private:
  const std::function<bool()> m_isShown;
  QTimer m_soon;
};
