/*
 * Generates one file of a project, from the choice of its source to the final text. Fixed text is
 * returned as it is, a ladder's prompts are tried until one gives a usable reply, and a skeleton
 * is filled gap by gap, each gap as a small ladder. If earlier requests wrote the file, the
 * prompts are first turned into requests for a change. Otherwise a decomposed generation may be
 * tried before the ladder. When a ladder fails, its placeholder is used, or without one, the user
 * is asked for another model.
 */
#include "codegen/files/FileGenerator.h"

#include "base/Files.h"
#include "base/Log.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/files/DecomposedGeneration.h"
#include "codegen/files/ProjectFiles.h"
#include "codegen/files/PromptBuilder.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;
using Origin = GeneratedFile::Origin;

namespace {
/// The result of trying the prompts of a ladder.
struct Attempts
{
    std::optional<QString> code = {};
    UnusableResponse last = {UnusableResponse::Kind::error, u"Unknown error"_s}; ///< a reply beats a later error

    // Code kept from an earlier prompt outweighs a connection that is lost later.
    bool lostConnection() const { return !code && last.kind == UnusableResponse::Kind::lostConnection; }
};

/// Log lines between the prompts of a ladder.
struct LadderTexts
{
    QStringView invalid;
    QStringView tooLarge;
    QStringView reduced = {}; ///< before a later prompt
    QStringView minimal = {}; ///< before the last one
};

constexpr LadderTexts beforeQuestion = {u": AI returned invalid response, retrying...",
                                        u": Context window exceeded, trying simpler prompt...",
                                        u"Using reduced prompt (no model context)...", u"Using minimal prompt..."};
constexpr LadderTexts beforePlaceholder = {u": Invalid response, retrying...",
                                           u": Context exceeded, trying simpler prompt..."};

AIServiceError::Kind kindOf(const Error& error)
{
    const auto* failure = dynamic_cast<const AIServiceError*>(&error);
    return failure ? failure->kind : AIServiceError::Kind::other;
}

void logAttempt(const FileRequest& file, QStringView event, qsizetype number, qsizetype count)
{
    logLine(u"⚠️ [CodeGen] %1 %2 (attempt %3/%4)"_s.arg(event, file.planned.path, QString::number(number),
                                                       QString::number(count)));
}

/// Tries the prompts in order. If there's a remark about a usable reply, asks again, but keeps the reply in case no
/// later one is usable.
Task<Attempts> attempt(FileRequest file, Ladder ladder)
{
    const LadderTexts& texts = ladder.placeholder ? beforePlaceholder : beforeQuestion;
    const qsizetype count = ladder.prompts.size();
    Attempts result;
    for (qsizetype number = 1; number <= count; ++number) {
        // With three prompts, the second is announced as reduced and the third as minimal; with
        // two, the second is already the minimal one. The texts for placeholders leave both empty,
        // so nothing is announced there.
        if (const QStringView announcement = number < count ? texts.reduced : texts.minimal;
            number > 1 && !announcement.isEmpty())
            file.log(announcement.toString());
        QString problem = texts.invalid.toString();
        try {
            const FileReply reply = co_await requestFile(file, ladder.prompts.at(number - 1));
            // `file` is this coroutine's own copy, so the remark goes along with the next request
            // but doesn't reach the caller.
            file.remark = reply.remark;
            if (reply.isUsable) {
                // A later usable reply replaces an earlier one, even if there's a remark about it,
                // too.
                result.code = reply.text;
                if (reply.remark.isEmpty())
                    co_return result;
            }
            if (!reply.remark.isEmpty())
                problem = u": "_s + reply.remark;
            if (!reply.text.isEmpty())
                result.last = {UnusableResponse::Kind::reply, reply.text};
            logAttempt(file, u"Invalid code response for", number, count);
        } catch (const Error& error) {
            // Has to come first, or an error that ends the run would count as a failed attempt.
            rethrowIfFatal(error);
            // A lost connection replaces even an earlier reply, because `lostConnection` looks
            // only at this last entry. Other errors leave a reply in place, so that
            // `askForOtherModel` can pass it on.
            if (kindOf(error) == AIServiceError::Kind::connection)
                result.last = {UnusableResponse::Kind::lostConnection, error.message()};
            else if (result.last.kind != UnusableResponse::Kind::reply)
                result.last = {UnusableResponse::Kind::error, error.message()};
            problem = kindOf(error) == AIServiceError::Kind::promptTooLarge ? texts.tooLarge.toString()
                                                                            : u" failed: "_s + error.message();
            if (result.lostConnection())
                logLine(u"❌ [CodeGen] Connection error for "_s + file.planned.path);
            else if (kindOf(error) == AIServiceError::Kind::promptTooLarge)
                logAttempt(file, u"Context window error for", number, count);
            else
                logAttempt(file, u"Error generating", number, count);
        }
        // The user is asked right away instead of after more prompts. With a placeholder, nobody
        // is asked, so the remaining prompts are still tried.
        if (result.lostConnection() && !ladder.placeholder)
            co_return result;
        file.log(u"⚠ Attempt %1/%2"_s.arg(number).arg(count) + problem);
    }
    co_return result;
}

/// Asks the user for another model to try the file with. Throws if the user chooses anything else.
Task<std::shared_ptr<AIService>> askForOtherModel(FileRequest file, Attempts failed, qsizetype attempts)
{
    const QString path = file.planned.path;
    const bool lost = failed.lostConnection();
    if (lost)
        failed.last.text.prepend(u"Connection error: "_s);
    const QString exhausted =
        u"Failed to generate valid code for %1 after %2 attempts"_s.arg(path, QString::number(attempts));
    file.run->log(u"❌ "_s + (lost ? failed.last.text : exhausted), GenerationLogStyle::error);
    const FailedFilesAction action =
        co_await file.run->delegate->generationDidEncounterInvalidResponse(path, failed.last, file.run->stop);
    switch (action.kind) {
    case FailedFilesAction::Kind::keepAsIs:
        // Without a connection, all other files would fail, too, each with its own question to the user.
        throw lost
            ? CodeGenerationError(Kind::connectionFailed, u"Connection failed for "_s + path)
            : CodeGenerationError(Kind::invalidResponse, u"Skipped %1 - user chose to continue without it"_s.arg(path));
    case FailedFilesAction::Kind::cancel:
        throw CodeGenerationError(Kind::stopped, lost ? u"User cancelled due to connection error"_s
                                                      : u"User cancelled due to repeated failures for "_s + path);
    case FailedFilesAction::Kind::switchModel:
        break;
    }
    // May be the service that was already in use, which means to try again.
    co_return action.service;
}

// Awaits nothing, but is a coroutine so that `std::visit` gets the same return type from all three
// overloads.
Task<GeneratedFile> generate(FileRequest file, FixedText fixed)
{
    logLine(u"📋 [CodeGen] Pure template for: "_s + file.planned.path);
    co_return {fixed.text, Origin::fixedText};
}

Task<GeneratedFile> generate(FileRequest file, Ladder ladder)
{
    const QString path = file.planned.path;
    Attempts result = co_await attempt(file, ladder);
    if (result.code)
        co_return {*result.code};
    if (ladder.placeholder) {
        file.run->log(u"⚠ Could not generate %1 - using placeholder"_s.arg(path), GenerationLogStyle::warning);
        co_return {*ladder.placeholder, Origin::placeholder};
    }

    // Repeats only while the connection is lost. Another unusable reply ends the loop and throws
    // below, without a second question. The new service is set in this copy of the request, so the
    // assignment doesn't change the run's own service.
    do {
        file.service = co_await askForOtherModel(file, result, ladder.prompts.size());
        file.run->log(file.service == file.run->service ? u"Trying again..."_s
                                                        : u"Switching to different model and retrying..."_s);
        result = co_await attempt(file, ladder);
    } while (result.lostConnection());
    if (!result.code)
        throw CodeGenerationError(Kind::invalidResponse, u"New model also failed to generate valid code for "_s + path);
    co_return {*result.code};
}

Task<GeneratedFile> generate(FileRequest file, Skeleton skeleton)
{
    GeneratedFile whole{skeleton.text};
    for (const Gap& gap : std::as_const(skeleton.gaps)) {
        file.replacedText = gap.marker;
        // The same prompt twice gives each gap two attempts. `defaultCode` serves as the
        // placeholder, so a gap never leads to a question to the user. A single gap that falls
        // back to it marks the whole file as a placeholder.
        const GeneratedFile piece = co_await generate(file, Ladder{{gap.prompt, gap.prompt}, gap.defaultCode});
        whole.text.replace(gap.marker, piece.text);
        if (piece.origin == Origin::placeholder)
            whole.origin = Origin::placeholder;
    }
    if (whole.origin == Origin::model)
        logLine(u"✓ [CodeGen] Completed template for: "_s + file.planned.path);
    co_return whole;
}

/// The existing text that a later request changes. People edit their screens, and the new version has to include that.
QString textToChange(const GenerationRun& run, const ProjectPart& part, const PlannedFile& file)
{
    if (run.design->request.earlierRequests.isEmpty())
        return {};
    // A screen that is no longer on disk gives an empty text, so it's generated like a new one.
    return file.role == FileRole::screen
               ? QString::fromUtf8(readFileIfPresent(part.fullPath(file.path)).value_or(QByteArray()))
               : earlierText(run, part, file);
}

/// If earlier requests wrote the file, turns each prompt into one for a change to its text.
void addEarlierText(FileRequest& file, FileSource& source, const QString& earlier)
{
    const auto change = [&](QString& prompt) {
        prompt = PromptBuilder::buildChangePrompt(prompt, file.run->design->request.earlierRequests,
                                                  earlierName(*file.run, file.planned), earlier);
    };
    if (auto* ladder = std::get_if<Ladder>(&source)) {
        std::ranges::for_each(ladder->prompts, change);
        file.replacedText = earlier;
        file.replacesFile = file.mayShrink = true;
    } else if (auto* skeleton = std::get_if<Skeleton>(&source);
               skeleton && skeleton->gaps.size() == 1 && skeleton->gaps.first().marker == skeleton->text) {
        // The marker is the skeleton's whole text here, so the model writes the complete file and
        // can be given the earlier one to change. Other skeletons and fixed text stay as they are.
        change(skeleton->gaps.first().prompt);
        // If both attempts for the gap fail, the earlier screen is used again instead of the
        // source's own default.
        if (file.planned.role == FileRole::screen) // not for a service: the earlier one wouldn't know new entities
            skeleton->gaps.first().defaultCode = file.earlierScreen = earlier;
    }
}
} // namespace

