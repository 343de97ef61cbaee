#pragma once

#include "ui/DynamicBackgroundView.h"
#include "ui/Symbol.h"

class Label;
class QVBoxLayout;

/// A tinted notice above the pages of the settings.
class Banner : public DynamicBackgroundView
{
    Q_OBJECT

public:
    Banner(Symbol symbol, const QString& title);

    void setSubtitle(const QString& text);
    /// Controls side by side, below the words. Returns their row.
    QWidget* addRow(const QList<QWidget*>& controls);

private:
    QVBoxLayout* m_column;
    Label* m_subtitle;
};
