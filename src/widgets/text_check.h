#pragma once

#include <QQmlEngine>
#include <functional>

// Tells a dialog what is wrong with the text that a user types; an empty answer means that it is fine.
class TextCheck : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")

 public:
  using ErrorOf = std::function<QString(const QString &text)>;

  explicit TextCheck(ErrorOf errorOf) : m_errorOf(std::move(errorOf)) {}
  Q_INVOKABLE QString errorOf(const QString &text) const { return m_errorOf ? m_errorOf(text) : QString(); }

 private:
  ErrorOf m_errorOf;
};
