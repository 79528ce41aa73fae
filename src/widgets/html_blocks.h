#pragma once

#include <QQmlEngine>
#include <QUrl>

// A part of a text that came as HTML: words, or a picture.
struct HtmlBlock {
  Q_GADGET
  Q_PROPERTY(QString text MEMBER text)
  Q_PROPERTY(int heading MEMBER heading)
  Q_PROPERTY(QString mark MEMBER mark)
  Q_PROPERTY(int depth MEMBER depth)
  Q_PROPERTY(bool quoted MEMBER quoted)
  Q_PROPERTY(bool goesOn MEMBER goesOn)
  Q_PROPERTY(QUrl picture MEMBER picture)

 public:
  // Written anew for Text.StyledText, with nothing but bold, italics, line breaks and links.
  QString text;
  // 1 to 6, or 0.
  int heading = 0;
  // Before an item of a list: "•" or "2."
  QString mark;
  // In how many lists it stands.
  int depth = 0;
  bool quoted = false;
  // The next block belongs to the same list or quote.
  bool goesOn = false;
  QUrl picture;
};

// Where a link or picture leads: http and https alone, seen from `base`. Invalid if it is refused.
QUrl admittedAddress(const QString &text, const QUrl &base);

// Takes the operator's HTML apart. It comes from outside, so the time it takes grows with its length alone, whatever
// stands in it, and what is too long to be read by anybody is cut.
QList<HtmlBlock> htmlBlocks(const QString &html, const QUrl &base);

// The same for HtmlView.
class HtmlText : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON

 public:
  Q_INVOKABLE static QVariantList blocks(const QString &html, const QUrl &base);
};
