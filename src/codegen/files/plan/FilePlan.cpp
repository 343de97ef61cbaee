/*
 * Decides which files each part of a run has, and which existing ones are kept. If the stack has a
 * prompt for it, the model suggests paths, which are merged with the earlier list before the stack
 * turns them into a plan. Kept files are named in `keptFiles` but stay in `plan`, so they still
 * count. The counts read the plans, so they're only meaningful once `make` has filled them.
 */
#include "codegen/files/plan/FilePlan.h"

#include "base/Log.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/PromptBuilder.h"
#include "codegen/files/Readme.h"
#include "codegen/files/replies/CodeParser.h"
#include "codegen/names/NamesOf.h"

#include <algorithm>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
void logFiles(const GenerationRun& run, const QList<PlannedFile>& files)
{
    for (const PlannedFile& file : files)
        run.log(u"  • "_s + file.path);
}

/// Whether this is the project's first run. Later runs replace most files instead of creating them.
bool isNewProject(const GenerationRun& run)
{
    return run.earlierFileHashes.isEmpty();
}

/// Takes the files to remove out of the reply. They're listed after "Removed:", on the same line or on the next ones.
QStringList takeRemoved(QString& reply)
{
    // Skips marks around the word, but not a dot or slash, because a path can begin with one:
    // "**Removed:** .env, a.js" captures ".env, a.js".
    static const QRegularExpression removal(uR"(^\W*Removed[^\w\n]*:[^\w\n./]*([\w./].*|(\n\s*[-*•].*)+))"_s,
                                            QRegularExpression::MultilineOption |
                                                QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::UseUnicodePropertiesOption);
    QString paths;
    for (const QRegularExpressionMatch& match : removal.globalMatch(reply))
        paths += match.captured(1).replace(u',', u'\n') + u'\n';
    reply.remove(removal);
    return CodeParser::parseFileList(paths);
}

/// The screens that the request doesn't affect: their design hasn't changed, and neither has anything they show.
QStringList unaffectedScreens(const ProjectDesign& design)
{
    // A model that's missing before or now counts as changed. The order of its fields doesn't
    // matter.
    const auto isStoredUnchanged = [&](const QString& model) {
        const EntityDefinition* before = namesake(design.request.earlierEntities, model);
        const EntityDefinition* now = namesake(design.entities, model);
        return before && now && before->label == now->label && std::ranges::is_permutation(before->fields, now->fields);
    };
    QStringList names;
    for (const ScreenDefinition& screen : design.screens) {
        const ScreenDefinition* before = namesake(design.request.earlierScreens, screen.name);
        // Screens are compared by their text in prompts. One that uses no models passes the second
        // test.
        if (before && ScreenDefinition::formatForPrompt({*before}) == ScreenDefinition::formatForPrompt({screen}) &&
            std::ranges::all_of(screen.modelsUsed, isStoredUnchanged))
            names << screen.name;
    }
    return names;
}

/// Keeps the files of unaffected screens. If no design has changed at all, the request must be about something else,
/// and may affect every screen.
void keepScreens(const GenerationRun& run, ProjectPart& part)
{
    const ProjectDesign& design = *run.design;
    const QStringList unaffectedNames = unaffectedScreens(design);
    // The sizes differ if a screen was removed: if 2 of 3 earlier screens remain, both unchanged,
    // the design has still changed, and their files can be kept.
    if (unaffectedNames == namesOf(design.screens) && unaffectedNames.size() == design.request.earlierScreens.size())
        return;
    for (const PlannedFile& file : std::as_const(part.plan)) {
        if (file.role != FileRole::screen || !unaffectedNames.contains(file.subject) ||
            !QFile::exists(part.fullPath(file.path)) ||
            design.request.unfinishedFiles.contains(part.fullPath(file.path)))
            continue;
        // If a screen is unfinished, ask for it again, unless somebody has worked on it.
        const QString text = earlierText(run, part, file);
        if (text.isEmpty() || part.stack->remark(file, text).isEmpty())
            part.keptFiles << file.path;
    }
}

