#pragma once

#include <QList>
#include <QUrl>

struct TextStyle
{
    bool isBold = false;
    bool isItalic = false;
    bool isStruck = false;
    bool isCode = false;
    QUrl link;

    bool operator==(const TextStyle&) const = default;
};

struct StyledRun
{
    QString text;
    TextStyle style;

    bool operator==(const StyledRun&) const = default;
};

using StyledText = QList<StyledRun>;

struct MarkdownBlock
{
    enum class Kind { paragraph, heading, listItem, rule, code, table };

    Kind kind = Kind::paragraph;
    StyledText text;      ///< several lines are parted by QChar::LineSeparator
    int headingLevel = 0; ///< 1 to 4
    int listDepth = 0;    ///< the lists around it, its own included
    int quoteDepth = 0;
    int listsAroundQuote = 0;
    QString marker; ///< of a list item: "•", "12."

    QString code;
    QString language; ///< as written behind the fence; often empty

    QList<QList<StyledText>> rows; ///< the first is the header; all have as many cells
    QList<Qt::Alignment> alignments;

    bool operator==(const MarkdownBlock&) const = default;
};
