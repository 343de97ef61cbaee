#pragma once

#include "ui/Symbol.h"

#include <QWidget>

class PaneHeader;
class QScrollArea;

/// Shows code or text of any length in a few lines, with scroll bars.
class CodePane : public QWidget
{
public:
    CodePane();

    void setTitle(Symbol symbol, const QString& title);
    void setCode(const QString& code, bool isProse);

    QSize sizeHint() const override;

private:
    PaneHeader* m_header;
    QScrollArea* m_scrolling;
    int m_wantedHeight = 0; ///< without the header
};
