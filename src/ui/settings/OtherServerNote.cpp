#include "ui/settings/OtherServerNote.h"

#include "config/Settings.h"

OtherServerNote::OtherServerNote() : Label({}, Theme::Text::caption)
{
    follow();
    Settings::shared().ollamaBaseURL.whenChanged(this, [this] { follow(); });
}

void OtherServerNote::follow()
{
    const QString host = Settings::shared().otherOllamaHost();
    setText(qtTrId("privacy.otherServer").arg(host));
    setHidden(host.isEmpty());
}
