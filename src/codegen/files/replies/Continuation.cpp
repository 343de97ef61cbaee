#include "codegen/files/replies/Continuation.h"

#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/replies/CodeParser.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// How many lines at the beginning of the piece repeat the last ones of the code. Brackets alone are no repetition.
qsizetype repeatedLines(const QStringList& code, const QStringList& piece)
{
    static const QRegularExpression word(uR"(\w{3})"_s);
    for (qsizetype count = std::min(code.size(), piece.size()); count > 0; --count) {
        const QStringList beginning = piece.first(count);
        const auto isSame = [](const QString& one, const QString& other) { return one.trimmed() == other.trimmed(); };
        if (std::ranges::equal(code.last(count), beginning, isSame) && beginning.join(u'\n').contains(word))
            return count;
    }
    return 0;
}

/// Models may begin anew with the whole file; less than there is already can't be that.
QString joined(const QString& code, const QString& piece)
{
    if (piece.startsWith(code.section(u'\n', 0, 0)))
        return piece.size() < code.size() ? code : piece;
    const QStringList lines = code.split(u'\n');
    const QStringList further = piece.split(u'\n');
    return (lines + further.sliced(repeatedLines(lines, further))).join(u'\n');
}

/// The back-end says that it cut the reply, and not just in what the model says after the code.
bool wasCut(const QString& code, const AIReply& reply)
{
    return reply.isCutOff && reply.text.trimmed().endsWith(code.section(u'\n', -1));
}

/// Models may also end too early by themselves.
bool isComplete(const QString& code, const AIReply& reply)
{
    return !wasCut(code, reply) && CodeParser::isCodeComplete(code);
}

/// "// The file is already complete."
bool isRemark(const QString& piece)
{
    static const QRegularExpression comments(uR"(\A(\s*(#|//|--|/\*).*)+\z)"_s);
    return piece.contains(comments);
}

/// A bracket closes what is open at the end. Behind a line that stands in no block it would close what was left open
/// further up, and take all between into it.
bool closesWhatLiesAbove(const QString& code, const QString& piece)
{
    static const QRegularExpression closingBracket(uR"(\A\s*[)}\]])"_s);
    static const QRegularExpression outerLine(uR"((\A|\n)\S.*\z)"_s);
    return piece.contains(closingBracket) && code.contains(outerLine);
}
} // namespace

Task<std::optional<QString>> requestCodeCompletion(FileRequest file, AIReply reply, QString code, QString task)
{
    if (isComplete(code, reply))
        co_return code;

    constexpr int rounds = 5;
    std::optional<QString> possiblyWhole; // the code when the model first ended it by itself
    for (int round = 1; round <= rounds; ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        const bool isCut = wasCut(code, reply);
        if (!isCut && !possiblyWhole)
            possiblyWhole = code;
        // A cut may lie in the middle of a word. Nobody can tell where a reply goes on in that line, so the model
        // doesn't see it, and writes it anew.
        const QString wholeLines = isCut ? code.section(u'\n', 0, -2) : code;
        QString prompt = file.stack->continuationPrompt(file.planned, wholeLines);
        if (file.replacesFile)
            prompt.prepend(u"This was the task:\n\n%1\n\n---\n\n"_s.arg(task));
        reply = co_await askModel(file.run, file.service, prompt);
        const QString piece =
            CodeParser::cleanContinuation(reply.text, file.stack->traits().codePatterns, file.planned.path);
        if (piece.isEmpty() || (!isCut && (isRemark(piece) || closesWhatLiesAbove(code, piece)))) {
            file.log(u"⚠ Empty continuation received"_s);
            break;
        }
        const QString longer = joined(wholeLines, piece);
        if (longer == wholeLines)
            break;
        code = longer;
        logLine(u"📝 [CodeGen] Code continuation round %1: added %2 chars, total now %3 chars"_s.arg(round)
                    .arg(characterCount(piece))
                    .arg(characterCount(code)));
        if (isComplete(code, reply)) {
            file.log(u"✓ Code completed after %1 continuation round(s)"_s.arg(round));
            co_return code;
        }
    }
    file.log(u"⚠ Code may still be incomplete after %1 rounds"_s.arg(rounds));
    co_return possiblyWhole;
}
