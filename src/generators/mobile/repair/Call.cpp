/*
 * Finds calls by name, splits them into arguments with optional labels, and removes single
 * arguments through Edits. All positions refer to the scanned source, so they are valid only for
 * that text.
 */
#include "generators/mobile/repair/Call.h"

#include "generators/mobile/repair/CodeSearch.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
Call::Argument argumentBetween(const ScannedCode& source, qsizetype start, qsizetype end)
{
    while (end > start && source.code().at(end - 1).isSpace())
        --end;
    const QString text = source.text().sliced(start, end - start);
    // `(?!=)` keeps the comparison `a == b` from becoming a label `a`. Without a label, the
    // matched length is 0 and the whole text is the value.
    const QRegularExpressionMatch label =
        pattern(source.syntax() == Syntax::kotlin ? uR"(\A(\w+)\s*=(?!=)\s*)"_s : uR"(\A(\w+)\s*:\s*)"_s).match(text);
    return {label.captured(1), text.sliced(label.capturedLength()), start, end};
}
} // namespace

QList<Call> Call::find(const ScannedCode& source, const QString& names)
{
    QList<Call> calls;
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"(\b(?<!fun |func |class |case )(%1) ?\()"_s.arg(names)))) {
        const qsizetype open = match.capturedEnd() - 1;
        Call call{match.captured(1), match.capturedStart(), open, source.matchingBracket(open)};
        // An empty list or a trailing comma leads straight to the closing parenthesis, so neither
        // adds an empty argument.
        for (qsizetype at = skipWhitespace(source, open + 1); at < call.close;) {
            const qsizetype end = source.endOfArgument(at);
            call.arguments << argumentBetween(source, at, end);
            at = skipWhitespace(source, end + 1);
        }
        // A call that is never closed has a negative position here, and is dropped.
        if (call.close >= 0)
            calls << call;
    }
    return calls;
}

const Call::Argument* Call::argument(QStringView label) const
{
    const auto found = std::ranges::find_if(arguments, [&](const Argument& any) { return any.label == label; });
    return found == arguments.end() ? nullptr : &*found;
}

// `argument` must point into this call's own list. One comma goes with it: `f(a, b)` becomes
// `f(b)` or `f(a)`.
void Call::remove(const Argument* argument, Edits& edits) const
{
    const qsizetype index = argument - arguments.data();
    if (index + 1 < arguments.size())
        edits.replace(argument->start, arguments[index + 1].start, {});
    else if (index > 0)
        edits.replace(arguments[index - 1].end, argument->end, {});
    else
        edits.replace(open + 1, close, {});
}
