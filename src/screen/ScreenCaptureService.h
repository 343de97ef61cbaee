#pragma once

#include "base/Task.h"
#include "screen/ScreenContext.h"

#include <optional>

/// Reads the text of the window that the user is working in, if they've turned that on. Only the text is kept, and only
/// in memory. Failures are only logged.
class ScreenCaptureService : public QObject
{
    Q_OBJECT

public:
    static ScreenCaptureService& shared();

    /// Reads the window of this application or, if none is given, the active window. First forgets the text of any
    /// other window, even if Quorin may not read this one. Cancels an earlier capture, which then returns nothing.
    Task<std::optional<ScreenContext>> captureCurrentScreen(std::optional<Application> targetApp = {});
    /// Reads the application's window in the background.
    void startCapture(const Application& targetApp);

    /// The last text that was read, however old.
    const std::optional<ScreenContext>& latestContext() const { return m_latestContext; }
    /// Waits for the current capture, if there is one. Returns nothing if the text is too old, if the user has turned
    /// this off, or if a stop is requested.
    Task<std::optional<ScreenContext>> awaitContext(std::stop_token stop = {});
    /// Like `awaitContext`, but doesn't wait.
    std::optional<ScreenContext> usableContext() const;

    /// Ends the current capture. Otherwise, quitting would unload the text recognition library while worker threads are
    /// using it.
    Task<> shutDown();

Q_SIGNALS:
    /// The text has been added to a prompt.
    void contextUsed(const ScreenContext& context);
    void captureEnded();

private:
    std::optional<ScreenContext> m_latestContext;
    std::optional<std::stop_source> m_captureStop;
};
