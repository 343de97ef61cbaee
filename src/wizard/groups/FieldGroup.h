#pragma once

#include "codegen/request/CodeGenerationRequest.h"

#include <QWidget>

class QBoxLayout;
class QVBoxLayout;

/// Controls for some fields of the request. It can contain other groups, which it loads, saves, and checks together
/// with its own controls.
class FieldGroup : public QWidget
{
public:
    FieldGroup();

    /// The first control that still needs input, or null. Hidden groups don't need any.
    virtual QWidget* missingInput() const;
    /// Explains what's missing, if moving the cursor to the control isn't enough.
    virtual void explainMissingInput();
    virtual void saveData(CodeGenerationRequest& request) const;
    virtual void loadData(const CodeGenerationRequest& request);

    /// Adds a group below the other controls. The very first control gets the keyboard focus.
    template <typename Group> Group* addGroup(Group* group)
    {
        insertGroup(group, group);
        return group;
    }
    /// Adds a group that scrolls if it's taller than the window.
    void addScrollingGroup(FieldGroup* group);

protected:
    /// Adds a control with its name above it, either below the others or in a row. Returns both as one widget.
    QWidget* addField(const QString& name, QWidget* control, Qt::Alignment alignment = {}, QBoxLayout* row = nullptr);
    /// Adds a row for fields that are side by side.
    QBoxLayout* addRow();
    QVBoxLayout& column() const { return *m_column; }

private:
    void insertGroup(FieldGroup* group, QWidget* container);
    FieldGroup* incompleteGroup() const;

    QVBoxLayout* const m_column;
    QList<FieldGroup*> m_groups;
};
