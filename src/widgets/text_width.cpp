#include "text_width.h"

#include <QTextLayout>
#include <limits>

qreal TextWidth::of(QString text, const QFont &font) {
  QTextOption option;
  option.setUseDesignMetrics(true);  // as a Text does
  option.setWrapMode(QTextOption::NoWrap);
  QTextLayout layout(text.replace(u'\n', QChar::LineSeparator), font);
  layout.setTextOption(option);

  qreal width = 0;
  layout.beginLayout();
  for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
    line.setLineWidth(std::numeric_limits<int>::max());
    width = std::max(width, line.naturalTextWidth());
  }
  layout.endLayout();
  return width;
}
