/*
 * Gets the text of one project file or of the README from a model. A file is asked for up to three
 * times, until a reply passes the checks of requestFile(). If none does, the run's delegate
 * decides whether to go without the file, stop, or try another model for another three attempts.
 * The README is asked for once, without a question to the delegate. Failures leave as exceptions,
 * whose kind tells the caller how to go on.
 */
#include "codegen/FileGenerator.h"

#include "ai/ReasoningBlocks.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/FileRequest.h"

using namespace Qt::StringLiterals;
using Kind = CodeGenerationError::Kind;

namespace {
/// What came of asking a model up to three times.
struct Attempts
{
    // Set only by a usable reply, so it alone tells success from failure.
    std::optional<QString> code = {};
    UnusableResponse last = {UnusableResponse::Kind::error, u"Unknown error"_s}; ///< a reply before any error
    bool lostConnection = false;
};

// Errors that don't come from the AI service count as `other`, and so are retried like an ordinary
// failure.
AIServiceError::Kind kindOf(const Error& error)
{
    const auto* failure = dynamic_cast<const AIServiceError*>(&error);
    return failure ? failure->kind : AIServiceError::Kind::other;
}

Task<Attempts> attempt(FileRequest file)
{
    const Stack& stack = *file.part.stack;
    const CodeGenerationRequest& request = file.run->request;
    const struct
    {
        QString announcement;
        QString prompt;
    } steps[] = {
        {{}, stack.filePrompt(file.path, request)},
        {u"Using reduced prompt (no model context)..."_s, stack.filePrompt(file.path, request)},
        {u"Using minimal prompt..."_s, stack.minimalPrompt(file.path, request)},
    };

    Attempts result;
    int number = 0;
    for (const auto& [announcement, prompt] : steps) {
        if (++number > 1)
            file.log(announcement);
        QString problem = u": AI returned invalid response, retrying..."_s;
        try {
            const FileReply reply = co_await requestFile(file, prompt);
            if (reply.isUsable) {
                result.code = reply.text;
                co_return result;
            }
            // An empty reply leaves `last` as it was, since it would show the user nothing.
            if (!reply.text.isEmpty())
                result.last = {UnusableResponse::Kind::reply, reply.text};
        } catch (const CodeGenerationError&) {
            // Has to be caught before the general handler, which would count it as a failed
            // attempt and ask again instead of ending the request.
            throw;
        } catch (const Error& error) {
            result.lostConnection = kindOf(error) == AIServiceError::Kind::connection;
            // An unusable reply says more to the user than a later ordinary error, and stays. If
            // the first attempt brings a bad reply and the next two fail, the reply is what the
            // delegate gets. A lost connection replaces it, as that is then the reason for giving
            // up.
            if (result.lostConnection || result.last.kind == UnusableResponse::Kind::error)
                result.last = {UnusableResponse::Kind::error, error.message()};
            problem = kindOf(error) == AIServiceError::Kind::promptTooLarge
                          ? u": Context window exceeded, trying simpler prompt..."_s
                          : u" failed: "_s + error.message();
        }
        // Leaves at once, without the remaining attempts, so the flag is only ever true for the
        // error that ended the loop.
        if (result.lostConnection)
            co_return result;
        file.log(u"⚠ Attempt %1/3"_s.arg(number) + problem);
    }
    co_return result;
}
} // namespace

Task<QString> generateSingleFile(std::shared_ptr<GenerationRun> run, ProjectPart part, QString path)
{
    FileRequest file{run, part, path, run->service};
    Attempts result = co_await attempt(file);
    if (result.code)
        co_return *result.code;

    const bool lost = result.lostConnection;
    if (lost)
        result.last.text.prepend(u"Connection error: "_s);
    run->delegate->generationDidLog(
        u"❌ "_s + (lost ? result.last.text : u"Failed to generate valid code for %1 after 3 attempts"_s.arg(path)),
        GenerationLogStyle::error);
    const FailedFilesAction action =
        co_await run->delegate->generationDidEncounterInvalidResponse(path, result.last, run->stop);
    // Two of the answers throw. Only `switchModel` gets past the switch, and then `action.service`
    // must hold the other model.
    switch (action.kind) {
    case FailedFilesAction::Kind::keepAsIs:
        // Without a connection the other files would fail, too, one question after the other.
        throw lost
            ? CodeGenerationError(Kind::connectionFailed, u"Connection failed for "_s + path)
            : CodeGenerationError(Kind::invalidResponse, u"Skipped %1 - user chose to continue without it"_s.arg(path));
    case FailedFilesAction::Kind::cancel:
        throw CodeGenerationError(Kind::stopped, lost ? u"User cancelled due to connection error"_s
                                                      : u"User cancelled due to repeated failures for "_s + path);
    case FailedFilesAction::Kind::switchModel:
        break;
    }

    run->delegate->generationDidLog(u"Switching to different model and retrying..."_s);
    // Changes the model for this file only, as `run->service` stays the same. FileRequest::log()
    // also compares the two, so the progress of the second round isn't logged.
    file.service = action.service;
    result = co_await attempt(file);
    // The delegate isn't asked a second time. Even a lost connection ends as `invalidResponse`
    // here, which skips the file rather than ending the run.
    if (!result.code)
        throw CodeGenerationError(Kind::invalidResponse, u"New model also failed to generate valid code for "_s + path);
    co_return *result.code;
}

Task<QString> generateReadme(std::shared_ptr<GenerationRun> run, ProjectPart part)
{
    const QString prompt = part.stack->readmePrompt(part.writtenFiles, run->request);
    try {
        const QString text = withoutReasoning((co_await askModel(run, run->service, prompt)).text);
        if (!text.isEmpty())
            co_return text;
    } catch (const AIServiceError& error) {
        // Passed on unchanged, because the kind `invalidResponse` would let the run go on without
        // a connection. Other errors of the service cost only the README.
        if (error.kind == AIServiceError::Kind::connection)
            throw;
        throw CodeGenerationError(Kind::invalidResponse, error.message());
    }
    throw CodeGenerationError(Kind::invalidResponse, u"The reply for README.md is empty"_s);
}
