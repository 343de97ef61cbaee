#include "codegen/PromptBuilder.h"

#include "base/TextTemplate.h"

using namespace Qt::StringLiterals;

QString PromptBuilder::buildCodeContinuationPrompt(const Stack& stack, const CodeGenerationRequest& request,
                                                   const QString& path, const QString& code)
{
    const QString end = code.section(u'\n', -40);
    if (const QString own = stack.continuationPrompt(path, end, request); !own.isEmpty())
        return own;
    static const TextTemplate general(u":/codegen/continuation.txt"_s);
    return general.fill(
        {{u"path"_s, path}, {u"app"_s, request.appName}, {u"stack"_s, stack.name(request)}, {u"end"_s, end}});
}

QString PromptBuilder::buildErrorFixPrompt(const Stack& stack, const CodeGenerationRequest& request,
                                           const QString& path, const QString& text, const QString& errors)
{
    if (const QString own = stack.fixPrompt(path, text, errors, request); !own.isEmpty())
        return own;
    static const TextTemplate general(u":/codegen/error-fix.txt"_s);
    return general.fill({{u"path"_s, path}, {u"errors"_s, errors}, {u"text"_s, text}});
}
