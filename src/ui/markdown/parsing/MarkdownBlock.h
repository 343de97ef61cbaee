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
    StyledText text;      ///< lines are separated by QChar::LineSeparator
    int headingLevel = 0; ///< 1 to 4
    int listDepth = 0;    ///< how many lists contain it, including its own
    int quoteDepth = 0;
    int listsAroundQuote = 0; ///< how many lists contain the outermost quote
    QString marker;           ///< of a list item: "•", "12."

    QString code;
    QString language; ///< as written after the fence; often empty

    QList<QList<StyledText>> rows; ///< the first row is the header; all rows have the same number of cells
    QList<Qt::Alignment> alignments;

    bool operator==(const MarkdownBlock&) const = default;
};
