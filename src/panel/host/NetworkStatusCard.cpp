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
      m_lan(new AddressRow(Symbol::wireless, qtTrId("llmHost.lanLabel"))),
      m_tailscale(new AddressRow(Symbol::globe, qtTrId("llmHost.tailscaleLabel"))),
      m_installTailscale(newInstallTailscaleRow()),
      m_public(new AddressRow(Symbol::network, qtTrId("llmHost.publicIPLabel"), {m_spinner, m_refreshButton}))
{
    for (QWidget* row : QList<QWidget*>{m_lan, m_tailscale, m_installTailscale, m_public})
        addRow(row);
    m_lan->setHint(qtTrId("llmHost.lanHint"));
    m_spinner->hide();
    showMode();
    connect(&Settings::shared(), &Settings::mobileCompanionSettingsChanged, this, &NetworkStatusCard::showMode);
    connect(m_refreshButton, &IconButton::clicked, this,
            [this] { start(refreshPublicIP(), "looking up the public address"); });
}

void NetworkStatusCard::showEvent(QShowEvent*)
{
    m_lan->setAddress(LANIPDetector::detect().value_or(InterfaceAddress()).ip);
    start(refreshTailscale(), "asking Tailscale");
    if (isChosen(CompanionConnectionMode::portForward))
        m_refreshButton->click();
}

void NetworkStatusCard::showMode()
{
    const bool wantsTailscale = isChosen(CompanionConnectionMode::tailscale);
    m_tailscale->setVisible(wantsTailscale && m_isTailscaleInstalled);
    m_installTailscale->setVisible(wantsTailscale && !m_isTailscaleInstalled);
    m_public->setVisible(isChosen(CompanionConnectionMode::portForward));
    m_public->setHint(qtTrId("llmHost.portForwardHint").arg(Settings::shared().mobileCompanionPort()));
    update(); // repaints the lines between the rows
}

Task<> NetworkStatusCard::refreshTailscale()
{
    const QPointer self = this;
    const TailscaleStatus status = co_await TailscaleDetector::detect();
    if (!self)
        co_return;
    m_isTailscaleInstalled = status.installed;
    m_tailscale->setAddress(status.ip.value_or(QString()));
    m_tailscale->setHint(status.signedIn() ? qtTrId("llmHost.tailscaleSignedIn")
                                           : qtTrId("llmHost.tailscaleNotSignedIn"));
    showMode();
}

Task<> NetworkStatusCard::refreshPublicIP()
{
    const QPointer self = this;
    m_public->setError({});
    m_refreshButton->hide();
    m_spinner->show();
    QString address;
    QString failure;
    try {
        address = co_await PublicIPDetector::fetch();
    } catch (const PublicIPDetector::DetectError& error) {
        failure = error.message();
    }
    if (!self)
        co_return;
    m_public->setAddress(address);
    m_public->setError(failure);
    m_spinner->hide();
    m_refreshButton->show();
}
