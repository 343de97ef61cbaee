/*
 * Shows the data found in an invitation as a form and turns the form back into data. The
 * constructor fills the fields from `m_extractedData`, which stays unchanged so that the original
 * title and length are still known later. Edits to the single-line fields and the date send
 * `edited`, after which the owner should ask `isComplete` again. Once that's true,
 * `buildEditedData` merges the fields into a copy of the original data, and `endFrom` works out
 * the new end.
 */
#include "workflows/approval/WorkflowApprovalContentView.h"

#include "actions/ActionDate.h"
#include "actions/approval/DateField.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/FieldLabel.h"
#include "workflows/extraction/MeetingTime.h"

#include <QFormLayout>
#include <QLineEdit>

namespace {
bool isAllDayInvitation(const TriggerData& data)
{
    return isDateOnly(data[TriggerKey::dateTime]) && isDateOnly(data[TriggerKey::endDate]);
}

/// The event lasts as long as the invitation says or, if it doesn't say, an hour.
QString endFrom(const QDateTime& chosenStart, const TriggerData& data)
{
    if (isAllDayInvitation(data)) {
        // Keeps the number of days: if the invitation runs from Monday to Wednesday and the user
        // chooses a Friday, the end is two days later, on Sunday.
        const QDate firstDay = parseDate(data[TriggerKey::dateTime])->date();
        return chosenStart.date()
            .addDays(firstDay.daysTo(parseDate(data[TriggerKey::endDate])->date()))
            .toString(Qt::ISODate);
    }
    const QDateTime start = MeetingTime::read(data[TriggerKey::dateTime]).start;
    const QDateTime end = endAfter(start, MeetingTime::read(data[TriggerKey::endDate]).start);
    // Qt sorts an invalid time before all valid ones, so an invalid end fails `start < end`, but
    // an invalid start needs its own check. An invitation from 10:00 to 11:30 gives 5400 seconds,
    // so a meeting moved to 14:00 ends at 15:30.
    const qint64 length = start.isValid() && start < end ? start.secsTo(end) : 3600;
    return chosenStart.toUTC().addSecs(length).toString(Qt::ISODate);
}
} // namespace

WorkflowApprovalContentView::WorkflowApprovalContentView(const TriggerData& data)
    : m_extractedData(data), m_form(new QFormLayout(this))
{
    m_form->setHorizontalSpacing(Theme::step * 3);
    m_form->addRow(new Label(qtTrId("workflowApproval.extractedData"), Theme::Text::heading));

    // If the user clears the title, the original one stays, and the placeholder shows it.
    const QString title = data[TriggerKey::title];
    m_title = addField(qtTrId("workflowApproval.title"), title,
                       title.isEmpty() ? qtTrId("workflowApproval.eventTitle") : title);
    addDateRow();
    // `meetingLink` is used only if the data has no `link` at all. An empty `link` leaves the
    // field empty.
    m_link = addField(qtTrId("workflowApproval.link"), data.value(TriggerKey::link, data[TriggerKey::meetingLink]),
                      qtTrId("workflowApproval.linkPlaceholder"));
    m_attendees = addField(qtTrId("workflowApproval.attendees"), data[TriggerKey::attendees],
                           qtTrId("workflowApproval.attendeesPlaceholder"));
    m_location = addField(qtTrId("workflowApproval.location"), data[TriggerKey::location],
                          qtTrId("workflowApproval.locationPlaceholder"));
    // Changes to the notes don't send `edited`, and `isComplete` doesn't depend on them.
    m_notes = new PasteableTextView;
    m_notes->setPlainText(data[TriggerKey::notes]);
    m_notes->setMinimumHeight(Theme::step * 15);
    // `Ignored` keeps the text view's size hint out of the layout: the notes take the height
    // that's left, but at least the minimum.
    m_notes->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    addRow(qtTrId("workflowApproval.notes"), m_notes);
}

void WorkflowApprovalContentView::addRow(const QString& label, QWidget* control)
{
    m_form->addRow(new FieldLabel(label, control), control);
}

