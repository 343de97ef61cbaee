#pragma once

#include <QString>

/// A pairing code as the device read it, or as its user typed it. None of it has been checked.
struct PairedHostPairingPayload
{
    QString host;
    qint64 port = 0;
    QString pairing_token;
    QString mac_pubkey_fingerprint;
    QString cert_fingerprint;
    QString mode;
};