Task<> planFiles(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part)
{
    const Stack& stack = *part->stack;
    if (const QString prompt = stack.prompt(Topic::fileList); !prompt.isEmpty()) {
        const QStringList earlier = run->design->request.earlierFileList;
        QString reply = co_await askForText(run, run->service, PromptBuilder::buildFileListPrompt(prompt, earlier));
        // This has to come before `parseFileList`, which could otherwise read the removed paths as
        // listed ones.
        const QStringList removed = takeRemoved(reply);
        const QStringList listed = CodeParser::parseFileList(reply);
        part->suggestedPaths = listed;
        // An earlier path stays unless the reply removes it explicitly. With a, b and c earlier, a
        // and d listed, and b removed, the result is a, d, c.
        for (const QString& path : earlier) {
            if (!(listed + removed).contains(path, Qt::CaseInsensitive))
                part->suggestedPaths << path;
        }
        // True if earlier paths were carried over. Existing files of the whole plan are then kept,
        // except those that the listed paths alone lead to. In the example above, c is kept if it
        // exists, but a isn't.
        if (part->suggestedPaths.size() > listed.size()) {
            for (const PlannedFile& file : stack.plan(part->suggestedPaths)) {
                if (QFile::exists(part->fullPath(file.path)))
                    part->keptFiles << file.path;
            }
            for (const PlannedFile& file : stack.plan(listed))
                part->keptFiles.removeOne(file.path);
        }
    }
    // Without a prompt, `suggestedPaths` is still as it was before the call. `keepScreens` goes
    // through the plan, so it has to come after this.
    part->plan = stack.plan(part->suggestedPaths);
    keepScreens(*run, *part);
}
} // namespace

Task<> FilePlan::make(std::shared_ptr<GenerationRun> run)
{
    run->delegate->generationDidProgress(qtTrId("codeGen.planningPhase"), qtTrId("codeGen.determiningStructure"),
                                         u"Asking AI to plan the file structure"_s);
    const QString readme = QDir(run->design->request.outputPath).filePath(projectReadme().path);
    QStringList shares;
    for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
        part->stack->prepare();
        co_await planFiles(run, part);
        // The README is written in a step of its own.
        part->plan.removeIf([&](const PlannedFile& file) {
            // Full paths are compared, so a README.md in a part's own subfolder stays in the plan.
            return part->fullPath(file.path).compare(readme, Qt::CaseInsensitive) == 0;
        });
        // A plan with nothing but the project's README fails too, because that has just been taken
        // out.
        if (part->plan.isEmpty())
            throw Error(u"Could not determine files to create"_s);
        logLine(u"✅ [Quorin] File list created: %1 files"_s.arg(part->plan.size()));
        shares << u"%1: %2 files"_s.arg(part->stack->traits().label).arg(fileCount(*run, *part));
    }
    run->delegate->generationDidUpdateProgress(0, fileCount(*run));
    run->log((isNewProject(*run) ? u"Files to create (%1):"_s : u"Files in the project (%1):"_s).arg(fileCount(*run)));
    if (shares.size() > 1)
        run->log(u"  "_s + shares.join(u", "));
    // The total above covers all parts, but only the first part's files are listed here.
    logFiles(*run, run->parts.first()->plan + QList{projectReadme()});
}

void FilePlan::show(const GenerationRun& run, const ProjectPart& part)
{
    const QString line = isNewProject(run) ? u"%1 files to create (%2):"_s : u"%1 files in the project (%2):"_s;
    run.log(line.arg(part.stack->traits().label).arg(fileCount(run, part)));
    logFiles(run, part.plan);
}

int FilePlan::fileCount(const GenerationRun& run)
{
    const ProjectPart& last = *run.parts.last();
    return fileCountBefore(run, last) + fileCount(run, last);
}

int FilePlan::fileCount(const GenerationRun& run, const ProjectPart& part)
{
    // Compares addresses, so `part` has to be the object in `run.parts`, not a copy. If 12 files
    // are planned for the first part, the README makes it 13.
    return int(part.plan.size()) + (&part == run.parts.first().get());
}

int FilePlan::fileCountBefore(const GenerationRun& run, const ProjectPart& part)
{
    int files = 0;
    // Only reaching `part` ends the loop, so it has to be in `run.parts`. With 12, 8 and 5 planned
    // files, the third part has 13 + 8 = 21 before it, and the first has 0.
    for (auto earlier = run.parts.begin(); earlier->get() != &part; ++earlier)
        files += fileCount(run, **earlier);
    return files;
}
