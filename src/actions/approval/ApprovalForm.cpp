#include "actions/approval/ApprovalForm.h"

#include "actions/ActionDate.h"
#include "actions/approval/DateField.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/FieldLabel.h"
#include "ui/labels/LongWords.h"

#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;
using Control = ApprovalRow::Control;

namespace {
QString placeholderOf(const ApprovalRow& row)
{
    return row.placeholder ? qtTrId(row.placeholder) : QString();
}

QString valueFor(const ApprovalRow& row, const ActionParameters& parameters)
{
    QString value = parameters.value(row.parameter.toString());
    for (const QStringView alias : row.aliases) {
        if (value.isEmpty() && !alias.isEmpty())
            value = parameters.value(alias.toString());
    }
    return value;
}
} // namespace

ApprovalForm::ApprovalForm(const ActionRequest& request) : m_request(request)
{
    auto* form = new QFormLayout(this);
    form->setHorizontalSpacing(Theme::step * 3);
    for (const ApprovalRow& row : approvalRows(request)) {
        QWidget* control = newControl(row);
        auto* label = new FieldLabel(qtTrId(row.label) + u':', control);
        label->setMinimumWidth(std::max(label->sizeHint().width(), Theme::step * 18));
        if (row.control == Control::target)
            label->setContentsMargins({}); // the row has text instead of a field
        else
            control->setObjectName(row.parameter.toString());
        form->addRow(label, control);
    }
    if (request.provider == ActionProviderType::calendar && request.actionType == ActionType::send)
        keepEndAfterStart();
}

QWidget* ApprovalForm::newControl(const ApprovalRow& row)
{
    const QString text = valueFor(row, m_request.parameters);
    switch (row.control) {
    case Control::field: {
        // A single-line field would hide part of a long value, such as a second address.
        const bool fits =
            !text.contains(u'\n') && text.size() < 200 && fontMetrics().horizontalAdvance(text) < Theme::step * 76;
        return fits ? newField(row, text) : newTextArea(row, text);
    }
    case Control::selection:
        return newField(row, text);
    case Control::area:
        return newTextArea(row, text);
    case Control::date:
        return newDateField(row, text);
    case Control::target:
        m_targetLabel = new Label;
        m_targetLabel->setAlignment(Qt::AlignLeft | Qt::AlignTop);
        return m_targetLabel;
    }
    Q_UNREACHABLE();
}

QWidget* ApprovalForm::newField(const ApprovalRow& row, const QString& text)
{
    auto* field = new QLineEdit;
    field->setPlaceholderText(placeholderOf(row));
    field->setText(text);
    field->setCursorPosition(0);
    if (row.control == Control::selection)
        connect(field, &QLineEdit::textChanged, this, &ApprovalForm::selectionEdited);
    m_inputs.append({row, [field] { return field->text(); }});
    return field;
}

QWidget* ApprovalForm::newTextArea(const ApprovalRow& row, const QString& text)
{
    auto* area = new PasteableTextView(placeholderOf(row));
    // Qt searches for the end of a word in quadratic time. A megabyte without a space would freeze Quorin for half a
    // minute.
    if (text.size() > 20'000)
        area->setWordWrapMode(QTextOption::WrapAnywhere);
    area->setPlainText(text);
    area->document()->setModified(false);
    area->setMinimumHeight(Theme::step * 14); // on a small screen, a long text gets less space
    area->setMaximumHeight(Theme::step * (row.control == Control::area ? 38 : 14));
    // The text field changes no-break spaces and line breaks. If the user hasn't changed the text, return the original.
    m_inputs.append({row, [area, text] { return area->document()->isModified() ? area->toPlainText() : text; }});
    return area;
}

QWidget* ApprovalForm::newDateField(const ApprovalRow& row, const QString& text)
{
    auto* field = new DateField(row.placeholder ? placeholderOf(row) : qtTrId("actionApproval.notSet"));
    if (const std::optional<QDateTime> date = parseDate(text))
        field->setDate(*date, isDateOnly(text));
    m_inputs.append({row, [field] { return field->text(); }});
    return field;
}

/// If the user moves the start of a new event, the event keeps its length until they set an end. By default, it lasts
/// an hour, or a whole day.
void ApprovalForm::keepEndAfterStart()
{
    auto* start = findChild<DateField*>(u"startDate"_s);
    auto* end = findChild<DateField*>(u"endDate"_s);
    const bool hasEnd = end->date().has_value();
    if (hasEnd && !start->date())
        return;
    const qint64 days = hasEnd ? start->date()->daysTo(*end->date()) : 0;
    const qint64 seconds = hasEnd ? start->date()->secsTo(*end->date()) : 3600;
    const auto moveEnd = [start, end, days, seconds] {
        if (start->date())
            end->setDate(start->isDateOnly() ? start->date()->addDays(days) : start->date()->addSecs(seconds),
                         start->isDateOnly());
    };
    if (!hasEnd)
        moveEnd();
    const QMetaObject::Connection connection = connect(start, &DateField::edited, end, moveEnd);
    connect(end, &DateField::edited, end, [connection] { disconnect(connection); });
}

ActionRequest ApprovalForm::buildEditedRequest() const
{
    ActionRequest editedRequest = m_request;
    for (const auto& [row, value] : m_inputs) {
        if (const QString text = value(); !text.isEmpty()) {
            editedRequest.parameters.insert(row.parameter.toString(), text);
            continue;
        }
        editedRequest.parameters.remove(row.parameter.toString());
        // The provider also accepts these names for the parameter. If they stayed, it would use the value that the user
        // has just deleted.
        for (const QStringView alias : row.aliases)
            editedRequest.parameters.remove(alias.toString());
    }
    return editedRequest;
}

void ApprovalForm::showTarget(const QString& text, bool isProblem)
{
    if (!m_targetLabel)
        return;
    static_cast<QFormLayout*>(layout())->setRowVisible(m_targetLabel, !text.isEmpty());
    m_targetLabel->setText(withBreaksInLongWords(text));
    m_targetLabel->setTone(isProblem ? Label::Tone::danger : Label::Tone::normal);
}
