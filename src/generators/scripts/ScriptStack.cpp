/*
 * Turns a request for a script into prompts, judges the replies, and hands the file to ScriptTools
 * for checking and compiling. The request's language drives most steps through `traitsOf` and
 * ScriptFiles, so they agree on one source name and, for compiled languages, one program name. The
 * same `rejection` decides whether a reply is accepted and what is remarked about code. The last
 * step makes the script executable or compiles it, then warns if an interpreter with an
 * installation hint is missing.
 */
#include "generators/scripts/ScriptStack.h"

#include "base/Log.h"
#include "codegen/files/PromptBuilder.h"
#include "codegen/files/replies/CodeParser.h"
#include "generators/scripts/ScriptFiles.h"
#include "generators/scripts/ScriptGuidance.h"
#include "generators/scripts/ScriptPrompts.h"
#include "generators/scripts/ScriptReplies.h"
#include "generators/scripts/ScriptTools.h"
#include "generators/scripts/ScriptTraits.h"
#include "generators/scripts/ScriptWords.h"
#include "generators/StandardReadme.h"

#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// Adds the execute bits to the existing permissions, because `setPermissions` replaces the whole
// set and would otherwise take away reading and writing.
void makeExecutable(const QString& path)
{
    const auto executableByAll = QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther;
    // Don't fail on a file system without such permissions.
    if (QFile::setPermissions(path, QFile::permissions(path) | executableByAll))
        logLine(u"✓ [ScriptCoordinator] Made executable: "_s + QFileInfo(path).fileName());
    else
        logLine(u"⚠️ Failed to make a script executable"_s);
}

/// Without a `#!` line, the shell would run any script as its own.
QString withFirstLine(QString code, QStringView firstLine)
{
    if (firstLine.isEmpty())
        return code;
    // Skips blank lines and comments that start with # or //, then `\K` drops them from the match.
    // So `captured` and `remove` concern only the #! line itself, and one below real code isn't
    // found.
    static const QRegularExpression named(uR"(\A(?:(?:#(?!!)|//).*\n|\s*\n)*+\K#!.*\n)"_s); // even below a title
    // Matches `#!/usr/bin/env python` but not `#!/usr/bin/env python3`, so only the former gives
    // way to the language's own line.
    static const QRegularExpression unversioned(uR"([/ ]python\s*$)"_s);                    // few systems still have it
    const QString line = named.match(code).captured();
    const bool isSuitable = !line.isEmpty() && !line.contains(unversioned);
    if (isSuitable && code.startsWith(line))
        return code;
    // Removes the old line, so that it can't appear twice. For example, the lines `# Title`,
    // `#!/bin/bash`, `echo` become `#!/bin/bash`, `# Title`, `echo`. A captured line already ends
    // with a line break, so only the default needs one.
    return (isSuitable ? line : firstLine.toString() + u'\n') + code.remove(named);
}

struct InterpreterHint
{
    QString program;
    QString warning; ///< tells the user how to install the interpreter
};

/// How to install the language's interpreter. Returns nothing for languages that need no explanation.
std::optional<InterpreterHint> hintFor(ScriptLanguage language)
{
    if (language == ScriptLanguage::javascript)
        return {{u"Node.js"_s, qtTrId("generators.scripts.nodeRequired")}};
    if (language == ScriptLanguage::powershell)
        return {{u"PowerShell"_s, qtTrId("generators.scripts.powerShellRequired")}};
    return {};
}

/// Why a reply can't be the file. Empty if it can.
QString rejection(const QString& path, const QString& reply)
{
    // The path's suffix decides, not the request. A file whose suffix belongs to no script
    // language is never rejected here.
    const std::optional<ScriptLanguage> language = ScriptFiles::getLanguage(QFileInfo(path).suffix());
    if (language == ScriptLanguage::bash && CodeParser::callsItself(reply, path))
        return u"Script calls itself"_s;
    return language ? ScriptReplies::rejection(reply, *language) : QString();
}
/// The command that runs the script, in a Markdown code block.
QString commandFor(const CodeGenerationRequest& request)
{
    const QString source = ScriptFiles::source(request), compiled = ScriptFiles::compiled(request);
    // With the interpreter `node` and the source `a.js`, this gives `node a.js`. Without an
    // interpreter, the program is started by its path, and a compiled file takes precedence over
    // its source.
    const QString interpreter = traitsOf(request.scriptLanguage).interpreter.toString();
    return u"```bash\n%1\n```"_s.arg(!interpreter.isEmpty() ? interpreter + u' ' + source
                                                            : u"./"_s + (compiled.isEmpty() ? source : compiled));
}
} // namespace

