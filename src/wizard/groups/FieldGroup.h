#pragma once

#include "codegen/request/CodeGenerationRequest.h"

#include <QWidget>

class QBoxLayout;
class QVBoxLayout;

/// Controls for some fields of the request, and the groups within it, which it loads, saves and checks along with its
/// own.
class FieldGroup : public QWidget
{
    Q_OBJECT

public:
    FieldGroup();

    /// The first control that still needs something; null when there is none. Hidden groups need nothing.
    virtual QWidget* missingInput() const;
    /// For what a cursor in that control doesn't make plain.
    virtual void explainMissingInput();
    virtual void saveData(CodeGenerationRequest& request) const;
    virtual void loadData(const CodeGenerationRequest& request);

    /// Puts a group below the other controls. The first control of all gets the keyboard.
    template <typename Group> Group* addGroup(Group* group)
    {
        adopt(group, group);
        return group;
    }
    /// Adds a group that may be higher than the window, and scrolls then.
    void addScrollingGroup(FieldGroup* group);

protected:
    /// Puts a control under its name, below the others or into a row. Returns both as one widget.
    QWidget* addField(const QString& name, QWidget* control, Qt::Alignment alignment = {}, QBoxLayout* row = nullptr);
    /// For fields that stand side by side.
    QBoxLayout* addRow();
    QVBoxLayout& column() const { return *m_column; }

private:
    void adopt(FieldGroup* group, QWidget* shownAs);
    FieldGroup* incompleteGroup() const;

    QVBoxLayout* const m_column;
    QList<FieldGroup*> m_groups;
};
