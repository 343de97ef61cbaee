/*
 * Provides the answers of a stack that doesn't override these functions: nothing is scaffolded,
 * installed or finished, and a reply is accepted as it came. Two defaults do build a prompt:
 * continuationPrompt for a file that was cut off, and repair, which takes its context from
 * usedFiles.
 */
#include "codegen/stack/Stack.h"

#include "codegen/files/PromptBuilder.h"
#include "codegen/repair/RelatedFiles.h"

Task<Scaffold> Stack::scaffold(QString folder, std::stop_token)
{
    // The folder is passed through with an empty file list, because no tool has created anything.
    co_return Scaffold{folder};
}

QString Stack::prompt(Topic) const
{
    return {};
}

bool Stack::shouldDecomposeFile(const PlannedFile&, bool) const
{
    return false;
}

std::optional<Decomposition> Stack::decomposition(const PlannedFile&, const ProjectPart&) const
{
    return {};
}

QString Stack::continuationPrompt(const PlannedFile& file, const QString& code) const
{
    return PromptBuilder::buildCodeContinuationPrompt(request().appName, traits().name, file.path, code);
}

std::optional<QString> Stack::accept(const PlannedFile&, QString reply, const QString&) const
{
    return reply;
}

QString Stack::remark(const PlannedFile&, const QString&) const
{
    return {};
}

Task<BuildResult> Stack::install(ProjectPart, std::stop_token)
{
    co_return {};
}

QString Stack::manifestFixPrompt(const QString&, const BuildResult&) const
{
    return {};
}

Repair Stack::repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const
{
    // The ladder has a single prompt. Since usedFiles is virtual, a stack that overrides only that
    // function already gets its related files into this prompt.
    return {Ladder{{PromptBuilder::buildErrorFixPrompt(file.path, part.text(file.path), errors,
                                                       getRelatedFiles(file.path, usedFiles(file, part), part))}}};
}

QStringList Stack::usedFiles(const PlannedFile&, const ProjectPart&) const
{
    return {};
}

Task<StackFinish> Stack::finish(ProjectPart, std::stop_token)
{
    co_return {};
}
