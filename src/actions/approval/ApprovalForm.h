#pragma once

#include "actions/approval/ApprovalRows.h"

#include <QWidget>

class DateField;
class Label;

/// The parameters of a request, to be read and corrected.
class ApprovalForm : public QWidget
{
    Q_OBJECT

public:
    explicit ApprovalForm(const ActionRequest& request, QWidget* parent = nullptr);

    /// The request with what the controls hold. An empty control removes its parameter; those without one stay.
    ActionRequest buildEditedRequest() const;

    /// Says what the selection stands for, or why it stands for nothing.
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
    QWidget* newArea(const ApprovalRow& row, const QString& text);
    QWidget* newDate(const ApprovalRow& row, const QString& text);
    void letEndFollowStart();

    const ActionRequest m_request;
    QList<Input> m_inputs;
    Label* m_target = nullptr;
};
