#pragma once

#include <QComboBox>

/// Shows into which calendar new events go that name none, and lets the user choose another.
class CalendarBox : public QComboBox
{
public:
    CalendarBox();

protected:
    void showEvent(QShowEvent* event) override;
};
