#include "dictation/Replacement.h"

#include "ui/markdown/MarkdownForClipboard.h"
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;

namespace {
/// Models indent most languages by four spaces, and some by two.
QString indentedByTabs(QString code)
{
    static const QRegularExpression two(uR"((?:^|\G)  )"_s, QRegularExpression::MultilineOption);
    static const QRegularExpression four(uR"((?:^|\G)    )"_s, QRegularExpression::MultilineOption);
    static const QRegularExpression onlyTwo(uR"(^  \S)"_s, QRegularExpression::MultilineOption);
    return code.replace(code.contains(onlyTwo) ? two : four, u"\t"_s);
}

/// Double-clicking between two words selects the space, or the punctuation mark before it.
bool isBetweenWords(const QString& selection)
{
    static const QRegularExpression gap(uR"(\A[.,;:!?…]*\h?\z)"_s);
    return selection.contains(gap);
}

/// A single word is usually selected in the middle of a sentence, but models end even "Monday" with a period.
QString withSameEnding(const QString& selection, const QString& text)
{
    static const QRegularExpression word(uR"(\A\s*[\w'’-]+\s*\z)"_s, QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression fewWords(uR"(\A[^\s.!?]+(?: [^\s.!?]+){0,2}\.\z)"_s);
    return selection.contains(word) && text.contains(fewWords) ? text.chopped(1) : text;
}
} // namespace

QString replacementFor(const QString& selection, const QString& text, bool isCode)
{
    if (selection.isEmpty())
        return text;
    const bool isOperator = isCode && !selection.front().isSpace();
    if (isBetweenWords(selection) && !isOperator && !isBetweenWords(text.left(1)))
        return u' ' + text.trimmed() + (selection.back().isSpace() ? u" "_s : QString());
    const QString selected = selection.trimmed();
    const qsizetype start = selection.indexOf(selected);
    const QString before = selection.first(start);
    const QString after = selection.sliced(start + selected.size());
    if (!isCode)
        return before + withSameEnding(selection, text.trimmed()) + after;
    const QString indentation = indentationOf(selection);
    const bool isReindented = MarkdownLine::indentation(text) > 0 &&
                              (start > 0 || indentationOf(text) != indentation) &&
                              text.simplified() == selection.simplified();
    if (isReindented) // "Indent this"
        return before.first(before.lastIndexOf(u'\n') + 1) + text + after;
    // A single line may become the beginning of a block, such as an "if" around it.
    const bool mayOpenBlock = !selected.contains(u'\n');
    return before + codeInLine(indentation, unindented(text, mayOpenBlock)) + after;
}

QString indentationOf(const QString& code, bool mayOpenBlock)
{
    static const QRegularExpression oneStep(uR"(^(?:\t| {1,4}))"_s);
    QStringList lines = code.split(u'\n');
    lines.removeIf([](const QString& line) { return line.trimmed().isEmpty(); });
    if (lines.size() > 1 && MarkdownLine::indentation(lines.first()) == 0) {
        if (lines.takeFirst().endsWith(u':') || mayOpenBlock) // in Python, a block follows
            lines.first().remove(oneStep);
    }
    const auto least = std::ranges::min_element(lines, {}, MarkdownLine::indentation);
    return least == lines.end() ? QString() : least->first(MarkdownLine::indentation(*least));
}

QString unindented(QString code, bool mayOpenBlock)
{
    code.replace(u'\n' + indentationOf(code, mayOpenBlock), u"\n"_s);
    return code.sliced(MarkdownLine::indentation(code));
}

QString codeInLine(const QString& indentation, QString code)
{
    static const QRegularExpression lineBreak(uR"(\n(?=\h*\S))"_s);
    if (indentation.startsWith(u'\t'))
        code = indentedByTabs(code);
    return code.replace(lineBreak, u'\n' + indentation);
}

bool hasSeveralCells(const QString& selection)
{
    return selection.contains(u'\t') || selection.contains(u'\n');
}

QString replacementForCells(const QString& selection, const QString& text)
{
    if (!hasSeveralCells(selection)) {
        // People put words into a cell, but models end even "Food and drinks" with a period.
        static const QRegularExpression singleSentence(uR"(\A[^.!?\n]+\.\z)"_s);
        const bool needsPeriod = selection.endsWith(u'.') || !text.contains(singleSentence);
        return replacementFor(selection, needsPeriod ? text : text.chopped(1), false);
    }
    const QString cells = withTabsBetweenCells(text).trimmed();
    const auto tabsInFirstRow = [](const QString& rows) {
        static const QRegularExpression row(uR"(\A.*[^\t\n])"_s);
        return row.match(rows).captured().count(u'\t');
    };
    static const QRegularExpression emptyCells(uR"(\A\t*)"_s);
    const qsizetype empty = emptyCells.match(selection).capturedLength();
    // The answer may have filled some of the empty cells at the start.
    const qsizetype filled = empty - (tabsInFirstRow(selection) - tabsInFirstRow(cells));
    return replacementFor(selection.sliced(std::clamp<qsizetype>(filled, 0, empty)), cells, false);
}
