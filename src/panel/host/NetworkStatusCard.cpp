#include "panel/host/NetworkStatusCard.h"

#include "companion/network/LANIPDetector.h"
#include "companion/network/PublicIPDetector.h"
#include "companion/network/TailscaleDetector.h"
#include "companion/pairing/CompanionConnectionMode.h"
#include "config/Settings.h"
#include "panel/host/AddressRow.h"
#include "panel/host/HostRow.h"
#include "platform/Desktop.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"

#include <QPointer>

using namespace Qt::StringLiterals;

namespace {

bool isChosen(CompanionConnectionMode mode)
{
    return connectionModeFrom(Settings::shared().mobileCompanionMode()) == mode;
}

QWidget* newInstallTailscaleRow()
{
    auto* install = new Button(qtTrId("llmHost.installTailscale"));
    QObject::connect(install, &Button::clicked,
                     [] { Desktop::shared().openAddress(QUrl(u"https://tailscale.com/download/linux"_s)); });
    return new HostRow(Symbol::globe, {new Label(qtTrId("llmHost.tailscaleLabel")),
                                       new Label(qtTrId("llmHost.tailscaleFree"), Theme::Text::caption), install});
}

} // namespace

NetworkStatusCard::NetworkStatusCard()
    : m_refreshButton(new IconButton(Symbol::refresh, qtTrId("llmHost.refreshPublicIP"))), m_spinner(new Spinner),
      m_lanRow(new AddressRow(Symbol::wireless, qtTrId("llmHost.lanLabel"))),
      m_tailscaleRow(new AddressRow(Symbol::globe, qtTrId("llmHost.tailscaleLabel"))),
      m_installTailscaleRow(newInstallTailscaleRow()),
      m_publicIPRow(new AddressRow(Symbol::network, qtTrId("llmHost.publicIPLabel"), {m_spinner, m_refreshButton}))
{
    for (QWidget* row : QList<QWidget*>{m_lanRow, m_tailscaleRow, m_installTailscaleRow, m_publicIPRow})
        addRow(row);
    m_lanRow->setHint(qtTrId("llmHost.lanHint"));
    m_spinner->hide();
    showRowsForMode();
    connect(&Settings::shared(), &Settings::mobileCompanionSettingsChanged, this, &NetworkStatusCard::showRowsForMode);
    connect(m_refreshButton, &IconButton::clicked, this,
            [this] { start(refreshPublicIP(), "looking up the public address"); });
}

void NetworkStatusCard::showEvent(QShowEvent*)
{
    m_lanRow->setAddress(LANIPDetector::detect().value_or(InterfaceAddress()).ip);
    start(refreshTailscale(), "asking Tailscale");
    if (isChosen(CompanionConnectionMode::portForward))
        m_refreshButton->click();
}

void NetworkStatusCard::showRowsForMode()
{
    const bool usesTailscale = isChosen(CompanionConnectionMode::tailscale);
    m_tailscaleRow->setVisible(usesTailscale && m_isTailscaleInstalled);
    m_installTailscaleRow->setVisible(usesTailscale && !m_isTailscaleInstalled);
    m_publicIPRow->setVisible(isChosen(CompanionConnectionMode::portForward));
    m_publicIPRow->setHint(qtTrId("llmHost.portForwardHint").arg(Settings::shared().mobileCompanionPort()));
    update(); // repaints the lines between the rows
}

Task<> NetworkStatusCard::refreshTailscale()
{
    const QPointer self = this;
    const TailscaleStatus status = co_await TailscaleDetector::detect();
    if (!self)
        co_return;
    m_isTailscaleInstalled = status.installed;
    m_tailscaleRow->setAddress(status.ip.value_or(QString()));
    m_tailscaleRow->setHint(status.signedIn() ? qtTrId("llmHost.tailscaleSignedIn")
                                              : qtTrId("llmHost.tailscaleNotSignedIn"));
    showRowsForMode();
}

Task<> NetworkStatusCard::refreshPublicIP()
{
    const QPointer self = this;
    m_publicIPRow->setError({});
    m_refreshButton->hide();
    m_spinner->show();
    QString address;
    QString errorMessage;
    try {
        address = co_await PublicIPDetector::fetch();
    } catch (const PublicIPDetector::DetectError& error) {
        errorMessage = error.message();
    }
    if (!self)
        co_return;
    m_publicIPRow->setAddress(address);
    m_publicIPRow->setError(errorMessage);
    m_spinner->hide();
    m_refreshButton->show();
}