Task<GeneratedFile> generateSingleFile(std::shared_ptr<GenerationRun> run, std::shared_ptr<const ProjectPart> part,
                                       PlannedFile file)
{
    FileRequest request{run, part->stack, file, run->service};
    FileSource source = part->stack->source(file, *part);
    const QString earlier = textToChange(*run, *part, file);
    if (!earlier.isEmpty()) {
        addEarlierText(request, source, earlier);
        if (request.replacesFile || !request.earlierScreen.isEmpty())
            run->updatedFiles << part->fullPath(file.path);
    } else if (std::holds_alternative<Ladder>(source) &&
               part->stack->shouldDecomposeFile(file, run->service->isSmallModel())) {
        // Only a file without an earlier text gets here. If the pieces don't make a whole file,
        // the ladder is tried below with its own prompts.
        if (const std::optional<Decomposition> pieces = part->stack->decomposition(file, *part)) {
            if (const std::optional<QString> text = co_await generateDecomposedBackendFile(request, *pieces))
                co_return {*text};
        }
    }
    // Each overload gets a copy of the request, so what it changes there doesn't affect `request`,
    // which is still needed below.
    const GeneratedFile screen =
        co_await std::visit([&](const auto& source) { return generate(request, source); }, source);
    for (const FieldDefinition& field : request.lostFields(screen.text)) {
        // `const { notes } = book` also uses the field.
        const QRegularExpression name(uR"(\b%1\b)"_s.arg(field.name), QRegularExpression::UseUnicodePropertiesOption);
        // A whole word is required: "subtitle" doesn't count as a use of the field "title".
        if (!screen.text.contains(name))
            run->stats.lostFields[file.path] << field.shownLabel();
    }
    co_return screen;
}
