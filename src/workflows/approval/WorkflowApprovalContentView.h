#pragma once

#include "workflows/TriggerData.h"

#include <QWidget>

class DateField;
class QFormLayout;
class QLineEdit;
class QPlainTextEdit;

/// The facts of a meeting, for the user to look over and correct.
class WorkflowApprovalContentView : public QWidget
{
    Q_OBJECT

public:
    explicit WorkflowApprovalContentView(const TriggerData& extractedData);

    /// Whether there are a title and a time, without which no appointment can be made.
    bool isComplete() const;
    /// The data with what the fields show, and an end an hour after the start. Only when it is complete.
    TriggerData buildEditedData() const;

Q_SIGNALS:
    void edited();

private:
    void addRow(const QString& label, QWidget* control);
    QLineEdit* addField(const QString& label, const QString& text, const QString& placeholder);
    void addDate();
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
