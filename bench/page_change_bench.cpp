/*
 * Writes a QML page with a long list into a temporary file, shows it in the program's shell under
 * two page labels, and times how long the window takes to present a frame. One benchmark redraws
 * without touching the page, the other sets the current page label before it draws. Both build the
 * window and visit the two pages before their timed loops, and wait for frames in the same way, so
 * their figures can be compared.
 */
#include <benchmark/benchmark.h>

#include <QApplication>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQuickStyle>
#include <QQuickWindow>
#include <QTemporaryDir>

#include "app_state.h"
#include "navigation.h"
#include "toast_host.h"

// From the wish to see another page to its first frame, once both have been visited, beside a frame of a page that
// stays: at most twice as long, however many rows the pages have. It needs a screen:
// xvfb-run build/bench/page_change_bench

constexpr char pageView[] = R"(
  import QtQuick
  import Tarsil.Widgets
  AppScaffold {
    property int count
    title: count
    ScrollList {
      anchors.fill: parent
      model: parent.parent.count
      delegate: ListRow {
        required property int index
        width: ListView.view.width
        icon.name: "public"
        text: "Node " + index
        description: "Hong Kong"
      }
    }
  })";

constexpr char windowView[] = R"(
  import QtQuick
  import QtQuick.Controls
  import Tarsil.App
  ApplicationWindow {
    width: 1280; height: 820; visible: true
    Shell { anchors.fill: parent; navigation: pages }
  })";

class ShellWindow {
 public:
  explicit ShellWindow(int rows) {
    QFile view(m_folder.filePath("NodesPage.qml"));
    if (!view.open(QFile::WriteOnly)) qFatal("no place for the page");
    view.write(pageView);
    view.close();
    const auto page = [&](PageLabel label) {
      return Page{label, QUrl::fromLocalFile(view.fileName()).toString(), {{"count", rows}}};
    };
    m_navigation.emplace(state, m_toasts, QList{page(PageLabel::proxies), page(PageLabel::connections)});

    m_engine.addImportPath("qrc:/");
    // The window's QML looks this name up while it is created, so it has to be set before
    // create().
    m_engine.rootContext()->setContextProperty("pages", &*m_navigation);
    QQmlComponent component(&m_engine);
    component.setData(windowView, {});
    m_window.reset(qobject_cast<QQuickWindow *>(component.create()));
    if (!m_window) qFatal("%s", qPrintable(component.errorString()));
    for (const PageLabel label : {PageLabel::proxies, PageLabel::connections}) {
      state.currentPageLabelProvider.set(label);
      drawFrame();
    }
  }

  void drawFrame() {
    QEventLoop frame;
    // Connected before the update is asked for, so that the signal can't be missed. exec() handles
    // events until the frame is presented; a window that is never drawn would keep it waiting for
    // ever.
    QObject::connect(m_window.get(), &QQuickWindow::frameSwapped, &frame, &QEventLoop::quit);
    m_window->update();
    frame.exec();
  }

  AppState state;

 private:
  const QTemporaryDir m_folder;
  ToastHost m_toasts;
  // Members are destroyed from the last to the first: the window goes before its engine, and the
  // engine before the navigation that its context points to.
  std::optional<Navigation> m_navigation;
  QQmlEngine m_engine;
  std::unique_ptr<QQuickWindow> m_window;
};

void frameOfTheSamePage(benchmark::State &run) {
  ShellWindow shell(int(run.range(0)));
  for (auto _ : run) shell.drawFrame();
}

void changeOfThePage(benchmark::State &run) {
  ShellWindow shell(int(run.range(0)));
  bool first = false;
  for (auto _ : run) {
    shell.state.currentPageLabelProvider.set(std::exchange(first, !first) ? PageLabel::proxies
                                                                          : PageLabel::connections);
    shell.drawFrame();
  }
}

// The argument is the number of rows. Real time counts, since waiting for a frame takes hardly any
// processor time.
BENCHMARK(frameOfTheSamePage)->Arg(100)->Arg(2000)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(changeOfThePage)->Arg(100)->Arg(2000)->UseRealTime()->Unit(benchmark::kMillisecond);

int main(int argc, char **argv) {
  // Has to be set before the first Quick window exists. With this loop, frames are drawn on the
  // main thread.
  qputenv("QSG_RENDER_LOOP", "basic");
  const QApplication application(argc, argv);
  QQuickStyle::setStyle("Basic");
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
