/*
 * Builds the clipboard history page: a switch, a limit, the excluded apps and the shortcut. The
 * switch and the limit follow their settings, and are set up so that following one doesn't count
 * as a choice by the user. Turning the history on takes effect at once, but turning it off goes
 * through askToDisable(), which changes the setting only after an answer. The button at the end
 * opens the history itself.
 */
#include "clipboard/ClipboardHistoryController.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardMonitor.h"
#include "config/Settings.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "platform/HistoryChord.h"
#include "platform/KeyWatcher.h"
#include "ui/controls/Switch.h"
#include "ui/labels/ShortcutBadgeView.h"
#include "ui/labels/StatusLabel.h"
#include "ui/settings/ApplicationListView.h"
#include "ui/settings/SettingsRow.h"
#include "ui/windows/Alert.h"

#include <QComboBox>
#include <QPointer>
#include <set>

namespace {

// The QPointer turns null if the page is destroyed while the question is open, which is why the
// switch is checked again after the wait.
Task<> askToDisable(QPointer<Switch> control)
{
    enum class History { erase, keep };
    const auto choice = co_await askToChoose<History>({.title = qtTrId("clipboardSettings.disableTitle"),
                                                       .message = qtTrId("clipboardSettings.disableMessage"),
                                                       .style = Alert::Style::destructive},
                                                      {{History::erase, qtTrId("clipboardSettings.disableAndErase")},
                                                       {History::keep, qtTrId("clipboardSettings.disableOnly")}},
                                                      control);
    // Cancelled: the click has already moved the switch to off while the setting is still on, so
    // the switch has to go back.
    if (!choice) {
        if (control)
            control->setChecked(true);
        co_return;
    }
    // Comes before the erasing, so the history is off even if that fails. Choosing to keep the
    // entries skips clearUnpinned() altogether, and pinned entries aren't part of either choice.
    Settings::shared().clipboardHistoryEnabled.set(false);
    if (choice == History::erase && !ClipboardHistoryStore::shared().clearUnpinned())
        co_await warn(qtTrId("clipboardSettings.notErasedTitle"), qtTrId("clipboardSettings.notErasedMessage"),
                      control);
}

QWidget* newEnabledRow()
{
    Setting<bool>& setting = Settings::shared().clipboardHistoryEnabled;
    auto* control = new Switch;
    const auto showSetting = [control, &setting] { control->setChecked(setting()); };
    showSetting();
    setting.whenChanged(control, showSetting);
    // If the setting is turned off elsewhere, showSetting() unchecks the switch and this handler
    // runs with setting() already false, so no question appears. After a click, setting() is still
    // true and the user is asked.
    QObject::connect(control, &Switch::toggled, control, [control, &setting](bool isOn) {
        if (isOn)
            setting.set(true);
        else if (setting()) // false if the control is only following the setting
            start(askToDisable(control), "turning off the clipboard history");
    });
    return new SettingsRow(Symbol::switches, qtTrId("clipboardHistory.enable"), control);
}

QWidget* newMaxItemsRow()
{
    Setting<int>& setting = Settings::shared().clipboardMaxItems;
    auto* list = new QComboBox;
    const auto showSetting = [list] {
        const int maxItems = ClipboardMonitor::maxItems(); // the settings file may contain any number
        list->clear();
        // The set sorts the numbers and drops duplicates. A limit of 500 gives five entries, while
        // 750 gives six, with 750 between 500 and 1000. So findData() always finds the current
        // limit.
        for (const int count : std::set{100, 500, 1000, 2000, 5000, maxItems})
            list->addItem(QString::number(count), count);
        list->setCurrentIndex(list->findData(maxItems));
    };
    showSetting();
    setting.whenChanged(list, showSetting);
    // activated comes only from the user's choice, unlike currentIndexChanged, so refilling the
    // list doesn't write to the setting.
    QObject::connect(list, &QComboBox::activated, list, [list, &setting] { setting.set(list->currentData().toInt()); });
    return new SettingsRow(Symbol::number, qtTrId("clipboardHistory.maxItems"), list);
}

QWidget* newExcludedList()
{
    // Passes the setting itself and not its value, together with the dialog for entering another
    // app.
    return new ApplicationListView(
        Settings::shared().clipboardExcludedApps, qtTrId("clipboardSettings.noExcludedApps"),
        {.title = qtTrId("clipboardSettings.addExcludedApp"),
         .message = qtTrId("clipboardSettings.addExcludedAppMessage"),
         .field = Alert::Field{.placeholder = qtTrId("clipboardSettings.appNamePlaceholder")}});
}

QList<QWidget*> newShortcutParts()
{
    QList<QWidget*> parts{new ShortcutBadgeView(KeyWatcher::shared().chordName(KeyWatcher::Chord::showHistory),
                                                qtTrId("clipboardSettings.open"))};
    // Building the page tries to claim the chord, and the warning appears only if that fails.
    if (!HistoryChord::shared().claim())
        parts << new StatusLabel(qtTrId("clipboardSettings.chordTaken"), StatusLabel::Status::warning);
    return parts;
}

} // namespace

// The last button asks for the target app when it's clicked, not when the page is built, so it
// gets the app captured by then.
QWidget* newClipboardPage()
{
    return SettingsPage::page({
        SettingsPage::text(qtTrId("clipboardHistory.description")),
        SettingsPage::card({newEnabledRow(), newMaxItemsRow()}),
        SettingsPage::group(qtTrId("clipboardSettings.excludedApps"), {newExcludedList()}),
        SettingsPage::group(qtTrId("clipboardSettings.shortcut"), newShortcutParts()),
        SettingsPage::action(
            Symbol::clipboard, qtTrId("clipboardHistory.sectionTitle"),
            [] { ClipboardHistoryController::shared().show(MenuBarPopover::shared().capturedTargetApp()); }),
    });
}
