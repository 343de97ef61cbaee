/*
 * Lets the user choose a provider and, for Ollama, one of its models. Each time the view appears,
 * load() asks for the providers and then for the models, and a newer request makes an older one
 * give up after its wait. `m_choice` holds the result. What the user chooses goes through pick(),
 * which marks it as unsaved and sends a signal, while select() sets a choice from code without
 * either. savePick() moves an unsaved choice to the settings.
 */
#include "wizard/LLMPickerView.h"

#include "ai/backends/ollama/OllamaService.h"
#include "ai/models/OwnComputers.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "ui/controls/IconButton.h"

#include <algorithm>
#include <QComboBox>
#include <QPointer>
#include <QVBoxLayout>

namespace {
// Only Ollama has a stored model; for the others the name stays empty.
ModelChoice withStoredModel(AIProvider provider)
{
    return {provider, provider == AIProvider::ollama ? Settings::shared().ollamaModel() : QString()};
}
} // namespace

LLMPickerView::LLMPickerView(ModelChoice choice)
    : m_choice(std::move(choice)), m_providerBox(new QComboBox), m_modelRow(new QWidget), m_modelBox(new QComboBox)
{
    m_providerBox->setAccessibleName(qtTrId("llmPicker.provider"));
    m_modelBox->setAccessibleName(qtTrId("llmPicker.ollamaModel"));
    m_modelBox->setPlaceholderText(qtTrId("llmPicker.pickAModel"));
    m_modelBox->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    auto* refresh = new IconButton(Symbol::refresh, qtTrId("llmPicker.refresh"));
    auto* row = new QHBoxLayout(m_modelRow);
    row->setSpacing(Theme::step);
    row->addWidget(m_modelBox, 1);
    row->addWidget(refresh);
    auto* column = new QVBoxLayout(this);
    column->addWidget(m_providerBox);
    column->addWidget(m_modelRow);
    setFocusProxy(m_providerBox);

    connect(refresh, &IconButton::clicked, this, &LLMPickerView::reload);
    // `activated` is only sent for the user's actions, so filling the box in showProviders()
    // doesn't count as a pick. Choosing the same provider again keeps the model.
    connect(m_providerBox, &QComboBox::activated, this, [this] {
        if (const auto provider = AIProvider(m_providerBox->currentData().toInt()); provider != m_choice.provider) {
            pick(withStoredModel(provider));
            reload();
        }
    });
    connect(m_modelBox, &QComboBox::textActivated, this,
            [this](const QString& model) { pick({AIProvider::ollama, model}); });
}

LLMPickerView* LLMPickerView::followingSettings()
{
    auto* picker = new LLMPickerView(ModelChoices::current());
    // The picker is the context of the connection, which therefore ends when it's deleted.
    connect(&Settings::shared(), &Settings::aiProviderChanged, picker,
            [picker] { picker->select(ModelChoices::current()); });
    return picker;
}

LLMPickerView* LLMPickerView::boundToSettings()
{
    LLMPickerView* picker = followingSettings();
    // If the settings report the change in turn, select() handles it. That doesn't send
    // `selectionChanged`, so the two don't call each other forever.
    connect(picker, &LLMPickerView::selectionChanged, &ModelChoices::choose);
    return picker;
}

bool LLMPickerView::changesSettings() const
{
    // Someone who switches to another provider and back to the current choice hasn't changed
    // anything.
    return m_hasUnsavedPick && m_choice != ModelChoices::current();
}

void LLMPickerView::savePick()
{
    // A second call saves nothing. If the user hasn't picked anything, a replacement that
    // showProviders() or showModels() made isn't saved either.
    if (std::exchange(m_hasUnsavedPick, false))
        ModelChoices::choose(m_choice);
}

void LLMPickerView::select(const ModelChoice& choice)
{
    m_hasUnsavedPick = false;
    // A hidden picker doesn't need to load now, because showEvent() will do it.
    if (std::exchange(m_choice, choice) != choice && isVisible())
        reload();
}

