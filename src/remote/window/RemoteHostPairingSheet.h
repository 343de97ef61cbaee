#pragma once

#include "base/Task.h"
#include "companion/pairing/PairedHostPairingPayload.h"

#include <QDialog>
#include <QMap>

class Button;
class Label;
class QStackedWidget;

/// Pairs this machine with another by a code that is scanned, typed or pasted. A pairing that is under way goes on
/// when the sheet is closed.
class RemoteHostPairingSheet : public QDialog
{
    Q_OBJECT

public:
    /// Ends when the sheet is closed.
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
    /// What `readPayload` throws is shown like any other failure.
    Task<> kickOffPairing(std::function<PairedHostPairingPayload()> readPayload);

    QStackedWidget* m_pages;
    QMap<Phase, QWidget*> m_pageOf;
    Label* m_pairedName;
    Label* m_failure;
};
