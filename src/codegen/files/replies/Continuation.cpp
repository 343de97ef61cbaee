#include "codegen/files/replies/Continuation.h"

#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/replies/CodeParser.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// How many lines at the beginning of the piece repeat the end of the code. Brackets alone don't count.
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

/// Appends the piece to the code. If the piece begins like the code, it's the whole file again, unless it's shorter.
QString joined(const QString& code, const QString& piece)
{
    if (piece.startsWith(code.section(u'\n', 0, 0)))
        return piece.size() < code.size() ? code : piece;
    const QStringList lines = code.split(u'\n');
    const QStringList further = piece.split(u'\n');
    return (lines + further.sliced(repeatedLines(lines, further))).join(u'\n');
}

/// Whether the backend cut off the code itself, and not just what the model says after it.
bool wasCutOff(const QString& code, const AIReply& reply)
{
    return reply.isCutOff && reply.text.trimmed().endsWith(code.section(u'\n', -1));
}

/// Whether the code is complete. Models may also stop too early on their own.
bool isComplete(const QString& code, const AIReply& reply)
{
    return !wasCutOff(code, reply) && CodeParser::isCodeComplete(code);
}

/// Whether the piece has only comments, such as "// The file is already complete."
bool isRemark(const QString& piece)
{
    static const QRegularExpression comments(uR"(\A(\s*(#|//|--|/\*).*)+\z)"_s);
    return piece.contains(comments);
}

/// A closing bracket at the start of the piece closes what is open at the end of the code. If that end isn't inside a
/// block, the bracket would close something further up, and swallow everything in between.
bool closesPreviousBlock(const QString& code, const QString& piece)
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
    std::optional<QString> possiblyComplete; // the code at the point where the model first ended it on its own
    for (int round = 1; round <= rounds; ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        const bool isCut = wasCutOff(code, reply);
        if (!isCut && !possiblyComplete)
            possiblyComplete = code;
        // The code may have been cut off in the middle of a word, and the model might not continue right there. So
        // leave out the last line, and let the model write it again.
        const QString wholeLines = isCut ? code.section(u'\n', 0, -2) : code;
        QString prompt = file.stack->continuationPrompt(file.planned, wholeLines);
        if (file.replacesFile)
            prompt.prepend(u"This was the task:\n\n%1\n\n---\n\n"_s.arg(task));
        reply = co_await askModel(file.run, file.service, prompt);
        const QString piece =
            CodeParser::cleanContinuation(reply.text, file.stack->traits().codePatterns, file.planned.path);
        if (piece.isEmpty() || (!isCut && (isRemark(piece) || closesPreviousBlock(code, piece)))) {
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
    co_return possiblyComplete;
}
