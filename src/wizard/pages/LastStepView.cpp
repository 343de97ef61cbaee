/*
 * Builds the page before generation, with a card for the summary and a picker for the model.
 * Subclasses supply the summary's lines, which are put in the card whenever a request is loaded.
 * The picker's state decides whether the page is complete, and a note is visible while the
 * picker's choice would change the settings.
 */
#include "wizard/pages/LastStepView.h"

#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"
#include "wizard/LLMPickerView.h"
#include "wizard/WrappedText.h"

#include <QVBoxLayout>

LastStepView::LastStepView(const QString& subtitle)
    : WizardStepView(qtTrId("codeGen.readyToGenerateTitle"), subtitle), m_summary(new WrappedText),
      m_picker(LLMPickerView::followingSettings())
{
    auto* card = new DynamicBackgroundView(Theme::Color::card);
    auto* cardLayout = new QVBoxLayout(card);
    cardLayout->setContentsMargins(QMargins() + Theme::step * 4);
    cardLayout->addWidget(m_summary);
    column().addWidget(card);
    m_picker->setFixedWidth(Theme::step * 80);
    addField(qtTrId("llmPicker.generateUsing"), m_picker, Qt::AlignLeading);
    auto* note = new Label(qtTrId("llmPicker.forAll"), Theme::Text::caption, Label::Tone::secondary);
    column().addWidget(note);
    column().addStretch(1);
    const auto showNote = [this, note] { note->setVisible(m_picker->changesSettings()); };
    // The note is the context object, so these connections end when it's deleted.
    connect(m_picker, &LLMPickerView::selectionChanged, note, showNote);
    connect(m_picker, &LLMPickerView::stateChanged, note, showNote);
    showNote();

    // missingInput() depends on whether the picker is ready, so a change of its state has to
    // trigger a new validation.
    connect(m_picker, &LLMPickerView::stateChanged, this, &WizardStepView::validationChanged);
}

QWidget* LastStepView::missingInput() const
{
    return m_picker->isReady() ? nullptr : m_picker;
}

void LastStepView::loadData(const CodeGenerationRequest& request)
{
    // The summary is requested here and not in the constructor, where the subclass wouldn't exist
    // yet and its override couldn't be called.
    m_summary->setPlainText(summary(request).join(u'\n'));
}