QLineEdit* WorkflowApprovalContentView::addField(const QString& label, const QString& text, const QString& placeholder)
{
    auto* field = new QLineEdit;
    field->setPlaceholderText(placeholder);
    // A single-line field can't show line breaks, so they become spaces. With the cursor at 0, a
    // long text shows its beginning instead of its end.
    field->setText(text.simplified());
    field->setCursorPosition(0);
    // Connected after `setText`, so filling in the field doesn't count as an edit.
    connect(field, &QLineEdit::textChanged, this, &WorkflowApprovalContentView::edited);
    addRow(label, field);
    return field;
}

void WorkflowApprovalContentView::addDateRow()
{
    m_date = new DateField(qtTrId("actionApproval.notSet"));
    connect(m_date, &DateField::edited, this, &WorkflowApprovalContentView::edited);
    addRow(qtTrId("workflowApproval.dateTime"), m_date);

    if (m_extractedData.contains(TriggerKey::repeats))
        m_form->addRow(new Label(qtTrId("workflowApproval.onlyFirstDate"), Theme::Text::caption, Label::Tone::warning));
    if (m_extractedData.contains(TriggerKey::isChange))
        m_form->addRow(new Label(qtTrId("workflowApproval.isChange"), Theme::Text::caption, Label::Tone::warning));
    const QString text = m_extractedData[TriggerKey::dateTime];
    // If both the start and the end are plain dates, there's no time of day to check, so the
    // warnings below don't apply.
    if (isAllDayInvitation(m_extractedData))
        return m_date->setDate(*parseDate(text), true);
    const MeetingTime time = MeetingTime::read(text);
    if (time.isCertain)
        return m_date->setDate(time.start);
    QString warning = qtTrId("workflowApproval.noTime");
    // An uncertain time is suggested only if it's still ahead. The warning quotes the original
    // text either way, so the user can compare it with the field.
    if (time.start.isValid()) {
        if (time.start > QDateTime::currentDateTime())
            m_date->suggest(time.start);
        warning = qtTrId("workflowApproval.checkTime").arg(text.simplified());
    }
    auto* warningLabel = new Label(warning, Theme::Text::caption, Label::Tone::warning);
    // Once the user has edited the date, the label stays readable but no longer stands out as a
    // warning.
    connect(m_date, &DateField::edited, warningLabel,
            [warningLabel] { warningLabel->setTone(Label::Tone::secondary); });
    m_form->addRow(warningLabel); // next to an empty label, the text would be cut off after two lines
}

QString WorkflowApprovalContentView::title() const
{
    const QString typedTitle = m_title->text().trimmed();
    return typedTitle.isEmpty() ? m_extractedData[TriggerKey::title] : typedTitle;
}

bool WorkflowApprovalContentView::isComplete() const
{
    // `title()` falls back to the original title, so clearing the field makes the form incomplete
    // only if the data had no title.
    return m_date->date() && !title().isEmpty();
}

TriggerData WorkflowApprovalContentView::buildEditedData() const
{
    // Starting from a copy keeps the keys that the form doesn't show, such as `messageIndex`,
    // which the built-in workflow needs for its reply.
    TriggerData data = m_extractedData;
    data[TriggerKey::title] = title();
    data[TriggerKey::dateTime] = m_date->text();
    // Takes the original data, because `data` already holds the new start, from which the old
    // length can't be measured. The date is dereferenced unchecked, so it must be set.
    data[TriggerKey::endDate] = endFrom(*m_date->date(), m_extractedData);
    // Both keys get the same link, so a step can be mapped to either one. The built-in workflow
    // uses `meetingLink`.
    data[TriggerKey::link] = data[TriggerKey::meetingLink] = m_link->text().trimmed();
    data[TriggerKey::attendees] = m_attendees->text().trimmed();
    data[TriggerKey::location] = m_location->text().trimmed();
    data[TriggerKey::notes] = m_notes->toPlainText().trimmed();
    return data;
}
