/*
 * Asks and tells the user about updates, while `UpdateChecker` holds the state and does the work.
 * `checkAndReport` waits for a check and then reads its outcome from the checker. If there is an
 * update to offer, it goes on to `showUpdateNotification`, which passes the user's choice back to
 * the checker.
 */
#include "updates/UpdateAlerts.h"

#include "ui/layout/ScrollView.h"
#include "ui/markdown/MarkdownView.h"
#include "ui/Theme.h"
#include "ui/windows/Alert.h"

#include <QPointer>

namespace {

// The view is as high as its notes plus a margin of two steps, up to 60 steps: notes of 30 steps
// get 32, and notes of 70 get 60 and scroll.
QWidget* newNotes(const QString& notes)
{
    constexpr int width = Theme::step * 100;
    auto* view = new ScrollView;
    view->setWidget(new MarkdownView(notes, {.textSize = 12, .isRich = false}));
    view->setFixedSize(width, std::min(view->widget()->heightForWidth(width) + Theme::step * 2, Theme::step * 60));
    return view;
}

} // namespace

QString UpdateAlerts::versionLine(const UpdateInfo& update)
{
    // The new version is text from the server, so its length is limited. Passing both values in
    // one `arg` call keeps a "%2" in the first from being replaced by the second.
    return qtTrId("update.versionAvailable").arg(update.latest.left(40), UpdateChecker::currentVersion());
}

Task<> UpdateAlerts::showUpdateNotification(UpdateChecker* checker, QWidget* parent)
{
    const std::optional<UpdateInfo> update = checker->availableUpdate();
    if (!update)
        co_return;
    enum class UpdateChoice { download, skip };
    QList<std::pair<UpdateChoice, QString>> updateChoices{{UpdateChoice::download, qtTrId("update.button.download")}};
    Alert alert{.title = qtTrId("update.available.title"), .message = versionLine(*update), .cancel = {}};
    if (checker->isUpdateRequired())
        alert.message += qtTrId("update.required.message");
    else
        updateChoices.append({UpdateChoice::skip, qtTrId("update.button.skip")});
    if (const QString notes = update->resolvedReleaseNotes(); !notes.isEmpty())
        alert.details = newNotes(notes);

    // Without a choice, nothing changes, so the update can be offered again.
    const std::optional<UpdateChoice> choice = co_await askToChoose(alert, updateChoices, parent);
    if (choice == UpdateChoice::download)
        checker->downloadUpdate();
    else if (choice == UpdateChoice::skip)
        checker->dismissUpdate();
}

Task<> UpdateAlerts::checkAndReport(UpdateChecker* checker, QWidget* parent)
{
    // The parent may be deleted during the check. The pointer is null then.
    const QPointer guardedParent = parent;
    co_await checker->checkForUpdates();
    // The order matters. A failed check keeps the update found earlier, so the error comes first.
    // An installed update still counts as available, so it has to be ruled out before the offer.
    if (checker->lastError())
        co_await warn(qtTrId("settings.system.updateCheckFailedTitle"), *checker->lastError(), guardedParent);
    else if (checker->isUpdateInstalled())
        co_await tell(qtTrId("update.installed.title"), qtTrId("update.installed.message"), guardedParent);
    else if (checker->availableUpdate())
        co_await showUpdateNotification(checker, guardedParent);
    else
        co_await tell(qtTrId("settings.system.upToDateTitle"),
                      qtTrId("settings.system.upToDateMessage").arg(UpdateChecker::currentVersion()), guardedParent);
}
