/*
 * Puts the text of the last captured window before a prompt. `prependContext` returns the prompt
 * unchanged if `shouldInjectContext` refuses, or if the request doesn't stay local and the
 * shortened text may contain a secret. Otherwise, it announces the use with `contextUsed` and adds
 * the text.
 */
#include "screen/ScreenContextInjector.h"

#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "screen/ScreenCaptureService.h"

using namespace Qt::StringLiterals;

bool ScreenContextInjector::shouldInjectContext(const PromptRequest& request)
{
    return ScreenCaptureService::shared().usableContext() &&
           (request.staysLocal() || !Settings::shared().screenContextPrivacyMode());
}

QString ScreenContextInjector::prependContext(const QString& prompt, const PromptRequest& request)
{
    if (!shouldInjectContext(request))
        return prompt;
    ScreenCaptureService& service = ScreenCaptureService::shared();
    // The optional has a value here, because `shouldInjectContext` has just required
    // `usableContext`, which returns this same text.
    const ScreenContext screen = *service.latestContext();
    QString text = firstCharacters(screen.text, 4000);
    if (!request.staysLocal() && mayHaveSecret(text)) {
        logLine(u"The prompt doesn't include the window's text, which may contain a key"_s);
        return prompt;
    }
    if (text.size() < screen.text.size())
        text += u"\n[...truncated]";
    logLine(u"[Quorin-ScreenContext] Injecting %1 chars from %2 into prompt"_s.arg(
        QString::number(characterCount(text)), screen.application.name));
    Q_EMIT service.contextUsed(screen);
    // Both values are inserted by a single `arg` call, so a "%2" in the window's title or text
    // isn't taken for a placeholder.
    return u"<screen_context>\nThe user is currently viewing content in %1. Here is the visible text on their "
           "screen:\n%2\n</screen_context>\n\n"_s.arg(screen.application.name, text) +
           prompt;
}
