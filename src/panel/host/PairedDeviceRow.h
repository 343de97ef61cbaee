#pragma once

#include "base/Task.h"
#include "companion/devices/PairedDevice.h"

#include <QWidget>

class Label;

/// A paired device, when it was last seen, and a button to revoke it, which asks first.
class PairedDeviceRow : public QWidget
{
public:
    PairedDeviceRow(const PairedDevice& device, std::function<void()> onRevoke);

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void showName();
    void showLastSeen();

    const PairedDevice m_device;
    Label* m_name;
    Label* m_lastSeen;
    QTimer m_refreshTimer;
};
