#include "codegen/Continuation.h"

#include "codegen/CodeParser.h"
#include "codegen/PromptBuilder.h"

using namespace Qt::StringLiterals;

namespace {
/// Models may begin anew: with the line in which they were cut off, or with the whole file.
QString joined(QString code, const QString& piece)
{
    if (piece.startsWith(code.section(u'\n', 0, 0)))
        return piece;
    const QString last = code.section(u'\n', -1);
    if (const QString next = piece.section(u'\n', 0, 0); next != last && next.startsWith(last))
        code.chop(last.size() + 1);
    return code + u'\n' + piece;
}
} // namespace

Task<QString> requestCodeCompletion(FileRequest file, QString code)
{
    constexpr int rounds = 5;
    const CodeGenerationRequest& request = file.run->request;
    const Stack& stack = *file.part.stack;
    for (int round = 1; round <= rounds && !CodeParser::isCodeComplete(code); ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        const QString prompt = PromptBuilder::buildCodeContinuationPrompt(stack, request, file.path, code);
        const QString reply = co_await askModel(file.run, file.service, prompt);
        const QString piece = CodeParser::cleanContinuation(reply, stack.codePatterns(request));
        if (piece.isEmpty()) {
            file.log(u"⚠ Empty continuation received"_s);
            break;
        }
        code = joined(code, piece);
        if (CodeParser::isCodeComplete(code))
            file.log(u"✓ Code completed after %1 continuation round(s)"_s.arg(round));
    }
    if (!CodeParser::isCodeComplete(code))
        file.log(u"⚠ Code may still be incomplete after %1 rounds"_s.arg(rounds));
    co_return code;
}
