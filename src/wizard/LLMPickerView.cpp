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
ModelChoice withStoredModel(AIProvider provider)
{
    return {provider, provider == AIProvider::ollama ? Settings::shared().ollamaModel() : QString()};
}
} // namespace

LLMPickerView::LLMPickerView(ModelChoice choice)
    : m_choice(std::move(choice)), m_providers(new QComboBox), m_modelRow(new QWidget), m_models(new QComboBox)
{
    m_providers->setAccessibleName(qtTrId("llmPicker.provider"));
    m_models->setAccessibleName(qtTrId("llmPicker.ollamaModel"));
    m_models->setPlaceholderText(qtTrId("llmPicker.pickAModel"));
    m_models->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    auto* refresh = new IconButton(Symbol::refresh, qtTrId("llmPicker.refresh"));
    auto* row = new QHBoxLayout(m_modelRow);
    row->setContentsMargins({});
    row->setSpacing(Theme::step);
    row->addWidget(m_models, 1);
    row->addWidget(refresh);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(Theme::step * 2);
    column->addWidget(m_providers);
    column->addWidget(m_modelRow);
    setFocusProxy(m_providers);

    connect(refresh, &IconButton::clicked, this, &LLMPickerView::reload);
    connect(m_providers, &QComboBox::activated, this, [this] {
        if (const auto provider = AIProvider(m_providers->currentData().toInt()); provider != m_choice.provider) {
            pick(withStoredModel(provider));
            reload();
        }
    });
    connect(m_models, &QComboBox::textActivated, this,
            [this](const QString& model) { pick({AIProvider::ollama, model}); });
}

LLMPickerView* LLMPickerView::followingSettings()
{
    auto* picker = new LLMPickerView(ModelChoices::current());
    connect(&Settings::shared(), &Settings::aiProviderChanged, picker,
            [picker] { picker->select(ModelChoices::current()); });
    return picker;
}

LLMPickerView* LLMPickerView::boundToSettings()
{
    LLMPickerView* picker = followingSettings();
    connect(picker, &LLMPickerView::selectionChanged, &ModelChoices::choose);
    return picker;
}

bool LLMPickerView::changesSettings() const
{
    return m_isPicked && m_choice != ModelChoices::current();
}

void LLMPickerView::savePick()
{
    if (std::exchange(m_isPicked, false))
        ModelChoices::choose(m_choice);
}

void LLMPickerView::select(const ModelChoice& choice)
{
    m_isPicked = false;
    if (std::exchange(m_choice, choice) != choice && isVisible())
        reload();
}

void LLMPickerView::showEvent(QShowEvent*)
{
    reload();
}

void LLMPickerView::hideEvent(QHideEvent*)
{
    ++m_loads;
    m_isReady = false;
}

void LLMPickerView::reload()
{
    start(load(), "listing the models");
}

Task<> LLMPickerView::load()
{
    const auto isLatest = [self = QPointer(this), load = ++m_loads] { return self && self->m_loads == load; };
    setReady(false);
    showInsteadOfModels(qtTrId("llmPicker.checking"));
    const QList<AIProvider> providers = co_await ModelChoices::providers();
    if (!isLatest())
        co_return;
    showProviders(providers);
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
        const auto next = std::ranges::find_if(
            providers, [&](AIProvider provider) { return isCloud(m_choice.provider) || !isCloud(provider); });
        if (next != providers.end())
            m_choice = withStoredModel(*next);
    }
    m_providers->clear();
    for (const AIProvider provider : providers)
        m_providers->addItem(info(provider).displayName.toString(), int(provider));
    m_providers->setCurrentIndex(int(providers.indexOf(m_choice.provider)));
    m_modelRow->setVisible(m_choice.provider == AIProvider::ollama);
    Q_EMIT shownChanged();
}

void LLMPickerView::showModels(const QStringList& models)
{
    if (models.isEmpty()) {
        logLine(QStringLiteral("🔧 [LLMPicker] No models returned, Ollama may not be running"));
        return showInsteadOfModels(qtTrId("llmPicker.noModels"));
    }
    logLine(QStringLiteral("🔧 [LLMPicker] Got %1 models").arg(models.size()));
    const auto isChosen = [this](const QString& model) { return m_choice == ModelChoice{AIProvider::ollama, model}; };
    if (const QString own = OwnComputers::firstModel(models); !own.isEmpty() && std::ranges::none_of(models, isChosen))
        m_choice.ollamaModel = own;
    m_models->clear();
    m_models->addItems(models);
    const auto chosen = std::ranges::find_if(models, isChosen);
    m_models->setCurrentIndex(chosen == models.end() ? -1 : int(chosen - models.begin()));
    m_models->setEnabled(true);
}

void LLMPickerView::showInsteadOfModels(const QString& text)
{
    m_models->clear();
    m_models->addItem(text);
    m_models->setEnabled(false);
}

void LLMPickerView::pick(const ModelChoice& choice)
{
    m_choice = choice;
    m_isPicked = true;
    Q_EMIT selectionChanged(choice);
}

void LLMPickerView::setReady(bool isReady)
{
    m_isReady = isReady;
    Q_EMIT shownChanged();
}
