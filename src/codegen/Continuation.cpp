#include "codegen/Continuation.h"

#include "codegen/CodeParser.h"
#include "codegen/PromptBuilder.h"

using namespace Qt::StringLiterals;

namespace {
/// Models may begin anew with the whole file.
QString joined(const QString& code, const QString& piece)
{
    return piece.startsWith(code.section(u'\n', 0, 0)) ? piece : code + u'\n' + piece;
}

/// Models may end too early without being cut off, and may be cut off in what they say after the code.
bool isComplete(const QString& code, const AIReply& reply)
{
    const bool isCutOff = reply.isCutOff && reply.text.trimmed().endsWith(code.section(u'\n', -1));
    return !isCutOff && CodeParser::isCodeComplete(code);
}
} // namespace

Task<QString> requestCodeCompletion(FileRequest file, AIReply reply, QString code)
{
    constexpr int rounds = 5;
    const CodeGenerationRequest& request = file.run->request;
    const Stack& stack = *file.part.stack;
    for (int round = 1; round <= rounds && !isComplete(code, reply); ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        // The last line may have been cut in the middle of a word. Nobody can tell where a reply goes on in it, so the
        // model doesn't see that line, and writes it anew.
        const QString wholeLines = code.section(u'\n', 0, -2);
        const QString prompt = PromptBuilder::buildCodeContinuationPrompt(stack, request, file.path, wholeLines);
        reply = co_await askModel(file.run, file.service, prompt);
        const QString piece = CodeParser::cleanContinuation(reply.text, stack.codePatterns(request));
        if (piece.isEmpty()) {
            file.log(u"⚠ Empty continuation received"_s);
            break;
        }
        code = joined(wholeLines, piece);
        if (isComplete(code, reply))
            file.log(u"✓ Code completed after %1 continuation round(s)"_s.arg(round));
    }
    if (!isComplete(code, reply))
        file.log(u"⚠ Code may still be incomplete after %1 rounds"_s.arg(rounds));
    co_return code;
}
