#pragma once

#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickWindow>
#include <memory>

struct WindowProps;

// The program's one window, from the splash on. It never closes by itself: whoever runs the program decides.
class AppWindow : public QObject {
  Q_OBJECT
 public:
  explicit AppWindow(QQmlEngine &engine);
  ~AppWindow() override;

  // Size and title bar, while it is still hidden. Where it stood the last time isn't restored.
  void configure(const WindowProps &stored, int osVersion);

  // Replaces what it shows. The properties are those that the view requires.
  void showView(const QString &name, const QVariantMap &properties = {});

  // Another language: also texts that C++ gave, which tell of no change then.
  void readTextsAnew();

  void appear();
  void hide();

  QQuickWindow &window() { return *m_window; }

 signals:
  void closeRequested();
  void hideRequested();  // by the keys that close a window

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  void followFullScreen(const QWindowStateChangeEvent &change);
  std::unique_ptr<QObject> make(const QString &name, const QVariantMap &properties = {});

  QQmlEngine &m_engine;
  QQmlContext m_context{&m_engine};  // of all views
  std::unique_ptr<QQuickWindow> m_window;
  std::unique_ptr<QObject> m_view;
  Qt::WindowStates m_beforeFullScreen;
  bool m_isLeavingFullScreen = false;  // to be hidden
};
