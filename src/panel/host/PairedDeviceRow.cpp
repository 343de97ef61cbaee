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
    constexpr std::pair<QStringView, Symbol> icons[] = {
        {u"ipad", Symbol::tablet}, {u"iphone", Symbol::phone}, {u"mac", Symbol::computer}};
    for (const auto& [word, symbol] : icons) {
        if (platform.contains(word, Qt::CaseInsensitive))
            return symbol;
    }
    return Symbol::network;
}

QString ago(const QDateTime& then)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    return then.secsTo(now) < 60 ? qtTrId("llmHost.justNow") : relativeTime(then, now, RelativeTimeStyle::inSentence);
}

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
    : m_device(device), m_name(new Label), m_seen(new Label({}, Theme::Text::caption))
{
    m_name->setWordWrap(false);
    m_name->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // the name is shortened to fit
    m_name->setToolTip(plainToolTip(device.name));
    auto* revoke = new Button(qtTrId("llmHost.revoke"));
    connect(revoke, &Button::clicked, this, [this, onRevoke = std::move(onRevoke)] {
        start(askToRevoke(m_device.name.simplified(), onRevoke, this), "revoking a device");
    });

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(new HostRow(deviceIcon(device.platform), {m_name, m_seen}, {revoke}));
    m_ticker.callOnTimeout(this, &PairedDeviceRow::showSeen);
}

void PairedDeviceRow::showEvent(QShowEvent*)
{
    showName();
    showSeen();
    m_ticker.start(15s);
}

void PairedDeviceRow::hideEvent(QHideEvent*)
{
    m_ticker.stop();
}

void PairedDeviceRow::resizeEvent(QResizeEvent*)
{
    showName();
}

void PairedDeviceRow::showName()
{
    m_name->setText(m_name->fontMetrics().elidedText(m_device.name.simplified(), Qt::ElideRight, m_name->width()));
}

void PairedDeviceRow::showSeen()
{
    m_seen->setText(m_device.lastSeenAt ? qtTrId("llmHost.lastSeen").arg(ago(*m_device.lastSeenAt))
                                        : qtTrId("llmHost.neverConnected").arg(ago(m_device.pairedAt)));
}
