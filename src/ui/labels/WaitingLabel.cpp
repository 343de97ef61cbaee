#include "ui/labels/WaitingLabel.h"

namespace {
constexpr const char* texts[] = {
    QT_TRID_NOOP("loading.takingAWhile"),
    QT_TRID_NOOP("loading.stillWorking"),
    QT_TRID_NOOP("loading.almostThere"),
};
} // namespace

WaitingLabel::WaitingLabel(Times times, Theme::Text size) : Label({}, size, Tone::secondary)
{
    hide();
    for (size_t step = 0; step < times.size(); ++step) {
        m_timers[step].setSingleShot(true);
        m_timers[step].setInterval(times[step]);
        connect(&m_timers[step], &QTimer::timeout, this, [this, step] { say(qtTrId(texts[step])); });
    }
}

void WaitingLabel::start(const QString& firstText)
{
    say(firstText);
    for (QTimer& timer : m_timers)
        timer.start();
}

void WaitingLabel::stop(const QString& lastText)
{
    say(lastText);
    for (QTimer& timer : m_timers)
        timer.stop();
}

void WaitingLabel::say(const QString& text)
{
    setText(text);
    setVisible(!text.isEmpty());
}
