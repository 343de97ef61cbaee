#include "ui/settings/OtherServerNote.h"

#include "config/Settings.h"

#include <QUrl>

using namespace Qt::StringLiterals;

OtherServerNote::OtherServerNote() : Label({}, Theme::Text::caption)
{
    follow();
    Settings::shared().ollamaBaseURL.whenChanged(this, [this] { follow(); });
}

void OtherServerNote::follow()
{
    const QString host = QUrl(Settings::shared().ollamaBaseURL()).host();
    setText(qtTrId("privacy.otherServer").arg(host));
    setHidden(host.isEmpty() || host == "localhost"_L1 || host == "::1"_L1 || host.startsWith("127."_L1));
}
