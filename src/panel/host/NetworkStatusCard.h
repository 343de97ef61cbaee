#pragma once

#include "base/Task.h"
#include "ui/settings/SettingsCard.h"

class AddressRow;
class IconButton;

/// The addresses for the chosen connection mode. They're looked up each time the card is shown.
class NetworkStatusCard : public SettingsCard
{
public:
    NetworkStatusCard();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void showRowsForMode();
    Task<> refreshTailscale();
    Task<> refreshPublicIP();

    IconButton* m_refreshButton;
    QWidget* m_spinner;
    AddressRow* m_lanRow;
    AddressRow* m_tailscaleRow;
    QWidget* m_installTailscaleRow;
    AddressRow* m_publicIPRow;
    bool m_isTailscaleInstalled = false;
};
