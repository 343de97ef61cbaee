#include "codegen/FileRequest.h"

#include "codegen/CodeParser.h"
#include "codegen/Continuation.h"

void FileRequest::log(const QString& line) const
{
    if (service == run->service)
        run->delegate->generationDidLog(line);
}

Task<FileReply> requestFile(FileRequest file, QString prompt)
{
    const Stack& stack = *file.part.stack;
    const AIReply reply = co_await askModel(file.run, file.service, prompt);
    QString code = CodeParser::cleanCodeResponse(reply.text, stack.codePatterns(file.run->request));
    if (!CodeParser::isValidCodeResponse(code))
        co_return {code};
    // Continued before the stack looks at it: the end of a script that was cut off is what it would miss.
    code = co_await requestCodeCompletion(file, reply, code);
    co_return {code, stack.isValidReply(code, file.path, file.before)};
}
