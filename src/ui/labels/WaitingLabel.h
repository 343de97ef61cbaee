#pragma once

#include "ui/labels/Label.h"

#include <array>
#include <chrono>
#include <QTimer>

/// Words for a long wait, which change as it goes on: that it takes a while, that the work goes on, that it is nearly
/// done. A `WaitReason` takes their place. It takes no room while it has nothing to say.
class WaitingLabel : public Label
{
    Q_OBJECT

public:
    /// When each of the three texts comes, counted from `start`.
    using Times = std::array<std::chrono::milliseconds, 3>;

    explicit WaitingLabel(Times times, Theme::Text size = Theme::Text::body);

    /// A wait begins, with this text until the first of the three. Nothing of an earlier wait comes any more.
    void start(const QString& firstText = {});
    /// The wait is over; this text stays.
    void stop(const QString& lastText = {});

private:
    void say(const QString& text);

    std::array<QTimer, 3> m_timers;
    QString m_text; ///< without a reason
    bool m_isWaiting = false;
};
