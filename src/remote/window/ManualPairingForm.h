#pragma once

#include "companion/pairing/PairedHostPairingPayload.h"
#include "platform/ServiceBrowser.h"

#include <QWidget>

class Button;
class QLineEdit;

/// Lets the user type in the values of a pairing code.
class ManualPairingForm : public QWidget
{
    Q_OBJECT

public:
    ManualPairingForm();

    void setAddress(const ServiceAddress& address);
    /// Does nothing if there's no token yet.
    void selectToken();
    /// Throws a HostPairingError if the port isn't valid.
    PairedHostPairingPayload payload() const;

Q_SIGNALS:
    /// Only emitted if every field is filled in.
    void submitted();

private:
    QLineEdit* addField(const QString& label, const QString& placeholder);

    Button* m_pairButton;
    QLineEdit* m_hostField;
    QLineEdit* m_portField;
    QLineEdit* m_tokenField;
    QLineEdit* m_certFingerprintField;
    QLineEdit* m_macPubkeyFingerprintField;
};
