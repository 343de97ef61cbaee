/*
 * Updates the note's text whenever the Ollama address changes, and hides the note while there's no
 * other host to name.
 */
#include "ui/settings/OtherServerNote.h"

#include "config/Settings.h"

OtherServerNote::OtherServerNote() : Label({}, Theme::Text::caption)
{
    showHost();
    Settings::shared().ollamaBaseURL.whenChanged(this, [this] { showHost(); });
}

void OtherServerNote::showHost()
{
    const QString host = Settings::shared().otherOllamaHost();
    setText(qtTrId("privacy.otherServer").arg(host));
    setHidden(host.isEmpty());
}
