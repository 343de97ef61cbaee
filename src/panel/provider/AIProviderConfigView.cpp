/*
 * Shows the list of AI providers and, below it, the options that the chosen one needs. Storage
 * tells the view which settings to work on, so the same code serves the main model and the judge.
 * A choice by the user only writes the setting; the change of the setting then leads to
 * updateProviderUI(), which shows or hides the parts. The constructor fills the list once and may
 * replace a forbidden provider while doing so.
 */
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

namespace {
/// Nothing if the choice can't be read, or was lost with a damaged file.
std::optional<AIProvider> chosenProvider(const AIProviderConfigView::Storage& storage)
{
    // Only primary() sets canBeRemote, so it also tells the two choices apart. A lost choice
    // concerns the main provider; the judge's is read from its setting in any case.
    const bool isMainProvider = storage.canBeRemote;
    return isMainProvider && Settings::shared().isProviderChoiceLost() ? std::nullopt
                                                                       : aiProviderFrom(storage.provider());
}
} // namespace

AIProviderConfigView::Storage AIProviderConfigView::Storage::primary()
{
    // Choosing a model here goes through ModelChoices together with the provider, whereas judge()
    // writes just its own setting.
    Settings& settings = Settings::shared();
    return {settings.aiProvider, settings.ollamaModel,
            [](const QString& model) { ModelChoices::choose({AIProvider::ollama, model}); }, true};
}

AIProviderConfigView::Storage AIProviderConfigView::Storage::judge()
{
    Settings& settings = Settings::shared();
    // The function is stored as a plain pointer, so the lambda can't capture anything and has to
    // fetch the settings itself.
    return {settings.judgeProvider, settings.judgeOllamaModel,
            [](const QString& model) { Settings::shared().judgeOllamaModel.set(model); }, false};
}

// The judge can't run on another computer, so it gets a note in place of the remote panel. Both
// are held as a QWidget, because the view only shows or hides them.
AIProviderConfigView::AIProviderConfigView(Storage storage, QWidget* parent)
    : QWidget(parent), m_storage(storage), m_providerBox(new QComboBox),
      m_forbiddenNote(new Label({}, Theme::Text::caption, Label::Tone::danger)), m_alternatives(new ModelAlternatives),
      m_ollamaOptions(new OllamaOptions(storage.ollamaModel, storage.chooseOllamaModel)),
      m_apiKeyOptions(new APIKeyOptions),
      m_remoteOptions(storage.canBeRemote ? static_cast<QWidget*>(new RemoteHostProviderPanel)
                                          : new Label(qtTrId("settings.provider.noRemoteJudge"), Theme::Text::body,
                                                      Label::Tone::warning))
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addWidget(
        SettingsPage::section(qtTrId("settings.provider.header"),
                              {new SettingsRow(Symbol::brain, qtTrId("settings.provider.label"), m_providerBox)}));
    column->addWidget(m_forbiddenNote);
    column->addSpacing(Theme::step * 2);
    for (QWidget* options :
         std::initializer_list<QWidget*>{m_alternatives, m_ollamaOptions, m_apiKeyOptions, m_remoteOptions})
        column->addWidget(options);

    m_forbiddenNote->hide();
    // reloadProviders() may change the stored provider before anything listens for changes, so
    // updateProviderUI() has to follow it. That call also corrects the selection, as a combo box
    // without a placeholder selects the first item added to it.
    reloadProviders();
    updateProviderUI();
    connect(m_providerBox, &QComboBox::activated, this, [this] {
        // The note is about the earlier choice, so it goes away as soon as the user makes a new
        // one.
        m_forbiddenNote->hide();
        m_storage.provider.set(m_providerBox->currentData().toInt());
    });
    connect(m_ollamaOptions, &OllamaOptions::modelsChanged, this, &AIProviderConfigView::ollamaChanged);
    storage.provider.whenChanged(this, [this] { updateProviderUI(); });
}

bool AIProviderConfigView::isOllamaReady() const
{
    return m_ollamaOptions->isReady();
}

// Expects an empty box, because it only adds items.
void AIProviderConfigView::reloadProviders()
{
    const EnterpriseConfigManager& organization = EnterpriseConfigManager::shared();
    const std::optional<AIProvider> storedProvider = chosenProvider(m_storage);
    for (const AIProviderInfo& info : aiProviders) {
        // Apple Intelligence is left out where it isn't available, unless it's the stored choice.
        // Then it stays in the list, and updateProviderUI() shows the alternatives to it.
        const bool exists = info.provider != AIProvider::appleIntelligence || AppleIntelligenceService::isAvailable();
        if (organization.isProviderAllowed(info.provider) && (exists || info.provider == storedProvider))
            m_providerBox->addItem(info.displayName.toString(), int(info.provider));
    }
    if (!storedProvider || m_providerBox->findData(int(*storedProvider)) >= 0)
        return; // if the choice can't be read, only the user may replace it
    m_forbiddenNote->show();
    // While the organization's rules can't be read, the stored choice is kept and only the note
    // explains why it isn't in the list.
    if (organization.enterpriseState()->isUnreadable) { // the choice may actually be allowed
        m_forbiddenNote->setText(qtTrId("aiService.rulesUnreadable"));
        return;
    }
    // The text names the forbidden provider, so it's set from storedProvider, which keeps the old
    // value when the setting changes below.
    m_forbiddenNote->setText(qtTrId("settings.provider.forbidden").arg(info(*storedProvider).displayName));
    // Choose another provider, because the forbidden one would never answer, and the user wouldn't know why.
    m_storage.provider.set(m_providerBox->itemData(0).toInt());
}

void AIProviderConfigView::updateProviderUI()
{
    const std::optional<AIProvider> provider = chosenProvider(m_storage);
    // findData() returns -1 for a provider that isn't in the list, so the box then shows no
    // selection, just as for a lost choice.
    m_providerBox->setCurrentIndex(provider ? m_providerBox->findData(int(*provider)) : -1);

    m_alternatives->setReason(provider ? qtTrId("settings.provider.noOnDeviceModel") : qtTrId("aiService.choiceLost"));
    m_alternatives->setVisible(!provider || provider == AIProvider::appleIntelligence);
    // Has to be read after the index is set above. A provider that isn't offered gets neither the
    // remote panel nor the field for a key.
    const bool isOffered = m_providerBox->currentIndex() >= 0;
    m_remoteOptions->setVisible(isOffered && provider == AIProvider::quorinRemote);
    // Showing or hiding these options also starts or stops their polling of the server, through
    // their show and hide events.
    m_ollamaOptions->setVisible(provider == AIProvider::ollama);
    const bool requiresKey = isOffered && provider && !info(*provider).keyAccount.isEmpty();
    m_apiKeyOptions->setVisible(requiresKey);
    if (requiresKey)
        m_apiKeyOptions->showProvider(*provider);
}
