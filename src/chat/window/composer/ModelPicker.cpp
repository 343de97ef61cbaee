/*
 * A button with the name of the answering model and a menu of the available ones. The list is
 * fetched in the background, when the button is shown and when the provider, a key or the pairing
 * changes, and is kept in m_choices. The menu is built from it each time it opens. Choosing an
 * entry only passes it to ModelChoices; the button's text changes when CurrentAIService reports
 * it.
 */
#include "chat/window/composer/ModelPicker.h"

#include "ai/AIServiceFactory.h"
#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "ui/Symbol.h"

#include <QMenu>
#include <QPointer>

namespace {

// A titled group in the menu, with the test that decides which providers belong to it.
struct Section
{
    const char* title;
    bool (*holds)(AIProvider provider);
};

// The menu shows the groups in this order. A choice that no test accepts doesn't appear, such as a
// paired one without a known model.
constexpr Section sections[] = {
    {QT_TRID_NOOP("chat.modelPicker.cloud"), [](AIProvider provider) { return !info(provider).keyAccount.isEmpty(); }},
    {QT_TRID_NOOP("chat.modelPicker.ollama"), [](AIProvider provider) { return provider == AIProvider::ollama; }},
    {QT_TRID_NOOP("chat.modelPicker.ollamaQuorMac"),
     [](AIProvider provider) { return provider == AIProvider::quorinRemote && AIServiceFactory::pairedModel(); }},
    {QT_TRID_NOOP("chat.modelPicker.onDevice"),
     [](AIProvider provider) { return provider == AIProvider::appleIntelligence; }},
};

QString nameOf(const ModelChoice& choice)
{
    // A paired device has its model's name stored with the pairing, not in the choice. Providers
    // without a model name fall back to their own name.
    const QString model = choice.provider == AIProvider::quorinRemote
                              ? AIServiceFactory::pairedModel().value_or(QString())
                              : choice.ollamaModel;
    return model.isEmpty() ? info(choice.provider).displayName.toString() : model;
}

} // namespace

// Starts with the current choice, so that the menu isn't empty if it's opened before the first
// list has arrived.
ModelPicker::ModelPicker() : HoverButton({}), m_choices({ModelChoices::current()})
{
    setMenu(new QMenu(this));
    setIcon(::icon(Symbol::chip));
    setFixedHeight(Theme::step * 8);
    setFocusPolicy(Qt::TabFocus); // after choosing with the mouse, the user can continue typing
    normalBackgroundColor = Theme::Color::none;
    hoverBackgroundColor = Theme::Color::hoverTint;
    normalTextColor = hoverTextColor = Theme::Color::secondaryText;
    setAccessibleName(qtTrId("llmPicker.aiProvider"));
    setToolTip(qtTrId("llmPicker.aiProvider"));
    connect(menu(), &QMenu::aboutToShow, this, &ModelPicker::fill);

    const auto refreshModels = [this] { start(refresh(), "listing the models"); };
    connect(&Settings::shared(), &Settings::aiProviderChanged, this, refreshModels);
    connect(&Settings::shared(), &Settings::apiKeyChanged, this, refreshModels);
    connect(&CurrentAIService::shared(), &CurrentAIService::pairingChanged, this, refreshModels);
    connect(&CurrentAIService::shared(), &CurrentAIService::changed, this, &ModelPicker::showAnswering);
    showAnswering();
}

void ModelPicker::showEvent(QShowEvent* event)
{
    HoverButton::showEvent(event);
    start(refresh(), "listing the models");
}

QString ModelPicker::nextModelName()
{
    const std::optional<ModelChoice> answering = ModelChoices::answering();
    return answering ? nameOf(*answering) : qtTrId("chat.modelPicker.none");
}

Task<> ModelPicker::refresh()
{
    // The picker may be deleted while the list is fetched. The result is dropped then.
    const QPointer<ModelPicker> self(this);
    const QList<ModelChoice> choices = co_await ModelChoices::all();
    if (self)
        m_choices = choices;
}

void ModelPicker::showAnswering()
{
    setText(nextModelName());
}

void ModelPicker::fill()
{
    // Built anew on each opening, so that names and check marks are up to date. A list that
    // arrives while the menu is open shows up the next time.
    menu()->clear();
    const std::optional<ModelChoice> answering = ModelChoices::answering();
    for (const Section& section : sections) {
        bool hasTitle = false;
        for (const ModelChoice& choice : m_choices) {
            if (!section.holds(choice.provider))
                continue;
            // The title is added along with the first match, so a group without models has none.
            // One cloud model and two from Ollama give five rows: title, model, title, model,
            // model. Titles are disabled, so they can't be chosen.
            if (!std::exchange(hasTitle, true))
                menu()->addAction(qtTrId(section.title))->setEnabled(false);
            // The choice is captured by value, because refresh() can replace m_choices while the
            // menu is open.
            QAction* const action = menu()->addAction(nameOf(choice), [choice] { ModelChoices::choose(choice); });
            action->setCheckable(true);
            // If no model can answer, `answering` is empty and equals no choice, so nothing is
            // checked.
            action->setChecked(choice == answering);
        }
    }
}
