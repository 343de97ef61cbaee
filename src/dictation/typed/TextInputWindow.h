#pragma once

#include "ui/windows/FloatingPanel.h"

class Label;
class PasteableTextField;
class QStackedWidget;
class Spinner;
class SymbolView;
class WaitingLabel;

/// The panel in which a command is typed, and which then shows that it is being handled.
class TextInputWindow : public FloatingPanel
{
    Q_OBJECT

public:
    TextInputWindow();

    /// With an empty field, a little above the middle of the screen on which the user writes.
    void showWindow(const std::optional<Application>& target, bool hasSelectedText);
    /// Says where the result will go, and whether it has to wait for that of another request.
    void showContext(const std::optional<Application>& target, bool hasSelectedText);
    /// Without white space at its ends.
    QString command() const;

Q_SIGNALS:
    /// The command isn't empty. The panel shows it from now on, until it is dismissed or cancelled.
    void submitted();

protected:
    void hideEvent(QHideEvent* event) override;

private:
    QWidget* newSymbol();
    QWidget* newInput();
    QWidget* newOutcome();
    void submit();
    void setProcessing(bool isProcessing);

    SymbolView* const m_keyboard;
    Spinner* const m_spinner;
    Label* const m_title;
    Label* const m_context;
    Label* const m_command;
    WaitingLabel* const m_status;
    PasteableTextField* const m_field;
    /// The field with its buttons, then the command. The panel keeps its size, or the second half of a double click on
    /// a button would fall beside it, which cancels.
    QStackedWidget* const m_pages;
    QWidget* m_close;
};
