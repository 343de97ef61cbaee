/*
 * Balances brackets in generated code, in one pass for surplus braces and one for missing closers.
 * Both count in source.code() but build their result from source.text(), so positions must agree
 * in the two.
 */
#include "generators/mobile/repair/BracketRepairs.h"

using namespace Qt::StringLiterals;

QString BracketRepairs::removeExtraClosingBraces(const ScannedCode& source, const RepairContext&)
{
    const QString& code = source.code();
    QString text = source.text();
    qsizetype at = code.size();
    // One `{` and three `}` give a surplus of 2. If braces are balanced or missing, the loop
    // doesn't run.
    for (qsizetype surplus = code.count(u'}') - code.count(u'{'); surplus > 0; --surplus) {
        // Searches the unchanged code backwards, so each removal leaves the positions still to
        // come intact.
        at = code.lastIndexOf(u'}', at - 1);
        text.remove(at, 1);
    }
    return text;
}

QString BracketRepairs::closeBrackets(const ScannedCode& source, const RepairContext&)
{
    if (source.imbalance() == 0)
        return source.text();
    static const QRegularExpression loop(uR"(\bfor\s*$)"_s);
    const QString& code = source.code();
    const auto missing = [&](QChar opener, QChar closer) { return code.count(opener) - code.count(closer); };
    // Limits how many brackets may be closed early: `save(task;` gives 1 and becomes
    // `save(task);`.
    qsizetype unclosed = missing(u'(', u')') + missing(u'[', u']');

    QString text;
    QList<qsizetype> open;
    const auto innermost = [&] { return open.isEmpty() ? QChar() : code.at(open.last()); };
    const auto closer = [&] { return innermost() == u'(' ? u")"_s : innermost() == u'[' ? u"]"_s : u"\n}"_s; };
    // Only the head of a loop has semicolons between parentheses.
    const auto isInLoopHead = [&] { return code.first(open.last()).right(20).contains(loop); };
    for (qsizetype at = 0; at < code.size(); ++at) {
        const QChar character = code.at(at);
        // isInLoopHead() reads open.last(), so it must come after the test of innermost(), which
        // fails if nothing is open.
        while ((character == u';' || character == u'}') && unclosed > 0 && u"(["_s.contains(innermost()) &&
               !isInLoopHead()) {
            text += closer();
            open.removeLast();
            --unclosed;
        }
        if (u"([{"_s.contains(character))
            open << at;
        else if (!open.isEmpty() && closer().back() == character)
            open.removeLast();
        else if (u")]}"_s.contains(character))
            return source.text(); // there's an extra or missing bracket further in, and any fix would be a guess
        text += source.text().at(at);
    }
    // Closes from the inside out: `f() { g([1` gets `])`, then a brace on its own line.
    for (; !open.isEmpty(); open.removeLast())
        text += closer();
    return text;
}
