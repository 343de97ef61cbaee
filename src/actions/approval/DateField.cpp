/*
 * Shows a placeholder and a button until a date is set, then a picker with the weekday beside it.
 * `m_date` holds the value, because a QDateTimeEdit can't be empty. `setDate` is silent, so that
 * code can fill in the field, while a click on the button and a change in the picker both emit
 * `edited`.
 */
#include "actions/approval/DateField.h"

#include "ui/controls/Button.h"
#include "ui/labels/Label.h"

#include <QDateTimeEdit>
#include <QEvent>
#include <QHBoxLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

namespace {
/// Clicking part of the date selects that part, so that the user can type over it. By default, Qt only places the
/// cursor there, and doesn't accept more digits if the part is complete.
class DatePicker : public QDateTimeEdit
{
public:
    DatePicker() { lineEdit()->installEventFilter(this); }

private:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        // If the user has selected text by dragging, that selection stays.
        if (event->type() == QEvent::MouseButtonRelease && !lineEdit()->hasSelectedText())
            setSelectedSection(currentSection());
        return QDateTimeEdit::eventFilter(watched, event);
    }
};
} // namespace

DateField::DateField(const QString& placeholder)
    : m_picker(new DatePicker), m_weekdayLabel(new Label({}, Theme::Text::body, Label::Tone::secondary)),
      m_placeholder(new QWidget)
{
    auto* set = new Button(qtTrId("actionApproval.setDate"));
    // Otherwise, Enter in a dialog could press this button and set a date by accident.
    set->setAutoDefault(false);
    auto* placeholderRow = new QHBoxLayout(m_placeholder);
    placeholderRow->addWidget(new Label(placeholder, Theme::Text::body, Label::Tone::secondary), 1);
    placeholderRow->addWidget(set);

    auto* row = new QHBoxLayout(this);
    row->addWidget(m_placeholder);
    row->addWidget(m_picker, 1);
    row->addWidget(m_weekdayLabel);
    m_picker->hide();
    m_weekdayLabel->hide();

    connect(set, &Button::clicked, this, [this] {
        const QDateTime inAnHour = QDateTime::currentDateTime().addSecs(3600);
        // Drops the minutes: at 14:35, an hour later is 15:35, so the picker starts at 15:00.
        setDate(m_suggestion.value_or(QDateTime(inAnHour.date(), QTime(inAnHour.time().hour(), 0))));
        m_picker->setFocus();
        Q_EMIT edited();
    });
    connect(m_picker, &QDateTimeEdit::dateTimeChanged, this, [this](const QDateTime& date) {
        m_date = date;
        showWeekday();
        Q_EMIT edited();
    });
}

std::optional<QDateTime> DateField::date() const
{
    return m_date;
}

QString DateField::text() const
{
    if (!m_date)
        return {};
    // A day without a time stays the local day, because converting it to UTC could move it to the
    // day before or after.
    return m_isDateOnly ? m_date->toLocalTime().date().toString(Qt::ISODate) : m_date->toUTC().toString(Qt::ISODate);
}

void DateField::showWeekday()
{
    m_weekdayLabel->setText(QLocale().dayName(m_picker->date().dayOfWeek()));
}

void DateField::setDate(const QDateTime& date, bool isDateOnly)
{
    // Without this, the picker's signal would emit `edited`. In ApprovalForm, moving the end along
    // with the start would then break their connection after the first move.
    const QSignalBlocker silent(m_picker);
    m_date = date;
    m_isDateOnly = isDateOnly;
    m_picker->setDisplayFormat(isDateOnly ? u"yyyy-MM-dd"_s : u"yyyy-MM-dd   HH:mm"_s);
    m_picker->setDateTime(date.toLocalTime());
    m_placeholder->hide();
    m_picker->show();
    showWeekday();
    m_weekdayLabel->show();
}
