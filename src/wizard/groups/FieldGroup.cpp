/*
 * Builds pages as a tree of groups, where loading, saving and checking pass from each group to the
 * ones inside it. Subclasses that override these methods handle their own controls and call the
 * base version to reach their inner groups.
 */
#include "wizard/groups/FieldGroup.h"

#include "ui/labels/Label.h"

#include <QScrollArea>
#include <QVBoxLayout>

FieldGroup::FieldGroup() : m_column(new QVBoxLayout(this))
{
    m_column->setSpacing(Theme::step * 5);
}

FieldGroup* FieldGroup::incompleteGroup() const
{
    // isVisibleTo ignores whether the page itself is on screen, so only groups hidden within this
    // one are skipped. The first incomplete group in the order of adding wins.
    const auto found = std::ranges::find_if(
        m_groups, [this](const FieldGroup* group) { return group->isVisibleTo(this) && group->missingInput(); });
    return found == m_groups.end() ? nullptr : *found;
}

QWidget* FieldGroup::missingInput() const
{
    const FieldGroup* group = incompleteGroup();
    return group ? group->missingInput() : nullptr;
}

void FieldGroup::explainMissingInput()
{
    if (FieldGroup* group = incompleteGroup())
        group->explainMissingInput();
}

void FieldGroup::saveData(CodeGenerationRequest& request) const
{
    for (const FieldGroup* group : m_groups)
        group->saveData(request);
}

void FieldGroup::loadData(const CodeGenerationRequest& request)
{
    for (FieldGroup* group : std::as_const(m_groups))
        group->loadData(request);
}

void FieldGroup::addScrollingGroup(FieldGroup* group)
{
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setWidgetResizable(true);
    area->setWidget(group);
    area->viewport()->setAutoFillBackground(false);
    // This must come after setWidget, which turns the background fill on.
    group->setAutoFillBackground(false);
    // Keeps the controls at the top if the area is taller than they are. Add everything to the
    // group before this call, or it lands below the stretch.
    group->column().addStretch(1);
    insertGroup(group, area);
    m_column->setStretchFactor(area, 1);
}

void FieldGroup::insertGroup(FieldGroup* group, QWidget* container)
{
    // The list holds the group itself, while the layout gets its container, which may be a scroll
    // area.
    m_groups << group;
    m_column->addWidget(container);
    // Only the first group or field becomes the focus proxy. Its own proxy leads on to the first
    // control inside it.
    if (!focusProxy())
        setFocusProxy(group);
}

QWidget* FieldGroup::addField(const QString& name, QWidget* control, Qt::Alignment alignment, QBoxLayout* row)
{
    auto* label = new Label(name, Theme::Text::heading);
    label->setBuddy(control);
    auto* field = new QWidget;
    auto* lines = new QVBoxLayout(field);
    lines->addWidget(label);
    lines->addWidget(control, 1, alignment);
    if (row)
        row->addWidget(field, 1, Qt::AlignTop);
    else
        m_column->addWidget(field);
    if (!focusProxy())
        setFocusProxy(control);
    // Callers can hide the name and the control together through this widget, as BackendGroup
    // does.
    return field;
}

QBoxLayout* FieldGroup::addRow()
{
    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 4);
    m_column->addLayout(row);
    return row;
}
