#include "wizard/pages/Step5ScriptDetailView.h"

#include "config/Settings.h"
#include "generators/scripts/ScriptFiles.h"
#include "ui/DynamicBackgroundView.h"
#include "wizard/LLMPickerView.h"
#include "wizard/WrappedText.h"

#include <QDir>
#include <QVBoxLayout>

Step5ScriptDetailView::Step5ScriptDetailView()
    : WizardStepView(qtTrId("codeGen.readyToGenerateTitle"), qtTrId("codeGen.readyToGenerateScriptSubtitle")),
      m_summary(new WrappedText), m_picker(new LLMPickerView(ModelChoices::current()))
{
    auto* card = new DynamicBackgroundView(Theme::Color::card);
    auto* inside = new QVBoxLayout(card);
    inside->setContentsMargins(QMargins() + Theme::step * 4);
    inside->addWidget(m_summary);
    column().addWidget(card);
    m_picker->setFixedWidth(Theme::step * 80);
    addField(qtTrId("llmPicker.generateUsing"), m_picker, Qt::AlignLeading);
    column().addStretch(1);
    setFocusProxy(m_picker);

    connect(m_picker, &LLMPickerView::shownChanged, this, &WizardStepView::validationChanged);
    connect(m_picker, &LLMPickerView::selectionChanged, &ModelChoices::choose);
    connect(&Settings::shared(), &Settings::aiProviderChanged, this,
            [this] { m_picker->select(ModelChoices::current()); });
}

QWidget* Step5ScriptDetailView::missingInput() const
{
    return m_picker->isReady() ? nullptr : m_picker;
}

void Step5ScriptDetailView::loadData(const CodeGenerationRequest& request)
{
    QStringList systems;
    for (const TargetOS system : request.targetOperatingSystems)
        systems << displayName(system).toString();
    systems.sort();

    QStringList lines{qtTrId("codeGen.detail.name").arg(request.appName),
                      qtTrId("codeGen.detail.language").arg(displayName(request.scriptLanguage))};
    if (!systems.isEmpty())
        lines << qtTrId("codeGen.detail.systems").arg(systems.join(u", "));
    lines << qtTrId("codeGen.detail.output").arg(QDir(request.outputPath).filePath(ScriptFiles::source(request)));
    m_summary->setPlainText(lines.join(u'\n'));
}
