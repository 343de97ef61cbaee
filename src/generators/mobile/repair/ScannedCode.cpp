/*
 * Keeps a text next to a blanked copy of equal length, so a position found in one is valid in the
 * other. Brackets are paired once, on the copy, and the functions that move between brackets use
 * those pairs to jump over nested ones. Patterns run on the original text instead, and matches
 * that begin or end outside code are dropped.
 */
#include "generators/mobile/repair/ScannedCode.h"

namespace {
// An opener and its closer must have the same index in both lists.
constexpr QStringView openers = u"([{";
constexpr QStringView closers = u")]}";
} // namespace

ScannedCode::ScannedCode(QString text, Syntax syntax)
    : m_text(std::move(text)), m_syntax(syntax), m_kinds(scanCode(m_text, syntax)), m_code(m_text)
{
    for (qsizetype at = 0; at < m_code.size(); ++at) {
        // Blanking has to be finished before the brackets are paired, or those in strings would
        // count.
        if (kindAt(at) != CharacterKind::code && m_text.at(at) != u'\n')
            m_code[at] = u' ';
    }
    pairBrackets();
}

// A closer that doesn't fit the last open bracket is counted and otherwise ignored, and the opener
// keeps waiting. "(])" has an imbalance of 1, and "(]" has 2.
void ScannedCode::pairBrackets()
{
    QList<qsizetype> open;
    for (qsizetype at = 0; at < m_code.size(); ++at) {
        const qsizetype closes = closers.indexOf(m_code.at(at));
        if (openers.contains(m_code.at(at))) {
            open << at;
        } else if (closes >= 0 && !open.isEmpty() && m_code.at(open.last()) == openers[closes]) {
            m_partners[at] = open.last();
            m_partners[open.takeLast()] = at;
        } else if (closes >= 0) {
            ++m_imbalance;
        }
    }
    m_imbalance += open.size();
}

QList<QRegularExpressionMatch> ScannedCode::matches(const QRegularExpression& pattern) const
{
    // Positions outside the text count as code. This accepts an empty match at the very end, and
    // it stops the loop below.
    const auto isCode = [&](qsizetype at) {
        return at < 0 || at >= m_text.size() || kindAt(at) == CharacterKind::code;
    };
    QList<QRegularExpressionMatch> found;
    // Each new search checks the encoding of the whole text again, so a search is used for as long as possible.
    for (auto search = pattern.globalMatch(m_text); search.hasNext();) {
        const QRegularExpressionMatch match = search.next();
        qsizetype at = match.capturedStart();
        // For an empty match, the end minus 1 would lie before the start, so the start is checked
        // instead.
        if (isCode(at) && isCode(std::max(at, match.capturedEnd() - 1))) {
            found << match;
            continue;
        }
        // The rejected match may hide another one that begins in the code inside it.
        do
            ++at;
        while (!isCode(at) || (at < m_text.size() && m_text.at(at).isLowSurrogate()));
        // If no code follows inside the rejected match, the running search simply goes on after
        // it. A new one must not begin in the middle of a surrogate pair, because the check of the
        // encoding is turned off.
        if (at < match.capturedEnd())
            search = pattern.globalMatch(m_text, at, QRegularExpression::NormalMatch,
                                         QRegularExpression::DontCheckSubjectStringMatchOption);
    }
    return found;
}

QString ScannedCode::replaced(const QRegularExpression& pattern, const Rewrite& rewrite) const
{
    QString result;
    qsizetype copiedEnd = 0;
    // Matches come in order and don't overlap, so one walk is enough. Inserted text isn't searched
    // again.
    for (const QRegularExpressionMatch& match : matches(pattern)) {
        result += QStringView(m_text).sliced(copiedEnd, match.capturedStart() - copiedEnd);
        result += rewrite(match);
        copiedEnd = match.capturedEnd();
    }
    return copiedEnd == 0 && result.isEmpty() ? m_text : result.append(QStringView(m_text).sliced(copiedEnd));
}

qsizetype ScannedCode::enclosing(qsizetype position) const
{
    // Begins before the position, so for a bracket this gives the one around it. A closer without
    // a partner is stepped over like any other character.
    while (--position >= 0 && !openers.contains(m_code.at(position))) {
        if (closers.contains(m_code.at(position)))
            position = m_partners.value(position, position);
    }
    return position;
}

qsizetype ScannedCode::endOfArgument(qsizetype position) const
{
    // Commas in nested brackets don't count. In `f(a(1, 2), b)`, the walk from 2 jumps from the
    // bracket at 3 to its partner at 8 and stops at the comma at 9. If nothing ends the argument,
    // the result is the size of the text.
    for (; position < m_code.size() && m_code.at(position) != u',' && !closers.contains(m_code.at(position));
         ++position) {
        if (openers.contains(m_code.at(position)))
            position = m_partners.value(position, position);
    }
    return position;
}
