#pragma once

#include <QComboBox>

/// Lets the user choose the calendar for new events that don't name one.
class CalendarBox : public QComboBox
{
public:
    CalendarBox();

protected:
    void showEvent(QShowEvent* event) override;
};
