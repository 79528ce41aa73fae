#pragma once

#include <QSet>
#include <QStringList>

// Where a node stands, as far as its name or the backend's tags tell. Regions are two capital letters, or empty.

// A flag in the text counts before words.
QString regionCodeFromText(const QString &text);
QString regionCodeFromTags(const QStringList &tags);

// What the operator's tags for a node tell counts before its name.
QString regionOfNode(const QString &name, const QStringList &tags);

// The official codes among the texts.
QSet<QString> distinctCountryCodes(const QStringList &texts);

// For views: the flag, or a globe where the region isn't known.
QString nodeFlagText(const QString &nodeName, const QStringList &tags = {});
