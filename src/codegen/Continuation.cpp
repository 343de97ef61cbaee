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
} // namespace

Task<QString> requestCodeCompletion(FileRequest file, QString code)
{
    constexpr int rounds = 5;
    const CodeGenerationRequest& request = file.run->request;
    const Stack& stack = *file.part.stack;
    for (int round = 1; round <= rounds && !CodeParser::isCodeComplete(code); ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        // The last line may have been cut in the middle of a word. Nobody can tell where a reply goes on in it, so the
        // model doesn't see that line, and writes it anew.
        const QString wholeLines = code.section(u'\n', 0, -2);
        const QString prompt = PromptBuilder::buildCodeContinuationPrompt(stack, request, file.path, wholeLines);
        const QString reply = co_await askModel(file.run, file.service, prompt);
        const QString piece = CodeParser::cleanContinuation(reply, stack.codePatterns(request));
        if (piece.isEmpty()) {
            file.log(u"⚠ Empty continuation received"_s);
            break;
        }
        code = joined(wholeLines, piece);
        if (CodeParser::isCodeComplete(code))
            file.log(u"✓ Code completed after %1 continuation round(s)"_s.arg(round));
    }
    if (!CodeParser::isCodeComplete(code))
        file.log(u"⚠ Code may still be incomplete after %1 rounds"_s.arg(rounds));
    co_return code;
}
