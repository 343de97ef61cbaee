#include "ui/labels/WaitingLabel.h"

namespace {
constexpr const char* texts[] = {
    QT_TRID_NOOP("loading.takingAWhile"),
    QT_TRID_NOOP("loading.stillWorking"),
    QT_TRID_NOOP("loading.almostThere"),
};
} // namespace

WaitingLabel::WaitingLabel(Times times, Theme::Text size, WaitReason::Where window)
    : Label({}, size, Tone::secondary), m_window(window)
{
    hide();
    for (size_t step = 0; step < times.size(); ++step) {
        m_timers[step].setInterval(times[step]);
        connect(&m_timers[step], &QTimer::timeout, this, [this, step] { say(qtTrId(texts[step])); });
    }
    connect(&WaitReason::shared(), &WaitReason::changed, this, [this] {
        if (m_isWaiting)
            say(m_text);
    });
}

void WaitingLabel::start(const QString& firstText)
{
    m_isWaiting = true;
    say(firstText);
    for (QTimer& timer : m_timers)
        timer.start();
}

void WaitingLabel::stop(const QString& lastText)
{
    m_isWaiting = false;
    say(lastText);
    for (QTimer& timer : m_timers)
        timer.stop();
}

void WaitingLabel::say(const QString& text)
{
    m_text = text;
    const QString reason = m_isWaiting ? WaitReason::shared().text(m_window) : QString();
    setText(reason.isEmpty() ? text : reason);
    setVisible(!this->text().isEmpty());
}
