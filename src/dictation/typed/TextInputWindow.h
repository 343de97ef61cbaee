#pragma once

#include "ui/windows/FloatingPanel.h"

class DraftField;
class Label;
class QStackedWidget;
class Spinner;
class SymbolView;
class WaitingLabel;

/// The panel in which the user types a command. After that, it shows that the command is being handled.
class TextInputWindow : public FloatingPanel
{
    Q_OBJECT

public:
    TextInputWindow();

    /// Opens the panel slightly above the middle of the screen where the user is writing. If the last panel closed
    /// before the user submitted or canceled their command, the command is in the field again, selected.
    void showWindow(const std::optional<Application>& target, bool hasSelectedText);
    /// Says where the result will go, and whether it has to wait for another request.
    void showContext(const std::optional<Application>& target, bool hasSelectedText);
    /// The text without white space around it.
    QString command() const;
    /// What the user has typed since the panel opened, unless they've submitted or canceled it.
    QString typed() const;

Q_SIGNALS:
    /// The user has submitted a command, which is never empty. The panel shows it until it's dismissed or canceled.
    void submitted();

protected:
    void cancel() override;
    void hideEvent(QHideEvent* event) override;

private:
    QWidget* newSymbol();
    QWidget* newInput();
    void submit();
    void setProcessing(bool isProcessing);

    SymbolView* const m_keyboardSymbol;
    Spinner* const m_spinner;
    Label* const m_title;
    Label* const m_context;
    Label* const m_command;
    WaitingLabel* const m_status;
    DraftField* const m_field;
    /// The first page has the field and its buttons, and the second one has the command. The panel keeps its size, or
    /// the second click of a double-click could land outside it, and cancel the command.
    QStackedWidget* const m_pages;
    QWidget* m_closeButton;
};
