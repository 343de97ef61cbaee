#pragma once

#include <QString>
#include <stop_token>

/// One request's use of the progress window, for work that has no window of its own. There is one window: it belongs to
/// the request that showed it last, and goes back to an earlier one that is still running when that one ends.
class QuickActionProgressController
{
public:
    QuickActionProgressController() = default;
    QuickActionProgressController(const QuickActionProgressController&) = delete;
    ~QuickActionProgressController() { hide(); }

    /// Takes the window, also from another request. Does nothing once this one is cancelled.
    void show(const QString& message);
    /// Neither shows the window nor takes it.
    void updateMessage(const QString& message);
    /// Gives the window up until the next `show`.
    void hide();

    /// Set by Cancel, which also gives the window up.
    std::stop_token stopToken() const { return m_stop.get_token(); }
    bool isCancelled() const { return m_stop.stop_requested(); }

private:
    static void refreshWindow();
    void cancel();

    QString m_message;
    std::stop_source m_stop;
};
