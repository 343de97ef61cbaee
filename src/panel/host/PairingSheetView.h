#pragma once

#include "base/Task.h"
#include "companion/pairing/CompanionPairingSession.h"

#include <QDialog>

class Button;
class QVBoxLayout;

/// Shows a pairing code until a device has used it. However the sheet is closed, its code is withdrawn.
class PairingSheetView : public QDialog
{
    Q_OBJECT

public:
    /// Ends when the sheet is closed.
    static Task<> present(QWidget* parent);

protected:
    void hideEvent(QHideEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    explicit PairingSheetView(QWidget* parent);

    /// In place of the code on show, or of the one that is being made.
    void renew();
    Task<> beginSession(std::stop_token stop);
    void withdraw();

    void showCode(const CompanionPairingSession& session);
    void showPaired(const QString& name);
    void showExpired();
    void showFailure(const QString& message);
    void showBody(const QList<QWidget*>& parts);

    QVBoxLayout* m_column;
    QWidget* m_body;
    Button* m_closeButton;
    std::stop_source m_preparation;
};
