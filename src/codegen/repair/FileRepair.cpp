#include "codegen/repair/FileRepair.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/DecomposedGeneration.h"
#include "codegen/files/ProjectFiles.h"

using namespace Qt::StringLiterals;

namespace {
struct Fix
{
    QString text = {};    ///< the new text; empty if there's no better one
    QString verdict = {}; ///< how the log describes it
    QString remark = {};  ///< what was wrong with an unusable reply, for the next prompt
};

Task<Fix> requestFix(FileRequest file, FixedText fixed)
{
    co_return fixed.text.trimmed() == file.replacedText.trimmed() ? Fix() : Fix{fixed.text, u"Fixed (deterministic)"_s};
}

/// Asks for a new text. Doesn't use the ladder's placeholder, which is no better than the existing file.
Task<Fix> requestFix(FileRequest file, Ladder ladder)
{
    logLine(u"🔧 [CodeGen] Attempting LLM fix for: "_s + file.planned.path);
    for (const QString& prompt : std::as_const(ladder.prompts)) {
        logLine(u"📤 [CodeGen] Sending prompt to LLM (%1 chars)..."_s.arg(characterCount(prompt)));
        const FileReply reply = co_await requestFile(file, prompt);
        if (reply.isUsable && reply.text.trimmed() != file.replacedText.trimmed())
            co_return {reply.text, u"Fixed"_s};
        file.remark = reply.isUsable ? u"It was the unchanged file. Fix the cause of the error."_s : reply.remark;
    }
    file.run->log(u"⚠ AI returned invalid fix for %1, keeping original"_s.arg(file.planned.path));
    co_return {.remark = file.remark};
}

/// Fills the skeleton. Returns no text if a gap is left, which would be no better than the existing file.
Task<Fix> requestFix(FileRequest file, Skeleton skeleton)
{
    for (const Gap& gap : std::as_const(skeleton.gaps)) {
        file.replacedText = gap.marker;
        const Fix piece = co_await requestFix(file, Ladder{{gap.prompt, gap.prompt}});
        if (piece.text.isEmpty())
            co_return piece;
        skeleton.text.replace(gap.marker, piece.text);
    }
    co_return {skeleton.text, u"Fixed"_s};
}

void replace(ProjectPart& part, const QString& path, const QString& text)
{
    writeFile(part.fullPath(path), bytesOf(text));
    part.texts[path] = text;
    part.lastCheck.reset();
}

void keepSyntaxFixes(const GenerationRun& run, ProjectPart& part, const QString& path, const QString& text)
{
    try {
        replace(part, path, text);
        run.log(u"Applied syntax fixes to %1, attempting LLM fix for remaining errors..."_s.arg(path));
    } catch (const FileError& error) {
        run.log(u"⚠ Failed to write syntax fixes: "_s + error.message());
    }
}

void applyFix(GenerationRun& run, ProjectPart& part, const QString& path, const Fix& fix)
{
    if (!part.owns(path) && run.stats.failedFiles.removeOne(path)) {
        --run.stats.filesFailed;
        ++run.stats.filesCreated;
        run.stats.createdFilePaths << part.fullPath(path);
    }
    replace(part, path, fix.text);
    logLine(u"✅ [CodeGen] Wrote fixed code to: "_s + path);
    ++run.stats.errorsFixed;
    run.log(u"✓ %1: %2"_s.arg(fix.verdict, path));
}

/// Writes the file again from its pieces, which loses whatever was special about it. Returns false if the file stays as
/// it is, because it has no pieces, or they only lead to the text that already failed.
Task<bool> regenerate(FileRequest file, std::shared_ptr<ProjectPart> part)
{
    const QString path = file.planned.path;
    const std::optional<Decomposition> pieces = part->stack->decomposition(file.planned, *part);
    if (!pieces)
        co_return false;
    file.run->log(u"🔄 Regenerating %1 using decomposed generation..."_s.arg(path));
    try {
        const std::optional<QString> text = co_await generateDecomposedBackendFile(file, *pieces);
        if (text && text->trimmed() != file.replacedText.trimmed() && !file.isFragment(*text)) {
            applyFix(*file.run, *part, path, {*text, u"Regenerated"_s});
            co_return true;
        }
    } catch (const Error& error) {
        rethrowIfFatal(error);
        file.run->log(u"⚠ Failed to regenerate %1: %2"_s.arg(path, error.message()));
    }
    co_return false;
}
} // namespace

Task<bool> repairFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<ProjectPart> part,
                      std::shared_ptr<AIService> service, FileValidationResult failing, bool isLastTry)
{
    const QString path = failing.filePath;
    run->log(u"Fixing: %1..."_s.arg(firstCharacters(failing.errors.first(), 100)));
    try {
        FileRequest file{run, part->stack, part->file(path), service};
        if (part->owns(path) && file.planned.role != FileRole::manifest && part->isEdited(path)) {
            part->keptFiles << path;
            run->log(u"Leaving %1 as it is, because you've edited it"_s.arg(path));
            co_return false;
        }
        // A tool may have changed the file.
        file.replacesFile = part->owns(path);
        file.remark = part->remarks.take(path);
        if (file.replacesFile)
            part->texts[path] = file.replacedText = QString::fromUtf8(readFile(part->fullPath(path)));
        // If the model didn't provide a file, ask for it again.
        const Repair repair = file.replacesFile ? part->stack->repair(file.planned, failing.errors, *part)
                                                : Repair{part->stack->source(file.planned, *part)};
        if (!repair.note.isEmpty())
            run->log(repair.note);
        if (repair.withSyntaxFixes)
            keepSyntaxFixes(*run, *part, path, *repair.withSyntaxFixes);
        if (!repair.source)
            co_return false;
        if (isLastTry && std::holds_alternative<Ladder>(*repair.source) && co_await regenerate(file, part))
            co_return true;
        const Fix fix =
            co_await std::visit([&](const auto& source) { return requestFix(file, source); }, *repair.source);
        part->remarks[path] = fix.remark;
        if (!fix.text.isEmpty())
            applyFix(*run, *part, path, fix);
    } catch (const Error& error) {
        rethrowIfFatal(error);
        logLine(u"❌ [CodeGen] Failed to fix "_s + path);
        run->log(u"⚠ Failed to fix %1: %2"_s.arg(path, error.message()));
    }
    co_return true;
}