StackTraits ScriptStack::traits() const
{
    const QString language = displayName(request().scriptLanguage).toString();
    const QString compiled = ScriptFiles::compiled(request());
    return {.name = language + u" Script"_s,
            .configuration = language,
            .codePatterns = ScriptWords::lineStarts(request().scriptLanguage),
            .compiledFiles = compiled.isEmpty() ? QStringList() : QStringList(compiled),
            .finishing = StepTexts{qtTrId("codeGen.finalizing"), qtTrId("generators.scripts.preparing"),
                                   u"Finalizing script files"_s}};
}

Task<ToolCheck> ScriptStack::checkTools(std::stop_token stop)
{
    const QString missing = co_await ScriptTools::missingTool(request().scriptLanguage, stop);
    if (missing.isEmpty())
        co_return ToolCheck{.name = traits().name};
    co_return ToolCheck{.name = missing, .missingForValidation = ScriptTools::uncheckedWarning(missing)};
}

QString ScriptStack::prompt(Topic topic) const
{
    return topic == Topic::requirements ? ScriptPrompts::requirements(design()) : QString();
}

// Ignores the suggested paths, because the request alone determines the single file.
QList<PlannedFile> ScriptStack::plan(const QStringList&) const
{
    logLine(u"🔍 [CodeGen] Script request - language: %1"_s.arg(caseName(request().scriptLanguage)));
    return {{ScriptFiles::source(request()), FileRole::entry}};
}

FileSource ScriptStack::source(const PlannedFile& file, const ProjectPart& part) const
{
    // The role comes first, since the suffix test below would send a README without a script
    // suffix to the generic prompt.
    if (file.role == FileRole::readme)
        return Ladder{{ScriptPrompts::readme(design(), part.text(ScriptFiles::source(request())))},
                      standardReadme(design(), commandFor(request()))};
    if (!ScriptFiles::getLanguage(QFileInfo(file.path).suffix())) {
        const QString guidance = ScriptGuidance::getFrameworkGuidance(request().scriptLanguage, design().requirements);
        return Ladder{
            {PromptBuilder::buildSingleFilePrompt(design(), traits().name, file.path, part.plan, {}, guidance)}};
    }
    // Repeat the prompt on the second attempt, because it has no context that could be left out.
    const QString prompt = ScriptPrompts::script(design());
    return Ladder{{prompt, prompt, ScriptPrompts::completion(design())}};
}

// Returns nothing for a rejected reply and logs the reason. The first line is added only after the
// test, so `rejection` judges the reply as it came.
std::optional<QString> ScriptStack::accept(const PlannedFile& file, QString reply, const QString&) const
{
    const QString reason = rejection(file.path, reply);
    if (reason.isEmpty())
        return withFirstLine(reply, traitsOf(request().scriptLanguage).firstLine);
    logLine(u"⚠️ [%1] %2"_s.arg(traitsOf(request().scriptLanguage).logTag, reason));
    return {};
}

QString ScriptStack::remark(const PlannedFile& file, const QString& code) const
{
    return rejection(file.path, code);
}

Task<BuildResult> ScriptStack::check(ProjectPart part, std::stop_token stop)
{
    return ScriptTools::check(part.folder, request(), stop);
}

Repair ScriptStack::repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const
{
    const QString prompt = ScriptPrompts::repair(design(), part.text(file.path), errors.join(u'\n'));
    if (!prompt.isEmpty())
        return {Ladder{{prompt}}};
    // Without a prompt from ScriptPrompts, the base class's repair is extended instead. It has to
    // hold a Ladder with at least one prompt, or the access below would fail.
    Repair repair = Stack::repair(file, errors, part);
    // The file may contain a different language, and fixing its errors wouldn't change that.
    std::get<Ladder>(*repair.source).prompts.first() +=
        u"\n\nThe file is a %1, whatever it contains now."_s.arg(traits().name);
    return repair;
}

Task<StackFinish> ScriptStack::finish(ProjectPart part, std::stop_token stop)
{
    StackFinish finish;
    // The program counts as added only if `compile` returned true. A compiler error leaves this
    // method as an exception, before the messages and the warning below.
    if (const QStringList compiled = traits().compiledFiles; compiled.isEmpty())
        makeExecutable(part.fullPath(ScriptFiles::source(request())));
    else if (co_await ScriptTools::compile(part.folder, request(), stop))
        finish.addedFiles = compiled;
    if (part.outcome != BuildResult::Outcome::failed)
        log(u"✓ Scripts ready"_s);

    // Only JavaScript and PowerShell have a hint, so for other languages no tool is searched for
    // here.
    const std::optional<InterpreterHint> hint = hintFor(request().scriptLanguage);
    if (hint && !(co_await ScriptTools::missingTool(request().scriptLanguage, stop)).isEmpty()) {
        finish.warning = hint->warning;
        log(u"⚠ %1 not found - install to run the generated script"_s.arg(hint->program));
    }
    co_return finish;
}
