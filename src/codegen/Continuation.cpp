#include "codegen/Continuation.h"

#include "codegen/CodeParser.h"
#include "codegen/PromptBuilder.h"

using namespace Qt::StringLiterals;

Task<QString> requestCodeCompletion(FileRequest file, QString code)
{
    constexpr int rounds = 5;
    const CodeGenerationRequest& request = file.run->request;
    const Stack& stack = *file.part.stack;
    for (int round = 1; round <= rounds && !CodeParser::isCodeComplete(code); ++round) {
        file.log(u"Requesting code continuation (round %1/%2)..."_s.arg(round).arg(rounds));
        const QString prompt = PromptBuilder::buildCodeContinuationPrompt(stack, request, file.path, code);
        const QString reply = co_await askModel(file, prompt);
        const QString piece = CodeParser::cleanContinuation(reply, stack.codePatterns(request));
        if (piece.isEmpty()) {
            file.log(u"⚠ Empty continuation received"_s);
            break;
        }
        code += u'\n' + piece;
        if (CodeParser::isCodeComplete(code))
            file.log(u"✓ Code completed after %1 continuation round(s)"_s.arg(round));
    }
    if (!CodeParser::isCodeComplete(code))
        file.log(u"⚠ Code may still be incomplete after %1 rounds"_s.arg(rounds));
    co_return code;
}
