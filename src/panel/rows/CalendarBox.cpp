/*
 * Fills a combo box with the user's calendars and stores the choice as the default calendar. The
 * list is read asynchronously each time the box is shown or the setting changes.
 */
#include "panel/rows/CalendarBox.h"

#include "actions/calendar/DefaultCalendar.h"
#include "platform/Calendar.h"

#include <QPointer>

namespace {
Task<> fill(QPointer<QComboBox> box)
{
    const std::unique_ptr<Calendar> calendar = Calendar::inFolder(Settings::shared().calendarFolder());
    const QStringList names = co_await calendar->calendarsForEvents();
    // The box may have been destroyed while the calendars were being listed.
    if (!box)
        co_return;
    const QSignalBlocker silent(box);
    box->clear();
    box->addItem(qtTrId("settings.automation.askForCalendar"));
    for (const QString& name : names)
        box->addItem(name, name);
    // `findData` returns -1 for a calendar that isn't listed, which selects the first entry
    // instead.
    box->setCurrentIndex(std::max(0, box->findData(defaultCalendar()())));
}
} // namespace

CalendarBox::CalendarBox()
{
    defaultCalendar().whenChanged(this, [this] { start(fill(this), "listing the calendars"); });
    connect(this, &QComboBox::activated, this, [this] { defaultCalendar().set(currentData().toString()); });
}

void CalendarBox::showEvent(QShowEvent* event)
{
    start(fill(this), "listing the calendars");
    QComboBox::showEvent(event);
}
