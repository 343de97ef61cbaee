#pragma once

#include "base/Task.h"
#include "companion/pairing/CompanionPairingSession.h"

#include <QDialog>

class Button;
class QVBoxLayout;

/// Shows a pairing code until a device uses it. Closing the sheet in any way invalidates the code.
class PairingSheetView : public QDialog
{
public:
    /// Returns when the sheet is closed.
    static Task<> present(QWidget* parent);

protected:
    void hideEvent(QHideEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    explicit PairingSheetView(QWidget* parent);

    /// Replaces the current code with a new one.
    void renewCode();
    Task<> requestCode(std::stop_token stop);
    void cancelCode();

    void showCode(const CompanionPairingSession& session);
    void showPairedDevice(const QString& name);
    void showExpired();
    void showFailure(const QString& message);
    void showBody(const QList<QWidget*>& parts);

    QVBoxLayout* m_column;
    QWidget* m_body;
    Button* m_closeButton;
    std::stop_source m_codeRequest;
};
