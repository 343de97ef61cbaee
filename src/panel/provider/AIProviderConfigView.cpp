#include "panel/provider/AIProviderConfigView.h"

#include "ai/backends/AppleIntelligenceService.h"
#include "ai/models/ModelChoices.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/APIKeyOptions.h"
#include "panel/provider/ModelAlternatives.h"
#include "panel/provider/OllamaOptions.h"
#include "remote/window/RemoteHostProviderPanel.h"
#include "ui/labels/Label.h"
#include "ui/settings/SettingsRow.h"

#include <QComboBox>
#include <QVBoxLayout>

AIProviderConfigView::Storage AIProviderConfigView::Storage::primary()
{
    Settings& settings = Settings::shared();
    return {settings.aiProvider, settings.ollamaModel,
            [](const QString& model) { ModelChoices::choose({AIProvider::ollama, model}); }, true};
}

AIProviderConfigView::Storage AIProviderConfigView::Storage::judge()
{
    Settings& settings = Settings::shared();
    return {settings.judgeProvider, settings.judgeOllamaModel,
            [](const QString& model) { Settings::shared().judgeOllamaModel.set(model); }, false};
}

AIProviderConfigView::AIProviderConfigView(Storage storage, QWidget* parent)
    : QWidget(parent), m_storage(storage), m_providers(new QComboBox),
      m_forbidden(new Label({}, Theme::Text::caption, Label::Tone::danger)), m_alternatives(new ModelAlternatives),
      m_ollama(new OllamaOptions(storage.ollamaModel, storage.chooseOllamaModel)), m_apiKey(new APIKeyOptions),
      m_remote(storage.canBeRemote
                   ? static_cast<QWidget*>(new RemoteHostProviderPanel)
                   : new Label(qtTrId("settings.provider.noRemoteJudge"), Theme::Text::body, Label::Tone::warning))
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(Theme::step * 3);
    column->addWidget(
        SettingsPage::section(qtTrId("settings.provider.header"),
                              {new SettingsRow(Symbol::brain, qtTrId("settings.provider.label"), m_providers)}));
    column->addWidget(m_forbidden);
    column->addSpacing(Theme::step * 2);
    for (QWidget* options : std::initializer_list<QWidget*>{m_alternatives, m_ollama, m_apiKey, m_remote})
        column->addWidget(options);

    m_forbidden->hide();
    reloadProviders();
    updateProviderUI();
    connect(m_providers, &QComboBox::activated, this, [this] {
        m_forbidden->hide();
        m_storage.provider.set(m_providers->currentData().toInt());
    });
    connect(m_ollama, &OllamaOptions::modelsChanged, this, &AIProviderConfigView::ollamaChanged);
    storage.provider.whenChanged(this, [this] { updateProviderUI(); });
}

bool AIProviderConfigView::isOllamaReady() const
{
    return m_ollama->isReady();
}

void AIProviderConfigView::reloadProviders()
{
    const EnterpriseConfigManager& organization = EnterpriseConfigManager::shared();
    const std::optional<AIProvider> stored = aiProviderFrom(m_storage.provider());
    for (const AIProviderInfo& info : aiProviders) {
        const bool exists = info.provider != AIProvider::appleIntelligence || AppleIntelligenceService::isAvailable();
        if (organization.isProviderAllowed(info.provider) && (exists || info.provider == stored))
            m_providers->addItem(info.displayName.toString(), int(info.provider));
    }
    if (!stored || m_providers->findData(int(*stored)) >= 0)
        return; // if the choice can't be read, only the user may replace it
    m_forbidden->show();
    if (organization.enterpriseState()->isUnreadable) { // the choice may actually be allowed
        m_forbidden->setText(qtTrId("aiService.rulesUnreadable"));
        return;
    }
    m_forbidden->setText(qtTrId("settings.provider.forbidden").arg(info(*stored).displayName));
    // Choose another provider, because the forbidden one would never answer, and the user wouldn't know why.
    m_storage.provider.set(m_providers->itemData(0).toInt());
}

void AIProviderConfigView::updateProviderUI()
{
    const std::optional<AIProvider> provider = aiProviderFrom(m_storage.provider());
    m_providers->setCurrentIndex(m_providers->findData(m_storage.provider()));

    m_alternatives->setReason(provider ? qtTrId("settings.provider.noOnDeviceModel") : qtTrId("aiService.choiceLost"));
    m_alternatives->setVisible(!provider || provider == AIProvider::appleIntelligence);
    const bool isOffered = m_providers->currentIndex() >= 0;
    m_remote->setVisible(isOffered && provider == AIProvider::quorinRemote);
    m_ollama->setVisible(provider == AIProvider::ollama);
    const bool requiresKey = isOffered && provider && !info(*provider).keyAccount.isEmpty();
    m_apiKey->setVisible(requiresKey);
    if (requiresKey)
        m_apiKey->showProvider(*provider);
}
