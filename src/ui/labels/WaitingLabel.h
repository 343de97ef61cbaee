#pragma once

#include "ui/labels/Label.h"

#include <array>
#include <chrono>
#include <QTimer>

/// Texts for a long wait: first that it takes a while, then that it's still going on, and finally that it's almost
/// done. If there's a `WaitReason`, it's shown instead. The label takes up no space while it's empty.
class WaitingLabel : public Label
{
    Q_OBJECT

public:
    /// When to show each of the three texts, counted from `start`.
    using Times = std::array<std::chrono::milliseconds, 3>;

    explicit WaitingLabel(Times times, Theme::Text size = Theme::Text::body);

    /// Starts a new wait with this text, until the first of the three is due. Cancels the texts of an earlier wait.
    void start(const QString& firstText = {});
    /// Ends the wait. This text stays.
    void stop(const QString& lastText = {});

private:
    void say(const QString& text);

    std::array<QTimer, 3> m_timers;
    QString m_text; ///< shown if there's no `WaitReason`
    bool m_isWaiting = false;
};
