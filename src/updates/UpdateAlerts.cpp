#include "updates/UpdateAlerts.h"

#include "ui/Theme.h"
#include "ui/windows/Alert.h"
#include "updates/ReleaseNotes.h"
#include "updates/ReleaseNotesView.h"

#include <QPointer>

namespace {

QWidget* newNotes(const QString& notes)
{
    constexpr int width = Theme::step * 100;
    auto* view = new ReleaseNotesView(ReleaseNotes::forAlert(notes), 12);
    view->setFixedSize(width, std::min(view->widget()->heightForWidth(width) + Theme::step * 2, Theme::step * 60));
    return view;
}

} // namespace

QString UpdateAlerts::versionLine(const UpdateInfo& update)
{
    return qtTrId("update.versionAvailable").arg(update.latest.left(40), UpdateChecker::currentVersion());
}

Task<> UpdateAlerts::showUpdateNotification(UpdateChecker* checker, QWidget* parent)
{
    const std::optional<UpdateInfo> update = checker->availableUpdate();
    if (!update)
        co_return;
    enum class Wish { download, skip };
    QList<std::pair<Wish, QString>> wishes{{Wish::download, qtTrId("update.button.download")}};
    Alert alert{.title = qtTrId("update.available.title"), .message = versionLine(*update), .cancel = {}};
    if (checker->isUpdateRequired())
        alert.message += qtTrId("update.required.message");
    else
        wishes.append({Wish::skip, qtTrId("update.button.skip")});
    if (const QString notes = update->resolvedReleaseNotes(); !notes.isEmpty())
        alert.details = newNotes(notes);

    const std::optional<Wish> wish = co_await askWhich(alert, wishes, parent);
    if (wish == Wish::download)
        checker->downloadUpdate();
    else if (wish == Wish::skip)
        checker->dismissUpdate();
}

Task<> UpdateAlerts::checkAndTell(UpdateChecker* checker, QWidget* parent)
{
    const QPointer stillThere = parent;
    co_await checker->checkForUpdates();
    if (checker->lastError())
        co_await warn(qtTrId("settings.system.updateCheckFailedTitle"), *checker->lastError(), stillThere);
    else if (checker->availableUpdate())
        co_await showUpdateNotification(checker, stillThere);
    else
        co_await tell(qtTrId("settings.system.upToDateTitle"),
                      qtTrId("settings.system.upToDateMessage").arg(UpdateChecker::currentVersion()), stillThere);
}
