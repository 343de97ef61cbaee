#pragma once

#include "base/Task.h"
#include "companion/pairing/PairedHostPairingPayload.h"

#include <QDialog>
#include <QMap>

class Button;
class Label;
class QStackedWidget;

/// Pairs this computer with another one, using a code that the user scans, types, or pastes. Can also find that
/// computer on the network. Closing the sheet doesn't cancel a pairing that has started.
class RemoteHostPairingSheet : public QDialog
{
public:
    /// Returns when the sheet is closed.
    static Task<> present(QWidget* parent);

private:
    enum class Phase { picking, scanning, discovering, manual, verifying, success, failure };

    explicit RemoteHostPairingSheet(QWidget* parent);

    QWidget* newPickerPage();
    QWidget* newScannerPage();
    QWidget* newDiscoveryPage();
    QWidget* newJsonPage();
    QWidget* newSuccessPage();
    QWidget* newFailurePage();
    Button* newButtonTo(Phase phase, const QString& text);
    Button* newCancelButton();

    void setPhase(Phase phase);
    void showFailure(const QString& message);
    void handleScannedPayload(const QString& text);
    /// If `readPayload` throws, the error is shown like any other.
    Task<> kickOffPairing(std::function<PairedHostPairingPayload()> readPayload);

    QStackedWidget* m_pages;
    QMap<Phase, QWidget*> m_phasePages;
    Label* m_pairedNameLabel;
    Label* m_failureLabel;
};
