#pragma once

#include <QHash>
#include <functional>
#include <memory>

// One provider for each key, made at its first use and kept.
//
//   Family<LoadingTag, Provider<bool>> loadingProvider;
//   Family<QString, Computed<int>> delayProvider{[this](const QString &node) { return delays.read().value(node); }};
//
//   loadingProvider(LoadingTag::proxies).set(true);
template <class Key, class Member>
class Family {
 public:
  Family() : m_make([](const Key &) { return std::make_shared<Member>(); }) {}

  template <std::invocable<const Key &> Compute>
  explicit Family(Compute compute)
      : m_make([=](const Key &key) { return std::make_shared<Member>([=] { return compute(key); }); }) {}

  Member &operator()(const Key &key) const {
    if (const auto known = m_members.constFind(key); known != m_members.cend()) return **known;
    const std::shared_ptr<Member> made = m_make(key);  // may itself ask for other members
    m_members.insert(key, made);
    return *made;
  }

 private:
  std::function<std::shared_ptr<Member>(const Key &)> m_make;
  mutable QHash<Key, std::shared_ptr<Member>> m_members;
};

// One provider for each key, which lives as long as somebody holds it; whoever asks next gets a new one.
//
//   DisposableFamily<qint64, Rules> rulesProvider{[&](qint64 id) { return std::make_shared<Rules>(database, id); }};
//
//   const std::shared_ptr<Rules> rules = rulesProvider(profile.id);
template <class Key, class Member>
class DisposableFamily {
 public:
  using Make = std::function<std::shared_ptr<Member>(const Key &)>;

  explicit DisposableFamily(Make make = [](const Key &) { return std::make_shared<Member>(); })
      : m_make(std::move(make)) {}

  std::shared_ptr<Member> operator()(const Key &key) {
    if (const auto held = m_members.value(key).lock()) return held;
    m_members.removeIf([](const auto &entry) { return entry.value().expired(); });
    const std::shared_ptr<Member> made = m_make(key);
    m_members.insert(key, made);
    return made;
  }

 private:
  Make m_make;
  QHash<Key, std::weak_ptr<Member>> m_members;
};
