#include "wizard/pages/Step3TechStackView.h"

#include "ui/Theme.h"

#include <QCheckBox>
#include <QComboBox>
#include <QVBoxLayout>

namespace {
bool hasTargetSystems(ScriptLanguage language)
{
    using enum ScriptLanguage;
    return language != applescript && language != javascript && language != objc;
}
} // namespace

Step3TechStackView::Step3TechStackView()
    : WizardStepView(qtTrId("codeGen.scriptLanguageTitle"), qtTrId("codeGen.scriptLanguageSubtitle")),
      m_language(new QComboBox)
{
    for (const OptionNames& language : optionNames<ScriptLanguage>)
        m_language->addItem(language.displayName.toString());
    m_language->setMaxVisibleItems(m_language->count());
    m_language->setMinimumWidth(Theme::step * 60);
    addField(qtTrId("codeGen.scriptLanguage"), m_language, Qt::AlignLeading);
    QWidget* systems = addField(qtTrId("codeGen.targetOS"), newSystemBoxes(), Qt::AlignLeading);
    column().addStretch(1);
    setFocusProxy(m_language);

    const auto follow = [systems](int language) { systems->setVisible(hasTargetSystems(ScriptLanguage(language))); };
    connect(m_language, &QComboBox::currentIndexChanged, this, follow);
    follow(m_language->currentIndex());
}

QWidget* Step3TechStackView::newSystemBoxes()
{
    auto* boxes = new QWidget;
    auto* row = new QHBoxLayout(boxes);
    row->setContentsMargins({});
    row->setSpacing(Theme::step * 4);
    for (size_t index = 0; index < std::size(optionNames<TargetOS>); ++index) {
        const auto system = TargetOS(index);
        row->addWidget(m_systems[system] = new QCheckBox(displayName(system).toString()));
    }
    return boxes;
}

void Step3TechStackView::saveData(CodeGenerationRequest& request) const
{
    request.scriptLanguage = ScriptLanguage(m_language->currentIndex());
    request.targetOperatingSystems.clear();
    for (const auto& [system, box] : m_systems.asKeyValueRange()) {
        if (box->isChecked())
            request.targetOperatingSystems << system;
    }
}

void Step3TechStackView::loadData(const CodeGenerationRequest& request)
{
    m_language->setCurrentIndex(int(request.scriptLanguage));
    for (const auto& [system, box] : m_systems.asKeyValueRange())
        box->setChecked(request.targetOperatingSystems.contains(system));
}
