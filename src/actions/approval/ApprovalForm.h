#pragma once

#include "actions/approval/ApprovalRows.h"

#include <QWidget>

class DateField;
class Label;

/// The parameters of a request, for the user to check and correct.
class ApprovalForm : public QWidget
{
    Q_OBJECT

public:
    explicit ApprovalForm(const ActionRequest& request);

    /// Returns the request with the user's changes. If a field is empty, its parameter is removed. Parameters without a
    /// field stay.
    ActionRequest buildEditedRequest() const;

    /// Says what the selection refers to, or what's wrong with it.
    void showTarget(const QString& text, bool isProblem);

Q_SIGNALS:
    void selectionEdited();

private:
    struct Input
    {
        ApprovalRow row;
        std::function<QString()> value;
    };

    QWidget* newControl(const ApprovalRow& row);
    QWidget* newField(const ApprovalRow& row, const QString& text);
    QWidget* newTextArea(const ApprovalRow& row, const QString& text);
    QWidget* newDateField(const ApprovalRow& row, const QString& text);
    void keepEndAfterStart();

    const ActionRequest m_request;
    QList<Input> m_inputs;
    Label* m_targetLabel = nullptr;
};
