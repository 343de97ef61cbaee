/*
 * Offers the script languages in a combo box and one check box per target system, and copies the
 * choices to and from a request. The system boxes are built once from the enum's names and kept in
 * a map, which saving and loading both walk through. Changing the language shows or hides the
 * whole row of boxes, but never changes their check marks.
 */
#include "wizard/groups/ScriptGroup.h"

#include "ui/Theme.h"

#include <QCheckBox>
#include <QVBoxLayout>

namespace {
bool hasTargetSystems(ScriptLanguage language)
{
    using enum ScriptLanguage;
    return language != applescript && language != javascript && language != objc;
}
} // namespace

ScriptGroup::ScriptGroup() : m_language(new OptionBox<ScriptLanguage>)
{
    m_language->setMinimumWidth(Theme::step * 60);
    addField(qtTrId("codeGen.scriptLanguage"), m_language, Qt::AlignLeading);
    QWidget* systems = addField(qtTrId("codeGen.targetOS"), newSystemBoxes(), Qt::AlignLeading);
    column().addStretch(1);

    // The field that addField() returned is hidden, not just the boxes, so that its title
    // disappears, too.
    const auto updateVisibility = [this, systems] { systems->setVisible(hasTargetSystems(m_language->value())); };
    connect(m_language, &QComboBox::currentIndexChanged, this, updateVisibility);
    // The signal fires only when the index changes, so the initial state has to be set by hand.
    updateVisibility();
}

QWidget* ScriptGroup::newSystemBoxes()
{
    auto* boxes = new QWidget;
    auto* row = new QHBoxLayout(boxes);
    row->setSpacing(Theme::step * 4);
    for (size_t index = 0; index < std::size(optionNames<TargetOS>); ++index) {
        // The index becomes the enum value, so the values of TargetOS have to count up from 0 in
        // the order of its names.
        const auto system = TargetOS(index);
        row->addWidget(m_systemBoxes[system] = new QCheckBox(displayName(system).toString()));
    }
    return boxes;
}

void ScriptGroup::saveData(CodeGenerationRequest& request) const
{
    request.scriptLanguage = m_language->value();
    // Systems are appended below, so without clearing, a second save would add them again and keep
    // those that were unchecked.
    request.targetOperatingSystems.clear();
    for (const auto& [system, box] : m_systemBoxes.asKeyValueRange()) {
        if (box->isChecked())
            request.targetOperatingSystems << system;
    }
}

void ScriptGroup::loadData(const CodeGenerationRequest& request)
{
    m_language->setValue(request.scriptLanguage);
    for (const auto& [system, box] : m_systemBoxes.asKeyValueRange())
        box->setChecked(request.targetOperatingSystems.contains(system));
}
