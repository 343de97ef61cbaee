#include "clipboard/ClipboardHistoryController.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardMonitor.h"
#include "config/Settings.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "platform/ApplicationList.h"
#include "platform/HistoryChord.h"
#include "ui/Alert.h"
#include "ui/EditableListView.h"
#include "ui/SettingsRow.h"
#include "ui/ShortcutBadgeView.h"
#include "ui/StatusLabel.h"
#include "ui/Switch.h"

#include <QComboBox>
#include <QPointer>
#include <set>

namespace {

Task<> askToDisable(QPointer<Switch> control)
{
    constexpr int andErase = 0;
    const auto answer =
        co_await ask({.title = qtTrId("clipboardSettings.disableTitle"),
                      .message = qtTrId("clipboardSettings.disableMessage"),
                      .choices = {qtTrId("clipboardSettings.disableAndErase"), qtTrId("clipboardSettings.disableOnly")},
                      .style = Alert::Style::destructive},
                     control);
    if (!answer) {
        if (control)
            control->setChecked(true);
        co_return;
    }
    Settings::shared().clipboardHistoryEnabled.set(false);
    if (answer->choice == andErase && !ClipboardHistoryStore::shared().clearUnpinned())
        co_await warn(qtTrId("clipboardSettings.notErasedTitle"), qtTrId("clipboardSettings.notErasedMessage"),
                      control);
}

QWidget* newEnabledRow()
{
    Setting<bool>& setting = Settings::shared().clipboardHistoryEnabled;
    auto* control = new Switch;
    const auto show = [control, &setting] { control->setChecked(setting()); };
    show();
    setting.whenChanged(control, show);
    QObject::connect(control, &Switch::clicked, control, [control, &setting](bool isOn) {
        if (isOn)
            setting.set(true);
        else
            start(askToDisable(control), "switching the clipboard history off");
    });
    return new SettingsRow(Symbol::switches, qtTrId("clipboardHistory.enable"), control);
}

QWidget* newMaxItemsRow()
{
    Setting<int>& setting = Settings::shared().clipboardMaxItems;
    auto* list = new QComboBox;
    const auto show = [list] {
        const int chosen = ClipboardMonitor::maxItems(); // the file may hold any number
        list->clear();
        for (const int count : std::set{100, 500, 1000, 2000, 5000, chosen})
            list->addItem(QString::number(count), count);
        list->setCurrentIndex(list->findData(chosen));
    };
    show();
    setting.whenChanged(list, show);
    QObject::connect(list, &QComboBox::activated, list, [list, &setting] { setting.set(list->currentData().toInt()); });
    return new SettingsRow(Symbol::number, qtTrId("clipboardHistory.maxItems"), list);
}

Task<std::optional<QString>> askForApplication(QWidget* list)
{
    const auto answer =
        co_await ask({.title = qtTrId("clipboardSettings.addExcludedApp"),
                      .message = qtTrId("clipboardSettings.addExcludedAppMessage"),
                      .choices = {qtTrId("common.add")},
                      .field = Alert::Field{.placeholder = qtTrId("clipboardSettings.appNamePlaceholder")}},
                     list);
    co_return answer ? std::optional(answer->text.trimmed()) : std::nullopt;
}

QWidget* newExcludedList()
{
    Setting<QString>& setting = Settings::shared().clipboardExcludedApps;
    auto* list = new EditableListView(Symbol::excludedApplication, qtTrId("clipboardSettings.noExcludedApps"), 100);
    const auto show = [list, &setting] { list->setItems(ApplicationList::entries(setting())); };
    show();
    setting.whenChanged(list, show);
    list->setAskForItem([list] { return askForApplication(list); });
    QObject::connect(list, &EditableListView::itemsChanged, list,
                     [&setting](const QStringList& items) { setting.set(items.join(u',')); });
    return list;
}

QList<QWidget*> newShortcutParts()
{
    QList<QWidget*> parts{new ShortcutBadgeView(qtTrId("clipboardSettings.chord"), qtTrId("clipboardSettings.open"))};
    if (!HistoryChord::shared().claim())
        parts << new StatusLabel(qtTrId("clipboardSettings.chordTaken"), StatusLabel::Status::warning);
    return parts;
}

} // namespace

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
