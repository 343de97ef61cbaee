#include "panel/banner/BannerSlot.h"

#include "panel/banner/UpdateBanner.h"
#include "platform/KeyWatcher.h"
#include "ui/controls/Button.h"
#include "ui/windows/Alert.h"
#include "updates/UpdateChecker.h"

#include <QVBoxLayout>

namespace {

Banner* newKeyboardBanner()
{
    auto* banner = new Banner(Symbol::warning, qtTrId("settings.keyboardBanner.title"));
    banner->setSubtitle(qtTrId("settings.keyboardBanner.subtitle"));
    auto* help = new Button(qtTrId("settings.keyboardBanner.button"));
    banner->addRow({help});
    QObject::connect(help, &Button::clicked, banner, [banner] {
        start(tell(qtTrId("settings.keyboardBanner.title"), qtTrId("settings.keyboardBanner.help"), banner),
              "telling how Quorin gets the keyboard");
    });
    return banner;
}

} // namespace

BannerSlot::BannerSlot(UpdateChecker& checker, QWidget* parent) : QWidget(parent)
{
    auto* update = new UpdateBanner(checker);
    Banner* keyboard = newKeyboardBanner();
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 6, Theme::step, Theme::step * 6, Theme::step * 3);
    column->addWidget(update);
    column->addWidget(keyboard);

    const auto updateBannerVisibility = [this, &checker, update, keyboard] {
        // A skipped version can be downloaded all the same, from the alert of a manual check.
        const bool showsUpdate = checker.shouldShowUpdateNotification() || checker.isDownloading();
        const bool lacksKeyboard = !KeyWatcher::shared().isAvailable();
        update->setVisible(showsUpdate);
        keyboard->setVisible(!showsUpdate && lacksKeyboard);
        setVisible(showsUpdate || lacksKeyboard);
    };
    updateBannerVisibility();
    connect(&checker, &UpdateChecker::changed, this, updateBannerVisibility);
    connect(update, &UpdateBanner::releaseNotesWanted, this, &BannerSlot::releaseNotesWanted);
}