void LLMPickerView::showEvent(QShowEvent*)
{
    reload();
}

void LLMPickerView::hideEvent(QHideEvent*)
{
    // Makes a load that's still waiting give up.
    ++m_requestNumber;
    m_isReady = false;
}

void LLMPickerView::reload()
{
    start(load(), "listing the models");
}

Task<> LLMPickerView::load()
{
    // The number is taken here, before the first wait. After two quick clicks on Refresh, the
    // loads might have the numbers 5 and 6; the first one then finds 6 and stops, so old results
    // can't replace new ones.
    const auto isLatest = [self = QPointer(this), request = ++m_requestNumber] {
        return self && self->m_requestNumber == request;
    };
    setReady(false);
    showPlaceholder(qtTrId("llmPicker.checking"));
    const QList<AIProvider> providers = co_await ModelChoices::providers();
    if (!isLatest())
        co_return;
    showProviders(providers);
    // Read only now, since showProviders() may have replaced the provider.
    if (m_choice.provider == AIProvider::ollama) {
        const QStringList models = co_await OllamaService::getAvailableModels(Settings::shared().ollamaBaseURL());
        if (!isLatest())
            co_return;
        showModels(models);
    }
    setReady(true);
}

void LLMPickerView::showProviders(const QList<AIProvider>& providers)
{
    if (!providers.contains(m_choice.provider)) {
        // A cloud provider that's unavailable is replaced by the first one in the list, of
        // whatever kind. A local one is only replaced by another local one, so the choice doesn't
        // move to the cloud by itself. If there is none, it stays, and the box shows no selection.
        const auto replacement = std::ranges::find_if(
            providers, [&](AIProvider provider) { return isCloud(m_choice.provider) || !isCloud(provider); });
        if (replacement != providers.end())
            m_choice = withStoredModel(*replacement);
    }
    m_providerBox->clear();
    for (const AIProvider provider : providers)
        m_providerBox->addItem(info(provider).displayName.toString(), int(provider));
    m_providerBox->setCurrentIndex(int(providers.indexOf(m_choice.provider)));
    m_modelRow->setVisible(m_choice.provider == AIProvider::ollama);
    Q_EMIT stateChanged();
}

void LLMPickerView::showModels(const QStringList& models)
{
    if (models.isEmpty()) {
        logLine(QStringLiteral("🔧 [LLMPicker] No models returned, Ollama may not be running"));
        return showPlaceholder(qtTrId("llmPicker.noModels"));
    }
    logLine(QStringLiteral("🔧 [LLMPicker] Got %1 models").arg(models.size()));
    const auto isChosen = [this](const QString& model) { return m_choice == ModelChoice{AIProvider::ollama, model}; };
    // If the chosen model isn't in the list, the first suitable one takes its place. If there's no
    // such model either, the index below is -1, and the box shows its placeholder text.
    if (const QString firstModel = OwnComputers::firstModel(models);
        !firstModel.isEmpty() && std::ranges::none_of(models, isChosen))
        m_choice.ollamaModel = firstModel;
    m_modelBox->clear();
    m_modelBox->addItems(models);
    const auto chosen = std::ranges::find_if(models, isChosen);
    m_modelBox->setCurrentIndex(chosen == models.end() ? -1 : int(chosen - models.begin()));
    m_modelBox->setEnabled(true);
}

void LLMPickerView::showPlaceholder(const QString& text)
{
    m_modelBox->clear();
    m_modelBox->addItem(text);
    m_modelBox->setCurrentIndex(0); // a box with placeholder text doesn't select its first item
    m_modelBox->setEnabled(false);
}

void LLMPickerView::pick(const ModelChoice& choice)
{
    // Set before the signal, so that receivers already find the new choice here.
    m_choice = choice;
    m_hasUnsavedPick = true;
    Q_EMIT selectionChanged(choice);
}

void LLMPickerView::setReady(bool isReady)
{
    m_isReady = isReady;
    Q_EMIT stateChanged();
}
