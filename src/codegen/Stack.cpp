/*
 * Default answers for stacks that have nothing special to say: the folder stays as it is, and
 * prompts, patterns and file lists are empty. A stack overrides those that matter to it.
 */
#include "codegen/Stack.h"

Task<QString> Stack::scaffold(QString folder, CodeGenerationRequest, std::stop_token)
{
    co_return folder;
}

QString Stack::continuationPrompt(const QString&, const QString&, const CodeGenerationRequest&) const
{
    return {};
}

QString Stack::fixPrompt(const QString&, const QString&, const QString&, const CodeGenerationRequest&) const
{
    return {};
}

QStringList Stack::codePatterns(const CodeGenerationRequest&) const
{
    return {};
}

bool Stack::isValidReply(const QString&, const QString&, const QString&) const
{
    // Accepts any reply, so a stack that wants refusals or explanations rejected has to override
    // this.
    return true;
}

Task<BuildResult> Stack::install(QString, CodeGenerationRequest, std::stop_token)
{
    co_return {};
}

QString Stack::fileOfError(const QString&, const CodeGenerationRequest&) const
{
    return {};
}

QStringList Stack::compiledFiles(const CodeGenerationRequest&) const
{
    return {};
}

Task<StackFinish> Stack::finish(QString, QStringList, CodeGenerationRequest, std::stop_token)
{
    co_return {};
}
