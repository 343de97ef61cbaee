/*
 * Answers an editor extension's requests. The handlers read the members they need from the
 * request's JSON and refuse bad input before they change anything. Registration ends in the same
 * store that `CompanionAuth` reads, and a change of provider ends in `info`, so that both routes
 * answer in one form. Two handlers leave work for the time when the response is sent: a completion
 * passes on `writeCompletion`, which produces the frames, and a voice poll passes on the
 * confirmation that the dictation is waiting for.
 */
#include "companion/editor/CompanionExtensionAPI.h"

#include "ai/AIServiceFactory.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/models/ModelChoices.h"
#include "base/Json.h"
#include "base/text/UuidText.h"
#include "commands/CustomCommandManager.h"
#include "companion/devices/CompanionPairedDevices.h"
#include "companion/editor/CompanionExtensionVoiceHub.h"
#include "companion/editor/EditorLanguages.h"
#include "companion/editor/EditorProviders.h"
#include "config/Settings.h"

#include <QCoreApplication>
#include <QJsonArray>

using namespace Qt::StringLiterals;
using Request = CompanionHTTPRequest;
using Response = CompanionHTTPResponse;

namespace {

// Sends the answer as `chunk` frames, followed by one `done` or `error` frame. A provider that
// fails in the middle can no longer change the HTTP status, so the last frame reports it, and the
// chunks sent before remain. The service, prompt, and context are taken by value because the
// coroutine needs them across its suspensions.
Task<> writeCompletion(std::shared_ptr<AIService> service, QString prompt, FormattingContext context,
                       CompanionResponseWriter* writer, std::stop_token stop)
{
    const auto sendChunk = [writer](const QString& text) {
        writer->enqueue(Response::frame({{u"type"_s, u"chunk"_s}, {u"text"_s, text}}));
    };
    // Decides who sends the text. A service that streams has already passed it to `sendChunk`, so
    // sending `answer.text` as well would repeat it; otherwise the whole answer goes out as one
    // chunk.
    const bool isStreamed = service->canStream(context);
    if (isStreamed)
        context.appName = u"code"_s; // the usage of a stream is recorded under this name
    QJsonObject last{{u"type"_s, u"done"_s}};
    try {
        const AIReply answer = co_await service->streamAnswer(prompt, context, sendChunk, stop);
        if (!isStreamed)
            sendChunk(answer.text);
    } catch (const Error& error) {
        last = {{u"type"_s, u"error"_s}, {u"error"_s, u"provider_failed"_s}, {u"detail"_s, error.message()}};
    }
    co_await writer->write(Response::frame(last));
}

} // namespace

Task<Response> CompanionExtensionAPI::registerEditor(Request request, std::stop_token)
{
    // All users of the computer share the port: another user's editor would get this user's dictations.
    if (!request.isLoopback || !co_await onWorker([peer = request.peer] { return peer.isSameUser(); }))
        co_return Response::refusal(
            403, u"forbidden"_s,
            u"Automatic registration is only available from this computer. Remote devices must pair with a QR code."_s);
    const QJsonObject members = request.members();
    const std::optional<QUuid> id = exactUuid(members[u"device_id"].toString());
    const QString key = members[u"public_key_base64"].toString();
    if (!id || key.isEmpty())
        co_return Response::badRequest(u"Missing registration fields."_s);
    // The defaults apply if a member is missing or isn't a string; an empty string is kept. The
    // default platform makes `isEditor` true. `lastSeenAt` stays unset, so registering again also
    // clears the earlier time.
    const PairedDevice device{.id = *id,
                              .name = members[u"device_name"].toString(u"VSCode"_s),
                              .platform = members[u"platform"].toString(u"vscode"_s),
                              .publicKeyBase64 = key,
                              .pairedAt = QDateTime::currentDateTimeUtc()};
    // `CompanionAuth` decodes the key in the same way. If an unusable key were stored, the editor
    // would seem to be registered, but its requests would be refused as `unknownDevice`.
    if (!device.publicKey())
        co_return Response::badRequest(u"public_key_base64 must be a valid Ed25519 public key."_s);
    if (!co_await CompanionPairedDevices::shared().upsert(device))
        co_return Response::refusal(500, u"server_error"_s, u"Couldn't store the device."_s);
    co_return Response::json({{u"ok"_s, true}, {u"device_id"_s, uuidText(*id)}});
}

