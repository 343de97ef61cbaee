/*
 * Takes a picture of a window, recognizes its text, and keeps the last result in
 * `m_latestContext`. `m_captureStop` marks the current capture: a newer call to
 * `captureCurrentScreen` stops the older one and replaces the mark. Only the capture that still
 * owns the mark emits `captureEnded`, which `awaitContext` waits for. The setting, the age, and
 * the blocked applications are checked again whenever the text is requested through
 * `usableContext`.
 */
#include "screen/ScreenCaptureService.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "platform/TextRecognizer.h"
#include "platform/WindowCamera.h"
#include "platform/Workspace.h"
#include "screen/ScreenContextPrivacy.h"

#include <QCoreApplication>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
std::nullopt_t logFailure(const QString& reason)
{
    logLine(u"[Quorin-ScreenContext] "_s + reason);
    return std::nullopt;
}

bool isQuorin(const Application& application)
{
    return application.processId == QCoreApplication::applicationPid() ||
           application.bundleIdentifier == u"com.quorin.Quorin";
}

// The arguments are passed by value because the coroutine may still need them after its caller's
// variables are gone.
Task<std::optional<ScreenContext>> readWindow(Application application, std::stop_token stop)
{
    if (application.bundleIdentifier.isEmpty() || isQuorin(application))
        co_return std::nullopt;
    // This must come before the picture is taken, so that a blocked window isn't even captured.
    if (ScreenContextPrivacy::isAppBlocked(application))
        co_return logFailure(u"App blocked: %1 (%2)"_s.arg(application.name, application.bundleIdentifier));
    QImage picture = co_await WindowCamera::shared().picture(application);
    if (picture.isNull())
        co_return logFailure(u"Failed to capture window for "_s + application.name);

    QString text;
    try {
        text = (co_await TextRecognizer::shared().recognize(std::move(picture), stop)).join(u'\n').trimmed();
    } catch (const Error& error) {
        co_return logFailure(u"OCR failed: "_s + error.message());
    }
    // Recognition may finish despite the stop. Its result is dropped here, or it could replace the
    // text of a newer capture.
    if (stop.stop_requested())
        co_return std::nullopt;
    const qsizetype length = characterCount(text);
    if (length < 3)
        co_return logFailure(u"No text extracted from "_s + application.name);
    logLine(u"[Quorin-ScreenContext] Captured %1 chars from %2"_s.arg(QString::number(length), application.name));
    co_return ScreenContext{text, application};
}
} // namespace

ScreenCaptureService& ScreenCaptureService::shared()
{
    static auto* const instance = new ScreenCaptureService;
    return *instance;
}

Task<std::optional<ScreenContext>> ScreenCaptureService::captureCurrentScreen(std::optional<Application> targetApp)
{
    if (!Settings::shared().screenContextEnabled())
        co_return std::nullopt;
    Application target = targetApp ? *targetApp : Workspace::shared().frontmostApplication().value_or(Application());
    if (target.name.isEmpty())
        target.name = u"Unknown"_s;
    if (m_latestContext && m_latestContext->application != target)
        m_latestContext.reset();

    if (m_captureStop)
        m_captureStop->request_stop();
    // The copy shares its stop state with the member, and two sources are equal only if they share
    // one. The guard can therefore tell whether a newer capture has replaced this one. If so, it
    // leaves the mark alone, and whoever is waiting goes on to wait for the newer capture.
    const std::stop_source source = m_captureStop.emplace();
    const auto end = qScopeGuard([this, &source] {
        if (m_captureStop != source)
            return;
        m_captureStop.reset();
        Q_EMIT captureEnded();
    });
    std::optional<ScreenContext> context = co_await readWindow(target, source.get_token());
    // After a failure, the previous text of the same application stays, until it's too old for
    // `usableContext`.
    if (context)
        m_latestContext = context;
    co_return context;
}

void ScreenCaptureService::startCapture(const Application& targetApp)
{
    // The lambda has no captures because they would be destroyed with it when this function
    // returns. Parameters are copied into the coroutine and live as long as it does.
    const auto capture = [](ScreenCaptureService* service, Application target) -> Task<> {
        co_await service->captureCurrentScreen(target);
    };
    start(capture(this, targetApp), "reading the active window");
}

Task<std::optional<ScreenContext>> ScreenCaptureService::awaitContext(std::stop_token stop)
{
    if (m_captureStop)
        co_await happened(this, &ScreenCaptureService::captureEnded, 1min, stop);
    co_return stop.stop_requested() ? std::nullopt : usableContext();
}

std::optional<ScreenContext> ScreenCaptureService::usableContext() const
{
    const bool isUsable = Settings::shared().screenContextEnabled() && m_latestContext && m_latestContext->isFresh() &&
                          !ScreenContextPrivacy::isAppBlocked(m_latestContext->application);
    return isUsable ? m_latestContext : std::nullopt;
}

Task<> ScreenCaptureService::shutDown()
{
    // The mark isn't reset here. The capture does that itself when it ends, so the next line still
    // waits for it.
    if (m_captureStop)
        m_captureStop->request_stop();
    co_await awaitContext();
}
