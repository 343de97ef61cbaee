#include "codegen/PromptBuilder.h"

#include "base/TextTemplate.h"

using namespace Qt::StringLiterals;

QString PromptBuilder::buildCodeContinuationPrompt(const QString& appName, const QString& stackName,
                                                   const QString& path, const QString& code)
{
    static const TextTemplate prompt(u":/codegen/continuation.txt"_s);
    return prompt.fill(
        {{u"path"_s, path}, {u"app"_s, appName}, {u"stack"_s, stackName}, {u"end"_s, code.section(u'\n', -40)}});
}

QString PromptBuilder::buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors)
{
    static const TextTemplate prompt(u":/codegen/error-fix.txt"_s);
    return prompt.fill({{u"path"_s, path}, {u"errors"_s, errors.join(u'\n')}, {u"text"_s, text}});
}
