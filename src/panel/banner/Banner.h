#pragma once

#include "ui/DynamicBackgroundView.h"
#include "ui/Symbol.h"

class Label;
class QVBoxLayout;

/// A tinted notice above the settings pages.
class Banner : public DynamicBackgroundView
{
public:
    Banner(Symbol symbol, const QString& title);

    void setTitle(const QString& text);
    void setSubtitle(const QString& text);
    /// Adds a row of controls below the text, and returns the row.
    QWidget* addRow(const QList<QWidget*>& controls);

private:
    QVBoxLayout* m_column;
    Label* m_title;
    Label* m_subtitle;
};
