/*
 * Keeps a note's text and visibility in step with two settings and the current AI service. One
 * function recomputes both from scratch, so it doesn't matter which of the three has changed.
 */
#include "panel/rows/CloudNote.h"

#include "ai/CurrentAIService.h"
#include "ai/models/OwnComputers.h"

CloudNote::CloudNote(const Setting<bool>& isFeatureOn, const Setting<bool>& isPrivate, const QString& warning)
    : Label({}, Theme::Text::body, Label::Tone::warning)
{
    const auto updateNote = [this, &isFeatureOn, &isPrivate, warning] {
        const CurrentAIService& current = CurrentAIService::shared();
        const std::shared_ptr<AIService> model = current.get();
        const bool isInCloud = current.isAvailable() && !OwnComputers::isOwnModel(*model);
        const bool isPaired = model->provider() == AIProvider::quorinRemote;
        setText(!isPrivate() ? warning
                : isPaired   ? qtTrId("privacy.otherComputerGetsNothing")
                             : qtTrId("privacy.cloudGetsNothing"));
        // With Privacy Mode off, the warning is shown whichever model is used.
        const bool shouldShow = isFeatureOn() && (!isPrivate() || isInCloud);
        // Hiding works even without a parent, and Qt then keeps the note hidden when its parent is
        // shown.
        if (!shouldShow || parentWidget()) // without a parent, it would open as a separate window
            setVisible(shouldShow);
    };
    updateNote();
    isFeatureOn.whenChanged(this, updateNote);
    isPrivate.whenChanged(this, updateNote);
    connect(&CurrentAIService::shared(), &CurrentAIService::changed, this, updateNote);
}
