// A plugin that ends the program with its first frame, so that its life is the time which that takes. With "show" it
// doesn't wait until the program shows its window.

#include <unistd.h>

#include <QGenericPlugin>
#include <QGuiApplication>
#include <QQuickWindow>
#include <QTimer>

class FirstFrame : public QGenericPlugin {
  Q_OBJECT
  Q_PLUGIN_METADATA(IID QGenericPluginFactoryInterface_iid FILE "first_frame.json")
 public:
  QObject *create(const QString &, const QString &argument) override {
    auto *search = new QTimer(this);
    search->callOnTimeout(this, [=, this] {
      for (QWindow *window : QGuiApplication::allWindows()) {
        auto *quick = qobject_cast<QQuickWindow *>(window);
        if (!quick) continue;
        search->stop();
        connect(quick, &QQuickWindow::frameSwapped, [] { _exit(0); });
        if (argument == "show") quick->show();
      }
    });
    search->start(0);
    return search;
  }
};
#include "first_frame.moc"
