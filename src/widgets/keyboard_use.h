#pragma once

#include <QPointer>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>

// Whether the user works by keyboard just now. Only then the control that has the focus shows it, however it got it.
// And where he works: the Tab key goes on from a control that its own press has disabled, hidden or deleted.
class KeyboardUse : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(bool current MEMBER m_current NOTIFY changed FINAL)

 public:
  explicit KeyboardUse(QObject *parent = nullptr);

  // Lets the Tab key go from one item to another one of the same parent.
  Q_INVOKABLE static void follow(QQuickItem *item, QQuickItem *next);
  // To the control of that name, unless the user works at another one.
  Q_INVOKABLE static void comeBackTo(const QString &name, QQuickWindow *window);
  // The page begins at its beginning again, and the keyboard comes to itself, not to what had it last there.
  Q_INVOKABLE static void rewind(QQuickItem *page);
  // Whether the item is that part of a page, or stands in it.
  Q_INVOKABLE static bool isIn(QQuickItem *part, QQuickItem *item) {
    return part && (part == item || part->isAncestorOf(item));
  }

 signals:
  void changed();
  void jumped();  // by F6: to what stands above the page, or back

 protected:
  bool eventFilter(QObject *watched, QEvent *event) override;

 private:
  void leave(QQuickItem *item);
  bool goesOn(const QQuickWindow *window, const QKeyEvent &key);
  // Null where Qt finds it.
  QQuickItem *nextTo(QQuickItem *focused, bool forward) const;

  bool m_current = false;
  QPointer<QQuickItem> m_left, m_following;  // the last control that lost the focus, and the one after it
};
