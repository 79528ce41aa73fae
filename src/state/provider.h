#pragma once

#include <QObject>
#include <QProperty>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

// What providers have in common, whatever they hold. The signal may also come without a difference, so it suits views
// that read anew; who acts on a change uses listen().
class AnyProvider : public QObject {
  Q_OBJECT
 signals:
  void changed();

 protected:
  void tellSoon();
  // What a listener throws is its own trouble: it goes to the log, and the others are told all the same.
  static void tell(const std::function<void()> &listener);

  // Apart, so that whoever holds providers needn't know what all of them hold.
  struct Content {
    virtual ~Content() = default;
  };
};

// Several changes as one: listeners hear of them after the last.
void changeTogether(const std::function<void()> &change);

// A piece of the program's state. Others read it, change it and listen to its changes; a value equal to the present one
// is no change.
//
//   Provider<AppSettingProps> appSettingProvider;
//   Computed<bool> openLogsProvider{[this] { return appSettingProvider.read().openLogs; }};
//
//   appSettingProvider.update([](AppSettingProps &settings) { settings.openLogs = true; });
//   openLogsProvider.listen(this, [this](bool previous, bool next) { … });
//
// Who may only read it gets a `const Provider<T> &`.
template <class T>
class Provider : public AnyProvider {
 public:
  explicit Provider(T initial = {}) : m_content(new Held(*this, std::move(initial))) {}

  // Computed anew whenever a provider that the function reads has changed. It may run more often than needed and with
  // one of them still old, so it only computes.
  template <std::invocable Compute>
  explicit Provider(Compute compute)
      : m_content(new Held(*this, Qt::makePropertyBinding([=]() -> T { return compute(); }))) {}

  decltype(auto) read() const { return held().value(); }

  void set(T next) {
    changeTogether([&] { held() = std::move(next); });
  }

  // Changes the value as it is now, not as somebody read it before a dialog or a wait.
  template <std::invocable<T &> Change>
  void update(Change change) {
    T next = read();
    change(next);
    set(std::move(next));
  }

  // Calls callback(previous, next) after each change for as long as the owner lives. By then all that is computed from
  // the value is up to date. The callback may change any provider, this one too.
  template <class Callback>
  void listen(const QObject *owner, Callback callback) const {
    listen(std::identity(), owner, std::move(callback));
  }

  // The same for one part of the value: listen(&AppSettingProps::locale, this, …).
  template <class Part, class Callback>
  void listen(Part part, const QObject *owner, Callback callback) const {
    connect(this, &AnyProvider::changed, owner, [=, this, told = partNow(part)]() mutable {
      const auto next = partNow(part);
      if (next == told) return;
      const auto previous = std::exchange(told, next);
      tell([&] { callback(previous, next); });
    });
  }

  // Calls callback(value) now and after each change.
  template <class Callback>
  void follow(const QObject *owner, Callback callback) const {
    follow(std::identity(), owner, std::move(callback));
  }
  template <class Part, class Callback>
  void follow(Part part, const QObject *owner, Callback callback) const {
    listen(part, owner, [callback](const auto &, const auto &next) { callback(next); });
    callback(partNow(part));
  }

 private:
  template <class Part>
  auto partNow(const Part &part) const {
    return std::decay_t<std::invoke_result_t<Part, const T &>>(std::invoke(part, read()));
  }

  struct Held : Content {
    template <class Initial>
    Held(Provider &provider, Initial initial)
        : value(std::move(initial)), notifier(value.addNotifier([&provider] { provider.tellSoon(); })) {}

    QProperty<T> value;
    QPropertyNotifier notifier;
  };
  QProperty<T> &held() const { return static_cast<Held &>(*m_content).value; }

  const std::unique_ptr<Content> m_content;
};

// Computed from others and set by nobody.
template <class T>
using Computed = const Provider<T>;
