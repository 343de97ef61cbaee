#pragma once

#include "companion/devices/CompanionPairedDevices.h"
#include "ui/controls/Button.h"
#include "ui/settings/SettingsCard.h"

/// The devices that have been paired with a code, and buttons to pair and revoke devices.
class PairedDevicesCard : public SettingsCard
{
public:
    PairedDevicesCard();

protected:
    void showEvent(QShowEvent* event) override;

private:
    void reload();
    Task<> load();
    void showDevices(const QList<PairedDevice>& devices);

    CompanionPairedDevices& m_registry = CompanionPairedDevices::shared();
    QList<PairedDevice> m_devices;
    QList<QWidget*> m_rows;
    QWidget* m_noDevicesNote;
    QWidget* m_unreadableWarning;
    QWidget* m_unsavedWarning;
    Button* m_revokeAllButton;
};
