/*
 * Builds the row for one paired device: an icon picked from its platform text, its name cut to the
 * width at hand, and a caption with a relative time. The row holds its own copy of the device, so
 * changed data needs a new row. Showing the row fills both labels and starts a timer that renews
 * the caption, hiding it stops the timer, and resizing cuts the name again. The revoke button asks
 * first, and then runs the callback given to the constructor.
 */
#include "panel/host/PairedDeviceRow.h"

#include "base/text/RelativeTime.h"
#include "panel/host/HostRow.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/PlainToolTip.h"
#include "ui/windows/Alert.h"

#include <QVBoxLayout>

namespace {

Symbol deviceIcon(const QString& platform)
{
    // The first word found anywhere in the text wins, in any letter case: "iPadOS" gives the
    // tablet, "macOS" the computer, and a text with none of the words falls through to the network
    // symbol.
    constexpr std::pair<QStringView, Symbol> icons[] = {
        {u"ipad", Symbol::tablet}, {u"iphone", Symbol::phone}, {u"mac", Symbol::computer}};
    for (const auto& [word, symbol] : icons) {
        if (platform.contains(word, Qt::CaseInsensitive))
            return symbol;
    }
    return Symbol::network;
}

QString timeAgo(const QDateTime& time)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    // 59 seconds still count as just now, 60 go to relativeTime(). A time slightly in the future
    // gives a negative number, so it reads as just now too.
    return time.secsTo(now) < 60 ? qtTrId("llmHost.justNow") : relativeTime(time, now, RelativeTimeStyle::inSentence);
}

// The name and the callback are taken by value, so they live in the coroutine's frame and don't
// depend on the row after the co_await.
Task<> askToRevoke(QString name, std::function<void()> onRevoke, QWidget* parent)
{
    const auto answer = co_await ask({.title = qtTrId("llmHost.revokeAlertTitle").arg(name),
                                      .message = qtTrId("llmHost.revokeAlertBody"),
                                      .choices = {qtTrId("llmHost.revoke")},
                                      .style = Alert::Style::destructive},
                                     parent);
    if (answer)
        onRevoke();
}

} // namespace

PairedDeviceRow::PairedDeviceRow(const PairedDevice& device, std::function<void()> onRevoke)
    : m_device(device), m_name(new Label), m_lastSeen(new Label({}, Theme::Text::caption))
{
    m_name->setWordWrap(false);
    m_name->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // the name is shortened to fit
    m_name->setToolTip(plainToolTip(device.name));
    auto* revoke = new Button(qtTrId("llmHost.revoke"));
    connect(revoke, &Button::clicked, this, [this, onRevoke = std::move(onRevoke)] {
        start(askToRevoke(m_device.name.simplified(), onRevoke, this), "revoking a device");
    });

    auto* column = new QVBoxLayout(this);
    column->addWidget(new HostRow(deviceIcon(device.platform), {m_name, m_lastSeen}, {revoke}));
    m_refreshTimer.callOnTimeout(this, &PairedDeviceRow::showLastSeen);
}

void PairedDeviceRow::showEvent(QShowEvent*)
{
    showName();
    showLastSeen();
    // At this interval, "just now" is replaced about 15 seconds late at worst.
    m_refreshTimer.start(15s);
}

void PairedDeviceRow::hideEvent(QHideEvent*)
{
    m_refreshTimer.stop();
}

void PairedDeviceRow::resizeEvent(QResizeEvent*)
{
    showName();
}

void PairedDeviceRow::showName()
{
    // Cuts the stored name, not the label's present text, so that a wider row brings back letters
    // that were cut before.
    m_name->setText(m_name->fontMetrics().elidedText(m_device.name.simplified(), Qt::ElideRight, m_name->width()));
}

void PairedDeviceRow::showLastSeen()
{
    // Without a last contact, the time given is that of the pairing.
    m_lastSeen->setText(m_device.lastSeenAt ? qtTrId("llmHost.lastSeen").arg(timeAgo(*m_device.lastSeenAt))
                                            : qtTrId("llmHost.neverConnected").arg(timeAgo(m_device.pairedAt)));
}
