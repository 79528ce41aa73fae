#pragma once

#include <QQmlEngine>
#include <QUrl>

#include "shared_result.h"

// A view that C++ wants to be shown and whose answer it waits for. QML makes the view and hands back what the user
// chose, or nothing when he closed it without a choice.
class ViewRequest : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("ViewRequests makes them")
  Q_PROPERTY(QUrl view READ view CONSTANT FINAL)
  Q_PROPERTY(QVariantMap properties READ properties CONSTANT FINAL)

 public:
  ViewRequest(const QString &view, const QVariantMap &properties) : m_view("qrc:/" + view), m_properties(properties) {
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
  }

  QUrl view() const { return m_view; }
  QVariantMap properties() const { return m_properties; }

  // Ends the request; it lives no longer than the view.
  Q_INVOKABLE void answer(const QVariant &value);
  QCoro::Task<QVariant> answered() const { return m_answer.join(); }

  // Takes the view away, because its question has lost its sense.
  void withdraw();

  // For a dialog about the program or the Mac itself. The others close when the customer is signed out.
  void outlastSession() { m_outlastsSession = true; }
  bool outlastsSession() const { return m_outlastsSession; }

 signals:
  void withdrawn();

 private:
  const QUrl m_view;
  const QVariantMap m_properties;
  SharedResult<QVariant> m_answer;
  bool m_outlastsSession = false;
};

// Asks QML for views. Who shows them connects to `requested`: DialogHost all dialogs, a PageStack the pages of one
// page. A view is named by its module and file: "Tarsil/Widgets/TextInputDialog.qml".
class ViewRequests : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")

 public:
  using QObject::QObject;
  // Whoever asked is gone, and so are his views.
  ~ViewRequests() override;

  // The answer is invalid when the user made no choice.
  QCoro::Task<QVariant> show(const QString &view, const QVariantMap &properties = {});

  // For who may want to take the view away again.
  QPointer<ViewRequest> open(const QString &view, const QVariantMap &properties = {});

 signals:
  void requested(ViewRequest *request);

 protected:
  QList<QPointer<ViewRequest>> m_open;
};
