#pragma once

#include "base/Task.h"
#include "ui/labels/Label.h"
#include "ui/labels/WaitReason.h"

#include <array>
#include <chrono>

/// Tells the user during a long wait that it takes a while, then that it's still going on, and finally that it's almost
/// done. If there's a `WaitReason`, shows that instead. An empty label takes up no space.
class WaitingLabel : public Label
{
public:
    /// When to show each of the three messages, counted from `start`.
    using Times = std::array<std::chrono::milliseconds, 3>;

    explicit WaitingLabel(Times times, Theme::Text size = Theme::Text::body,
                          WaitReason::Where window = WaitReason::Where::outsideChat);

    /// Starts a new wait with this text, which stays until the first message is due. Cancels an earlier wait.
    void start(const QString& firstText = {});
    /// Ends the wait. This text stays.
    void stop(const QString& lastText = {});

private:
    void say(const QString& text);

    const WaitReason::Where m_window;
    std::array<SingleShotTimer, 3> m_timers;
    QString m_text; ///< shown if there's no `WaitReason`
    bool m_isWaiting = false;
};
