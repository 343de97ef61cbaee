#pragma once

#include <QString>

/// A pairing code as the device has read it, or as its user has typed it. Nothing in it is checked.
struct PairedHostPairingPayload
{
    QString host;
    qint64 port = 0;
    QString pairing_token;
    QString mac_pubkey_fingerprint;
    QString cert_fingerprint;
    QString mode;
};
