#include "generators/scripts/ScriptStack.h"

#include "base/Log.h"
#include "generators/scripts/ScriptFiles.h"
#include "generators/scripts/ScriptPrompts.h"
#include "generators/scripts/ScriptReplies.h"
#include "generators/scripts/ScriptTools.h"
#include "generators/scripts/ScriptTraits.h"
#include "generators/scripts/ScriptWords.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
void makeExecutable(const QString& path)
{
    const auto everybody = QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther;
    // A file system without such permissions is no reason to fail.
    if (!QFile::setPermissions(path, QFile::permissions(path) | everybody))
        logLine(u"⚠️ [Scripts] Failed to make a script executable"_s);
}

/// Empty for languages that need no explanation.
StackFinish hintForMissingInterpreter(ScriptLanguage language)
{
    if (language == ScriptLanguage::javascript)
        return {.missingProgram = u"Node.js"_s, .warning = qtTrId("generators.scripts.nodeRequired")};
    if (language == ScriptLanguage::powershell)
        return {.missingProgram = u"PowerShell"_s, .warning = qtTrId("generators.scripts.powerShellRequired")};
    return {};
}
} // namespace

bool ScriptStack::serves(const CodeGenerationRequest& request) const
{
    return request.appType == AppType::script;
}

QString ScriptStack::name(const CodeGenerationRequest& request) const
{
    return configuration(request) + u" Script"_s;
}

QString ScriptStack::configuration(const CodeGenerationRequest& request) const
{
    return displayName(request.scriptLanguage).toString();
}

Task<ToolCheck> ScriptStack::checkTools(CodeGenerationRequest request, std::stop_token stop)
{
    ToolCheck result{.name = name(request)};
    if (const QString tool = co_await ScriptTools::missingTool(request.scriptLanguage, stop); !tool.isEmpty()) {
        result.name = tool;
        result.missingToValidate = ScriptTools::notCheckedWarning(tool);
    }
    co_return result;
}

QStringList ScriptStack::filePlan(const CodeGenerationRequest& request) const
{
    return {ScriptFiles::source(request), u"README.md"_s};
}

QString ScriptStack::filePrompt(const QString&, const CodeGenerationRequest& request) const
{
    return ScriptPrompts::script(request);
}

QString ScriptStack::minimalPrompt(const QString&, const CodeGenerationRequest& request) const
{
    return ScriptPrompts::completion(request);
}

QString ScriptStack::readmePrompt(const QStringList&, const CodeGenerationRequest& request) const
{
    return ScriptPrompts::readme(request);
}

QString ScriptStack::requirementsPrompt(const CodeGenerationRequest& request) const
{
    return ScriptPrompts::requirements(request);
}

QString ScriptStack::fixPrompt(const QString&, const QString& text, const QString& errors,
                               const CodeGenerationRequest& request) const
{
    return ScriptPrompts::repair(request, text, errors);
}

QStringList ScriptStack::codePatterns(const CodeGenerationRequest& request) const
{
    return ScriptWords::lineStarts(request.scriptLanguage);
}

bool ScriptStack::isValidReply(const QString& reply, const QString& path, const QString& before) const
{
    // Models like to give only the lines that they changed, which may well pass the check.
    const bool isPart = reply.size() < before.size() / 2;
    const QString rejection = isPart ? u"Response is only a part of the script"_s
                                     : ScriptReplies::rejection(reply, ScriptFiles::languageOf(path));
    if (!rejection.isEmpty())
        logLine(u"⚠️ [Scripts] "_s + rejection);
    return rejection.isEmpty();
}

Task<BuildResult> ScriptStack::check(QString folder, CodeGenerationRequest request, std::stop_token stop)
{
    co_return co_await ScriptTools::check(folder, request, stop);
}

QString ScriptStack::fileOfError(const QString& error, const CodeGenerationRequest& request) const
{
    const QRegularExpression file(traitsOf(request.scriptLanguage).errorFile.toString());
    return file.match(error).captured(1).section(u'/', -1);
}

QStringList ScriptStack::compiledFiles(const CodeGenerationRequest& request) const
{
    const QString compiled = ScriptFiles::compiled(request);
    return compiled.isEmpty() ? QStringList() : QStringList(compiled);
}

Task<StackFinish> ScriptStack::finish(QString folder, QStringList writtenFiles, CodeGenerationRequest request,
                                      std::stop_token stop)
{
    const QString script = ScriptFiles::source(request);
    if (!writtenFiles.contains(script))
        co_return StackFinish();
    if (const QStringList compiled = compiledFiles(request); !compiled.isEmpty()) {
        const bool isCompiled = co_await ScriptTools::compile(folder, request, stop);
        co_return StackFinish{.addedFiles = isCompiled ? compiled : QStringList()};
    }
    makeExecutable(QDir(folder).filePath(script));
    const StackFinish hint = hintForMissingInterpreter(request.scriptLanguage);
    if (hint.warning.isEmpty() || (co_await ScriptTools::missingTool(request.scriptLanguage, stop)).isEmpty())
        co_return StackFinish();
    co_return hint;
}
