/*
 * Shows the state of a provider's API key and lets the user change it. showProvider() sets the
 * provider, refresh() looks up the key and turns the result into a status, a button text and an
 * explanation, and changeKey() asks for a new key and tries it. The lookups are asynchronous, so
 * the widget may be gone or show another provider when one finishes; the code therefore compares
 * its copy of the provider with m_provider before it shows a result. One button serves both to
 * enter a key and to unlock the keyring, depending on m_isLocked.
 */
#include "panel/provider/APIKeyOptions.h"

#include "ai/AIServiceFactory.h"
#include "ai/AIServiceWrapper.h"
#include "ai/backends/cloud/CloudService.h"
#include "base/AppPaths.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "panel/pages/SettingsPage.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/settings/SettingsRow.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuestionWindow.h"

#include <QPointer>
#include <QVBoxLayout>

using Status = StatusLabel::Status;

namespace {
/// Returns true if a new key has been saved. An empty field removes the key, and an unchanged one keeps it.
Task<bool> askForKey(AIProvider provider, QPointer<QWidget> parentWidget)
{
    Settings& settings = Settings::shared();
    const QString name = info(provider).displayName.toString();
    const Secret storedKey = co_await settings.apiKey(provider);
    // Looking up the stored key takes time, so the widget may have been deleted by now. Of two
    // quick clicks, the second finds the question of the first already open.
    if (!parentWidget || isAsking(*parentWidget->window())) // a double-click must not ask twice
        co_return false;
    const std::optional<AlertAnswer> answer =
        co_await ask({.title = qtTrId("settings.provider.apiKeyTitle").arg(name),
                      .message = qtTrId("settings.provider.apiKeyPrompt"),
                      .choices = {qtTrId("common.save")},
                      .field = Alert::Field{.text = storedKey.value,
                                            .placeholder = qtTrId("settings.provider.apiKeyPlaceholder"),
                                            .isSecret = true}},
                     parentWidget);
    // Cancelling and leaving the text as it was both end here, so an unchanged key is neither
    // saved nor tried again.
    if (!answer || answer->text.trimmed() == storedKey.value)
        co_return false;
    // Repeats until the key is saved or the user gives up. The typed text is kept, so a new
    // attempt doesn't need it again, and the keyring is unlocked before each new attempt.
    while (!co_await settings.setApiKey(answer->text, provider)) {
        if (!co_await ask({.title = qtTrId("settings.provider.apiKeyNotSaved"),
                           .message = qtTrId("settings.provider.apiKeyNotSavedReason"),
                           .choices = {qtTrId("common.tryAgain")},
                           .cancel = qtTrId("common.ok"),
                           .style = Alert::Style::warning},
                          parentWidget))
            co_return false;
        co_await KeychainManager::shared().unlock();
    }
    // After the key was removed there's nothing to try, so the result is false although saving
    // worked.
    co_return !answer->text.trimmed().isEmpty();
}

/// Tries the new key, and returns the result. The text is empty if the provider doesn't say whether a key works.
Task<std::pair<Status, QString>> testNewKey(AIProvider provider)
{
    try {
        // The pointer is empty if the service isn't a CloudService. The result then has no text,
        // just as when isKeyAccepted() returns false.
        const auto service = unwrap<CloudService>(co_await AIServiceFactory::createService(provider));
        const bool isAccepted = service && co_await service->isKeyAccepted();
        co_return {Status::success,
                   isAccepted ? qtTrId("settings.provider.apiKeyWorks").arg(info(provider).displayName) : QString()};
    } catch (const AIServiceError& error) {
        // The message goes below the button as the explanation, so the user learns the reason for
        // the failure.
        co_return {Status::warning, error.message()};
    }
}
} // namespace

