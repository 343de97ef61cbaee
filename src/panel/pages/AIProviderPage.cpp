/*
 * Builds the page for choosing the AI provider, with two lines below the choice that come and go.
 * One names the provider that answers in place of the chosen one, the other tells how to dictate.
 * Each has a function that runs once at creation and again on every change of the current service.
 * The dictation line also listens to the provider view, which therefore has to be created first.
 */
#include "ai/CurrentAIService.h"
#include "ai/models/ModelChoices.h"
#include "ai/usage/UsageDashboardWindowController.h"
#include "config/Settings.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/provider/AIProviderConfigView.h"
#include "platform/KeyWatcher.h"
#include "ui/labels/Label.h"

namespace {
/// Explains that a different provider is answering, because users should know who receives their text.
QWidget* newFallbackNote()
{
    auto* note = new Label({}, Theme::Text::caption);
    // With the note as the context of the connection, the captured pointer can't be used after the
    // note is destroyed.
    const auto updateNote = [note] {
        const AIProvider activeProvider = CurrentAIService::shared().get()->provider();
        note->setText(qtTrId("settings.provider.standIn").arg(info(activeProvider).displayName));
        note->setVisible(CurrentAIService::shared().isAvailable() &&
                         activeProvider != ModelChoices::current().provider);
    };
    updateNote();
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::changed, note, updateNote);
    return note;
}

/// Explains how to dictate, once there's a model that works.
QWidget* newHowToDictate(const AIProviderConfigView* view)
{
    QWidget* line = SettingsPage::text(
        qtTrId("settings.provider.howToDictate").arg(KeyWatcher::shared().chordName(KeyWatcher::Chord::dictate)));
    const auto updateVisibility = [line, view] {
        const CurrentAIService& current = CurrentAIService::shared();
        // Ollama needs a second check, because the service may count as available while the view
        // doesn't report it as ready. For other providers, being available is enough. The key
        // watcher must also work and have the chosen key, or the instructions would be of no use.
        const bool isUsable =
            current.isAvailable() && (current.get()->provider() != AIProvider::ollama || view->isOllamaReady());
        line->setVisible(isUsable && KeyWatcher::shared().isAvailable() &&
                         KeyWatcher::shared().hasKey(Settings::shared().holdKey()));
    };
    updateVisibility();
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::changed, line, updateVisibility);
    // Readiness of Ollama can change without a change of the current service.
    QObject::connect(view, &AIProviderConfigView::ollamaChanged, line, updateVisibility);
    return line;
}
} // namespace

QWidget* newAIProviderPage()
{
    auto* providers = new AIProviderConfigView(AIProviderConfigView::Storage::primary());
    return SettingsPage::page({
        providers,
        newFallbackNote(),
        newHowToDictate(providers),
        SettingsPage::action(Symbol::chart, qtTrId("usage.title"),
                             [] { UsageDashboardWindowController::shared().showWindow(); }),
    });
}
