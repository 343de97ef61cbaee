#pragma once

#include "base/Task.h"
#include "screen/ScreenContext.h"

#include <optional>

/// Reads the text of the window that the user works in, if they have switched that on. Only the text is kept, and only
/// in memory. Whatever fails costs a log line at most.
class ScreenCaptureService : public QObject
{
    Q_OBJECT

public:
    static ScreenCaptureService& shared();

    /// Reads the application's window, or that of the one in front. The text of any other window is dropped at once,
    /// also when this one is refused, and a capture that still runs gives nothing.
    Task<std::optional<ScreenContext>> captureCurrentScreen(std::optional<Application> targetApp = {});
    /// Reads the application's window for a caller that goes on meanwhile.
    void startCapture(const Application& targetApp);

    /// What is there now, of whatever age.
    const std::optional<ScreenContext>& latestContext() const { return m_latestContext; }
    /// Waits for the capture that is running, if one is. Nothing when the context is stale, when the user no longer
    /// wants it read, and after a stop.
    Task<std::optional<ScreenContext>> awaitContext(std::stop_token stop = {});
    /// `awaitContext` without the wait.
    std::optional<ScreenContext> usableContext() const;

    /// Ends the running capture: the exit would destroy the recogniser's library under its workers.
    Task<> shutDown();

Q_SIGNALS:
    /// Its text has been put into a prompt.
    void contextUsed(const ScreenContext& context);
    void captureEnded();

private:
    std::optional<ScreenContext> m_latestContext;
    std::optional<std::stop_source> m_running;
};
