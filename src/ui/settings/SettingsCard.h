#pragma once

#include "ui/DynamicBackgroundView.h"

class QVBoxLayout;

/// Rows that belong together, with thin lines between the visible ones.
class SettingsCard : public DynamicBackgroundView
{
public:
    SettingsCard();

    void addRow(QWidget* row);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QVBoxLayout* m_rows;
};