APIKeyOptions::APIKeyOptions(QWidget* parent)
    : QWidget(parent), m_status(new StatusLabel), m_button(new Button(qtTrId("settings.provider.setApiKey"))),
      m_explanation(new Label({}, Theme::Text::caption))
{
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addWidget(SettingsPage::section(
        qtTrId("settings.provider.connectionHeader"),
        {new SettingsRow(Symbol::key, qtTrId("aiProviderSettings.apiKey"), m_status),
         new SettingsRow(Symbol::settings, qtTrId("settings.provider.configureApiKey"), m_button)}));
    column->addWidget(m_explanation);

    const auto reload = [this] { start(refresh(), "looking for an API key"); };
    // Covers changes made elsewhere and a keyring that becomes available only later.
    connect(&Settings::shared(), &Settings::apiKeyChanged, this, reload);
    connect(&KeychainManager::shared(), &KeychainManager::becameAvailable, this, reload);
    connect(m_button, &Button::clicked, this, [this] {
        // While the keyring is locked, the button says "try again" and unlocks it. This branch
        // doesn't refresh the status itself but leaves that to becameAvailable.
        if (m_isLocked)
            start(KeychainManager::shared().unlock(), "unlocking the keyring");
        else
            start(changeKey(), "asking for an API key");
    });
}

void APIKeyOptions::showProvider(AIProvider provider)
{
    // Has to be set before refresh(), which copies it to recognize an outdated result.
    m_provider = provider;
    start(refresh(), "looking for an API key");
}

Task<> APIKeyOptions::changeKey()
{
    const QPointer<APIKeyOptions> self(this);
    // The user may switch providers during the question or the test. The copy makes sure that the
    // key is tried with the provider it was entered for.
    const AIProvider provider = m_provider;
    if (!co_await askForKey(provider, this) || !self)
        co_return;
    // Shows the saved key at once, since the test may take a while. Its result then replaces this
    // state.
    co_await refresh();
    // Try the key right away. If it were wrong, dictated text would just stay unformatted, and nobody would suspect the
    // key.
    const auto [status, message] = co_await testNewKey(provider);
    // self is checked first, because m_provider can't be read once the widget is gone.
    if (self && provider == m_provider)
        showState(status, qtTrId("settings.provider.apiKeyConfigured"), qtTrId("settings.provider.changeApiKey"),
                  message);
}

Task<> APIKeyOptions::refresh()
{
    const QPointer<APIKeyOptions> self(this);
    const AIProvider provider = m_provider;
    const Secret key = co_await Settings::shared().apiKey(provider);
    // If the user went from provider A to B while A's key was being looked up, the result for A is
    // dropped here, and the call for B shows its own.
    if (!self || provider != m_provider)
        co_return;

    // Damaged keys don't count as locked, because unlocking wouldn't help. The button then asks
    // for a new key.
    m_isLocked = key.status == Secret::Status::unavailable && !key.isDamaged;
    // Comes before the other cases, so that a key managed by the organization is shown as such
    // whatever the lookup found.
    if (EnterpriseConfigManager::shared().isAPIKeyEnterprise(provider)) {
        showState(Status::neutral, qtTrId("settings.provider.managedByOrganization"),
                  qtTrId("settings.provider.managed"));
        // Has to follow showState(), which enables the button.
        m_button->setEnabled(false);
    } else if (key.status == Secret::Status::found) {
        showState(Status::success, qtTrId("settings.provider.apiKeyConfigured"),
                  qtTrId("settings.provider.changeApiKey"));
    } else if (key.status == Secret::Status::notFound) {
        showState(Status::warning, qtTrId("settings.provider.apiKeyRequired"), qtTrId("settings.provider.setApiKey"),
                  qtTrId("settings.provider.getAKey").arg(info(provider).displayName));
    } else if (key.isDamaged) {
        showState(Status::warning, qtTrId("settings.provider.keysDamaged"), qtTrId("settings.provider.setApiKey"),
                  qtTrId("aiService.keysDamaged").arg(AppPaths::supportDirectory()));
    } else {
        showState(Status::warning, qtTrId("settings.provider.keyringLocked"), qtTrId("common.tryAgain"),
                  qtTrId("aiService.keyringLocked"));
    }
}

// Sets all parts together, so nothing remains from the previous state. In particular, the button
// is enabled again after a provider whose key is managed.
void APIKeyOptions::showState(Status status, const QString& text, const QString& button, const QString& explanation)
{
    m_status->setStatus(text, status);
    m_button->setText(button);
    m_button->setEnabled(true);
    m_explanation->setText(explanation);
    // A hidden label takes no room in the layout, not even its spacing.
    m_explanation->setVisible(!explanation.isEmpty());
}