Task<Response> CompanionExtensionAPI::info(Request, std::stop_token stop)
{
    const QList<AIProvider> configured = co_await EditorProviders::configured();
    const AIProvider active = ModelChoices::current().provider;
    QJsonArray providers;
    // Includes the providers that aren't set up, with `configured` as false, so that the editor
    // can show them too.
    for (const AIProviderInfo& entry : aiProviders) {
        providers.append(QJsonObject{{u"id"_s, EditorProviders::identifier(entry.provider)},
                                     {u"name"_s, entry.displayName.toString()},
                                     {u"configured"_s, configured.contains(entry.provider)},
                                     {u"active"_s, entry.provider == active}});
    }
    const QString version = QCoreApplication::applicationVersion();
    QJsonObject body{{u"app"_s, u"Quorin"_s},
                     {u"version"_s, version.isEmpty() ? u"0"_s : version},
                     {u"active_provider"_s, EditorProviders::identifier(active)},
                     {u"active_model"_s, EditorProviders::modelName(active)},
                     {u"providers"_s, providers}};
    // For other providers, the member is missing instead of empty, so clients have to treat it as
    // optional.
    if (active == AIProvider::ollama) {
        const QStringList models = co_await OllamaService::getAvailableModels(Settings::shared().ollamaBaseURL(), stop);
        body.insert(u"ollama_models", QJsonArray::fromStringList(models));
    }
    co_return Response::json(body);
}

Task<Response> CompanionExtensionAPI::setProvider(Request request, std::stop_token stop)
{
    const QJsonObject members = request.members();
    const std::optional<AIProvider> provider = EditorProviders::withIdentifier(members[u"provider"].toString());
    if (!provider)
        co_return Response::badRequest(u"Unknown provider."_s);
    if (provider == AIProvider::quorinRemote && !co_await AIServiceFactory::isPaired())
        co_return Response::refusal(409, u"not_configured"_s, u"No remote Quorin computer is set up yet."_s);
    // `::info` is the global function that describes a provider; without the colons, the name
    // would mean this namespace's handler.
    if (!(co_await EditorProviders::configured()).contains(*provider))
        co_return Response::refusal(409, u"not_configured"_s,
                                    u"%1 isn't set up on this computer yet."_s.arg(::info(*provider).displayName));
    // The request's model counts only for Ollama. If it is missing or empty, the model from the
    // settings is kept.
    ModelChoice choice{*provider};
    if (provider == AIProvider::ollama) {
        const QString model = members[u"model"].toString();
        choice.ollamaModel = model.isEmpty() ? Settings::shared().ollamaModel() : model;
    }
    ModelChoices::choose(choice);
    // Runs after the choice is made, so that the answer describes the new state. `request` is
    // moved from here on.
    co_return co_await info(std::move(request), std::move(stop));
}

Task<Response> CompanionExtensionAPI::commands(Request, std::stop_token)
{
    // The package is already JSON text. It is parsed so that it can go through `Response::json`
    // like the other answers.
    co_return Response::json(Json::parseObject(CustomCommandManager::shared().packageForEditor()));
}

Task<Response> CompanionExtensionAPI::complete(Request request, std::stop_token)
{
    const QJsonObject members = request.members();
    const QString prompt = members[u"prompt"].toString();
    // Trims only for this test; the model gets the prompt with its white space.
    if (prompt.trimmed().isEmpty())
        co_return Response::badRequest(uR"(Body must be JSON with a non-empty "prompt".)"_s);
    const QString fileName = members[u"file_name"].toString();
    const FormattingContext context{.appName = u"Visual Studio Code"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .programmingLanguage =
                                        programmingLanguage(members[u"language"].toString(), fileName),
                                    .fileName = fileName,
                                    .background = Background::personal,
                                    .benefitsFromReasoning = true};
    try {
        // Created before the response starts, while a refusal with status 503 is still possible.
        // Failures after that are reported by `writeCompletion` in its last frame.
        const std::shared_ptr<AIService> service = co_await AIServiceFactory::createMainService();
        // The bound copies keep the service alive until the stream ends. The writer and the stop
        // token are the two arguments still open.
        co_return Response::frames(std::bind_front(writeCompletion, service, prompt, context));
    } catch (const AIServiceError&) {
        co_return Response::refusal(503, u"no_provider"_s, u"No AI provider is configured on this computer."_s);
    }
}

Task<Response> CompanionExtensionAPI::voicePoll(Request, std::stop_token stop)
{
    // Without a dictation, the poll ends after 25 seconds with `none`. The editor gets the same
    // answer if a newer poll has taken over.
    const auto result = co_await CompanionExtensionVoiceHub::shared().awaitVoiceResult(25s, std::move(stop));
    if (!result)
        co_return Response::json({{u"type"_s, u"none"_s}});
    Response response = Response::json({{u"type"_s, u"voice_result"_s}, {u"text"_s, result->text}});
    // `routeIfPossible` is suspended until this event reports whether the text was sent. If it
    // wasn't, the dictation has to paste the text instead.
    response.onSent = result->confirm;
    co_return response;
}
