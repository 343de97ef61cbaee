#pragma once

#include "workflows/TriggerData.h"

#include <QWidget>

class DateField;
class QFormLayout;
class QLineEdit;
class QPlainTextEdit;

/// The details of a meeting, for the user to check and correct.
class WorkflowApprovalContentView : public QWidget
{
    Q_OBJECT

public:
    explicit WorkflowApprovalContentView(const TriggerData& extractedData);

    /// Whether there's a title and a time. Without them, it's impossible to create an event.
    bool isComplete() const;
    /// Returns the data with the user's changes, and moves the end along with the start. Only call it if `isComplete`.
    TriggerData buildEditedData() const;

Q_SIGNALS:
    void edited();

private:
    void addRow(const QString& label, QWidget* control);
    QLineEdit* addField(const QString& label, const QString& text, const QString& placeholder);
    void addDateRow();
    QString title() const;

    const TriggerData m_extractedData;
    QFormLayout* const m_form;
    QLineEdit* m_title = nullptr;
    DateField* m_date = nullptr;
    QLineEdit* m_link = nullptr;
    QLineEdit* m_attendees = nullptr;
    QLineEdit* m_location = nullptr;
    QPlainTextEdit* m_notes = nullptr;
};
