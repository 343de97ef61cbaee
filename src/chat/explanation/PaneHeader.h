#pragma once

#include "ui/controls/CopyButton.h"
#include "ui/Symbol.h"

#include <QWidget>

class Label;
class SymbolView;

/// The line above a pane in the explanation window: a title, and a button that copies the pane's content.
class PaneHeader : public QWidget
{
public:
    explicit PaneHeader(CopyButton::Format format);

    void setTitle(Symbol symbol, const QString& title);
    void setContent(const QString& text);

private:
    SymbolView* m_symbol;
    Label* m_title;
    CopyButton* m_copy;
};
