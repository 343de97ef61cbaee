#pragma once

#include <QString>
#include <stop_token>

/// Shows the progress of a request that has no window of its own. All requests share a single progress window. It shows
/// the latest request and, when that ends, an earlier one that is still running.
class QuickActionProgressController
{
public:
    QuickActionProgressController() = default;
    QuickActionProgressController(const QuickActionProgressController&) = delete;
    ~QuickActionProgressController() { hide(); }

    /// Shows the window for this request, even if another one is using it. Does nothing after this request has been
    /// canceled.
    void show(const QString& message);
    /// Changes the message without showing the window.
    void updateMessage(const QString& message);
    /// Gives up the window until `show` is called again.
    void hide();

    /// Requested by the Cancel button, which also hides the window.
    std::stop_token stopToken() const { return m_stop.get_token(); }
    bool isCancelled() const { return m_stop.stop_requested(); }

private:
    static void refreshWindow();
    void cancel();

    QString m_message;
    std::stop_source m_stop;
};
