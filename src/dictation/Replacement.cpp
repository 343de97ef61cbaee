#include "dictation/Replacement.h"

#include "ui/markdown/MarkdownForClipboard.h"
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {
QString withoutIndentation(QString code)
{
    static const QRegularExpression indentation(uR"(^\s+)"_s, QRegularExpression::MultilineOption);
    return code.remove(indentation).trimmed();
}

/// Whether the model has only changed the code's indentation, which means that the user asked for that. There are two
/// exceptions. If unchanged code begins at the left margin, the model has dropped its indentation. If only the first
/// line is different, the selection began after the indentation.
bool isReindented(const QString& selection, const QString& code)
{
    const auto lastLineOf = [](const QString& text) {
        return MarkdownLine::indentation(QStringView(text).sliced(text.lastIndexOf(u'\n') + 1));
    };
    return MarkdownLine::indentation(code) > 0 && lastLineOf(code) != lastLineOf(selection) &&
           withoutIndentation(code) == withoutIndentation(selection);
}

/// The position after the last bracket that this line leaves open, or 0 if there's none.
qsizetype afterOpenBracket(const QString& line)
{
    qsizetype closed = 0;
    for (qsizetype i = line.size(); i-- > 0;) {
        if (u")]}"_s.contains(line[i]))
            ++closed;
        else if (u"([{"_s.contains(line[i]) && closed-- == 0)
            return i + 1;
    }
    return 0;
}

/// Where the next line begins: below this one, indented, or below the contents of the open bracket.
enum class Next { below, inBlock, inBracket };

Next nextOf(const QString& line)
{
    static const QRegularExpression opensBlock(uR"([:{(\[](\s+(#|//).*)?\s*$)"_s);
    return line.contains(opensBlock) ? Next::inBlock : afterOpenBracket(line) > 0 ? Next::inBracket : Next::below;
}

/// The column in which the selection's first line begins. If the selection starts with the first letter, only the next
/// line shows the indentation.
qsizetype firstColumn(const QStringList& selection, const QStringList& code)
{
    const qsizetype indentation = MarkdownLine::indentation(selection.first());
    if (indentation > 0 || selection.size() == 1)
        return indentation;
    const qsizetype below = MarkdownLine::indentation(selection[1]);
    if (nextOf(selection.first()) != Next::inBlock)
        return std::max<qsizetype>(below - afterOpenBracket(selection.first()), 0);
    for (qsizetype i = 1; i < code.size(); ++i) {
        const qsizetype step = MarkdownLine::indentation(code[i]) - MarkdownLine::indentation(code[i - 1]);
        if (nextOf(code[i - 1]) == Next::inBlock && step > 0)
            return std::max<qsizetype>(below - step, 0);
    }
    return 0;
}

/// How much further to the left the lines after the first one begin now. This is clear from the first line in a block,
/// or from a line that is otherwise the same.
qsizetype shiftAfterFirstLine(const QStringList& selection, const QStringList& code)
{
    const auto shift = [](const QString& before, const QString& now) {
        return MarkdownLine::indentation(before) - MarkdownLine::indentation(now);
    };
    for (qsizetype i = code.size(); nextOf(code.first()) != Next::inBlock && --i > 0;) {
        const auto isSame = [&](const QString& line) { return line.trimmed() == code[i].trimmed(); };
        const auto same = std::find_if(selection.rbegin(), selection.rend() - 1, isSame);
        if (same != selection.rend() - 1)
            return shift(*same, code[i]);
    }
    return shift(selection[1], code[1]);
}

QStringList linesWithText(const QString& code)
{
    QStringList lines = code.split(u'\n');
    lines.removeIf([](const QString& line) { return line.trimmed().isEmpty(); });
    return lines;
}

/// How much further a block is probably indented than this line.
QString stepBelow(const QString& line)
{
    return line.startsWith(u'\t') ? u"\t"_s : u"    "_s;
}

/// The indentation that is missing in the lines after the first one, because models begin code at the left margin.
QString missingIndentation(const QStringList& selection, const QStringList& code)
{
    if (code.size() < 2 || selection.isEmpty())
        return {};
    const bool isOneLine = selection.size() == 1;
    const qsizetype next = MarkdownLine::indentation(code[1]);
    const Next kind = nextOf(code.first());
    qsizetype missing = 0;
    if (!isOneLine && kind == nextOf(selection.first()))
        missing = shiftAfterFirstLine(selection, code);
    else if (const qsizetype column = firstColumn(selection, code); next < column + (kind == Next::inBlock))
        missing = column;
    const QString leastIndentation =
        *std::ranges::min_element(selection.begin() + !isOneLine, selection.end(), {}, &MarkdownLine::indentation);
    return leastIndentation.first(std::clamp<qsizetype>(missing, 0, MarkdownLine::indentation(leastIndentation)));
}

/// Models indent most languages by four spaces, and some by two.
QString indentedByTabs(QString code)
{
    static const QRegularExpression two(uR"((?:^|\G)  )"_s, QRegularExpression::MultilineOption);
    static const QRegularExpression four(uR"((?:^|\G)    )"_s, QRegularExpression::MultilineOption);
    static const QRegularExpression onlyTwo(uR"(^  \S)"_s, QRegularExpression::MultilineOption);
    return code.replace(code.contains(onlyTwo) ? two : four, u"\t"_s);
}

QString indentedLike(const QString& selection, QString code)
{
    if (selection.startsWith(u'\t') || selection.contains(u"\n\t"))
        code = indentedByTabs(code);
    QStringList lines = code.split(u'\n');
    const QString missing = missingIndentation(linesWithText(selection), linesWithText(code));
    for (QString& line : lines)
        line = line.trimmed().isEmpty() ? line : missing + line;
    lines.first() = selection.first(MarkdownLine::indentation(selection)) + lines.first().trimmed();
    return lines.join(u'\n');
}

/// Moves the code to the left margin, and then to the right by this indentation. Like it, the code then uses tabs or
/// spaces.
QString movedTo(const QString& indentation, const QString& code)
{
    const auto isBlank = [](const QString& line) { return line.trimmed().isEmpty(); };
    QStringList lines = (indentation.startsWith(u'\t') ? indentedByTabs(code) : code).split(u'\n');
    qsizetype margin = code.size();
    for (const QString& line : lines)
        margin = isBlank(line) ? margin : std::min(margin, MarkdownLine::indentation(line));
    for (QString& line : lines)
        line = isBlank(line) ? line : indentation + line.sliced(margin);
    return lines.join(u'\n');
}

const QRegularExpression& continuation()
{
    static const QRegularExpression start(uR"(^(?:[)\],;]|\.\w+\(|(?:and|or)\b|[+*/%=<>&|!?]+\s))"_s);
    return start;
}

QString withoutComment(QString line)
{
    static const QRegularExpression comment(uR"(^\s*/?\*.*|(?:^|\s+)(?:#|//|--\s).*)"_s);
    return line.remove(comment);
}

/// Where the next line begins, apart from what a comment may say. In Python, // is an operator.
Next nextBelow(const QString& line)
{
    return std::min(nextOf(line), nextOf(withoutComment(line)));
}

/// Whether this line is a whole statement, so that the code begins on the next one. If the user has typed a space or an
/// operator, or is in a string or in brackets, the code belongs there.
bool isComplete(const QString& line, const QString& code)
{
    static const QRegularExpression unfinished(uR"([\s.,=+\-*/%&|!?<(\[]$|[=-]>$|::$)"_s);
    static const QRegularExpression wordEnd(uR"([\w)\]}"'`;:{]$)"_s, QRegularExpression::UseUnicodePropertiesOption);
    static const QRegularExpression word(uR"(^[\w@#"'/])"_s, QRegularExpression::UseUnicodePropertiesOption);
    const QString statement = withoutComment(line);
    const bool isInString =
        std::ranges::any_of(u"\"'`"_s, [&](QChar quote) { return statement.count(quote) % 2 == 1; });
    if (line.back().isSpace() || statement.contains(unfinished) || isInString || nextBelow(line) == Next::inBracket)
        return false;
    const bool wouldTouch = statement.size() < line.size() || (statement.contains(wordEnd) && code.contains(word));
    return code.contains(u'\n') || wouldTouch || code.contains(continuation());
}

/// Whether the code begins with a function or class that ends where the indentation does, as in Python.
bool isDefinition(const QString& code)
{
    static const QRegularExpression header(
        uR"(\A(?:@.*\n)*(?:(?:async )?def \w+\([\s\S]*?\)(?: ->.*)?|class \w.*):\h*(?:#.*)?$)"_s,
        QRegularExpression::MultilineOption);
    return code.contains(header);
}

/// The indentation for code after a line with this one. In Python, a new function would otherwise be part of the last
/// one. In most other languages, brackets decide that. `below` is the indentation of the next line, which must not
/// become part of the new function.
QString levelOf(const QString& code, const QString& indentation, const QString& below = {})
{
    // A class without a base or methods usually has the options of the class around it.
    static const QRegularExpression member(uR"(\A(?:@.*\n)*(?:@staticmethod|(?:async )?def \w+\(\s*(?:self|cls)\b))"
                                           uR"(|\Aclass \w+:(?![\s\S]*\bself\b))"_s);
    if (!isDefinition(code))
        return indentation;
    const qsizetype level = code.contains(member) ? stepBelow(indentation).size() : 0;
    return indentation.first(std::min(indentation.size(), std::max(level, below.size())));
}

/// The indentation of the first line with text after this one.
QString indentationBelow(const QString& after)
{
    const QStringList lines = linesWithText(after.sliced(std::max<qsizetype>(after.indexOf(u'\n'), 0)));
    return lines.isEmpty() ? QString() : lines.first().first(MarkdownLine::indentation(lines.first()));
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
    qsizetype end = selection.size();
    while (end > 0 && selection[end - 1].isSpace())
        --end;
    qsizetype start = 0;
    while (start < end && selection[start].isSpace())
        ++start;
    const QString before = selection.first(start);
    const QString after = selection.sliced(end);
    if (!isCode)
        return before + withSameEnding(selection, text.trimmed()) + after;
    const qsizetype line = before.lastIndexOf(u'\n') + 1;
    const bool isNewIndentation = isReindented(selection.first(end), text);
    return before.first(line) + (isNewIndentation ? text : indentedLike(selection.first(end).sliced(line), text)) +
           after;
}

QString indentationBefore(const QString& selection)
{
    const QStringList lines = linesWithText(selection);
    if (lines.size() < 2 || MarkdownLine::indentation(lines.first()) > 0)
        return {};
    const QString& below = lines[1];
    qsizetype column = firstColumn(lines, lines.sliced(1));
    if (column == 0 && nextOf(lines.first()) == Next::inBlock)
        column = MarkdownLine::indentation(below) - stepBelow(below).size();
    return below.first(std::clamp<qsizetype>(column, 0, MarkdownLine::indentation(below)));
}

QString codeInLine(const QString& line, const QString& code, const QString& after)
{
    const QString indentation = line.first(MarkdownLine::indentation(line));
    if (line.size() > indentation.size() && isComplete(line, code))
        return codeAfter(line, code, indentationBelow(after));
    const QString moved = indentation.isEmpty() ? code : movedTo(indentation, code).sliced(indentation.size());
    if (line.size() > indentation.size())
        return moved;
    const QString rest = after.section(u'\n', 0, 0);
    const bool isBeforeCode = !rest.trimmed().isEmpty();
    if (isBeforeCode && (code.contains(u'\n') || (!rest.contains(continuation()) && isComplete(code, rest))))
        return moved + u'\n' + indentation;
    const QString level = levelOf(code, indentation, indentationBelow(after));
    return level == indentation || isBeforeCode ? moved : u'\n' + movedTo(level, code);
}

QString codeAfter(const QString& last, const QString& code, const QString& below)
{
    const QString first = linesWithText(last).first();
    const QString indentation = first.first(MarkdownLine::indentation(first));
    if (last.endsWith(u'\n')) // it has replaced whole lines, and the next one is below
        return movedTo(indentation, code) + u'\n';
    const QString line = last.section(u'\n', -1);
    if (line.trimmed().isEmpty()) // it's before the text of its line
        return movedTo(line, code).sliced(line.size()) + u'\n' + line;
    const Next next = nextBelow(line);
    if (next == Next::inBracket || line.endsWith(u'=') || code.contains(continuation()))
        return (u")],;."_s.contains(code.front()) ? QString() : u" "_s) + code;
    if (next == Next::below)
        return u'\n' + movedTo(isDefinition(last.trimmed()) ? indentation : levelOf(code, indentation, below), code);
    const QString block = line.first(MarkdownLine::indentation(line));
    return u'\n' + movedTo(block + stepBelow(block), code);
}

bool hasSeveralCells(const QString& selection)
{
    static const QRegularExpression border(uR"([\t\n])"_s);
    return selection.contains(border);
}

QString replacementForCells(const QString& selection, const QString& text)
{
    if (!hasSeveralCells(selection))
        return replacementFor(selection, text, false);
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
