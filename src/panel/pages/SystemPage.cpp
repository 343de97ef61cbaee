/*
 * Builds the system page: theme, general options and, on some desktops, the list of shortcuts.
 * Rows read their state from shared objects such as Settings, LoginItem and KeyWatcher when they
 * are created, and write back through signal handlers. KeyWatcher::hasHoldKey() decides between
 * two forms of the page: with a hold key the user picks it in a row here, without one the page
 * lists the desktop's shortcuts instead. The handlers use the control they belong to as context,
 * so their connections end with that control.
 */
#include "ai/prompts/LanguageHelper.h"
#include "base/Error.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "panel/banner/KeyboardSetup.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "platform/Desktop.h"
#include "platform/KeyName.h"
#include "platform/KeyPermission.h"
#include "platform/KeyWatcher.h"
#include "platform/LoginItem.h"
#include "ui/controls/Button.h"
#include "ui/controls/Switch.h"
#include "ui/labels/ShortcutBadgeView.h"
#include "ui/windows/Alert.h"
#include "updates/CheckForUpdatesButton.h"
#include "updates/UpdateChecker.h"

#include <QComboBox>
#include <QLocale>

using namespace BoundRows;
using namespace Qt::StringLiterals;

namespace {

// Changes the login item first and records the setting only if that worked, so a failure leaves
// the stored value as it was.
void setStartsAtLogin(Switch* control, bool isOn)
{
    try {
        LoginItem::shared().setEnabled(isOn);
        Settings::shared().startAtLogin.set(isOn);
    } catch (const Error& error) {
        logLine(u"[Quorin] Failed to set login item: "_s + error.message());
        // Turning the switch back emits toggled again. If turning it on failed, the second signal
        // carries false, which equals the unchanged state of the login item, so the check in
        // newStartAtLoginRow() ends the cycle.
        control->setChecked(!isOn);
        start(warn(qtTrId("loginItem.error"), error.message(), control), "reporting an unchanged login item");
    }
}

QWidget* newStartAtLoginRow()
{
    auto* control = new Switch;
    // The switch shows the login item itself rather than the stored setting. It is set before the
    // connection exists, so that showing the state doesn't count as a change.
    control->setChecked(LoginItem::shared().isEnabled());
    QObject::connect(control, &Switch::toggled, control, [control](bool isOn) {
        if (isOn != LoginItem::shared().isEnabled()) // false if the control is only showing the current state again
            setStartsAtLogin(control, isOn);
    });
    return new SettingsRow(Symbol::quit, qtTrId("settings.system.startAtLogin"), control);
}

// Offers the candidates that KeyWatcher finds, plus the stored key if it isn't one of them.
QWidget* newHoldKeyRow()
{
    // Keys that people can do without when they type, by their X11 names.
    static const QStringList candidates{u"Control_R"_s, u"Control_L"_s, u"Alt_R"_s, u"ISO_Level3_Shift"_s,
                                        u"Super_R"_s,   u"Menu"_s,      u"Pause"_s, u"Scroll_Lock"_s};
    Setting<QString>& setting = Settings::shared().holdKey;
    auto* list = new QComboBox;
    for (const QString& key : candidates) {
        if (KeyWatcher::shared().hasKey(key))
            list->addItem(keyName(key), key);
    }
    // Runs at the start and after each change of the setting. MatchFixedString ignores case, so a
    // stored "control_r" selects the entry for "Control_R" instead of adding a second one. After
    // the first step the key is in the list, so the second lookup finds it.
    const auto showSetting = [list, &setting] {
        if (list->findData(setting(), Qt::UserRole, Qt::MatchFixedString) < 0) // the settings file may contain any key
            list->addItem(keyName(setting()), setting());
        list->setCurrentIndex(list->findData(setting(), Qt::UserRole, Qt::MatchFixedString));
    };
    showSetting();
    setting.whenChanged(list, showSetting);
    // QComboBox emits activated only when the user picks an entry, so setCurrentIndex() in
    // showSetting doesn't write the setting back.
    QObject::connect(list, &QComboBox::activated, list,
                     [list, &setting] { setting.set(list->currentData().toString()); });
    return new SettingsRow(Symbol::keyboard, qtTrId("settings.system.holdKey"), list);
}

/// Offers the extension that tells Quorin which window is active, in case the user skipped it at first.
Button* newExtensionButton()
{
    auto* button = new Button(qtTrId("settings.system.addExtension"));
    QObject::connect(button, &Button::clicked, button,
                     [button] { start(setUpKeyboard(button), "adding the desktop's extension"); });
    // The comparison is with a list of exactly one step. If nothing is missing, or another step is
    // missing as well, the button stays hidden.
    const auto updateVisibility = [button] {
        button->setVisible(KeyPermission::shared().missingSteps() == QList{KeyPermission::Step::windows});
    };
    QObject::connect(&KeyPermission::shared(), &KeyPermission::changed, button, updateVisibility);
    // A widget without a parent would open as a window of its own if it were shown, so the button
    // stays hidden until the page has taken it in.
    button->hide();
    callAfter(0ms, button, updateVisibility); // the button is in its layout by then
    return button;
}

/// Lists the shortcuts that belong to the desktop. They can only be changed in its settings.
QWidget* newShortcutList()
{
    using enum KeyWatcher::Chord;
    QList<ShortcutBadgeView*> badges;
    for (const KeyWatcher::Chord chord : {dictate, typeCommand, rewrite, showHistory}) {
        // A chord without a name gets no badge, so the list may be shorter than the four chords.
        const QString keys = KeyWatcher::shared().chordName(chord);
        if (!keys.isEmpty())
            badges << new ShortcutBadgeView(keys, purposeOf(chord));
    }
    // Aligning needs the complete list, so it comes after the loop.
    ShortcutBadgeView::align(badges);
    return SettingsPage::group(qtTrId("settings.system.shortcuts"),
                               QList<QWidget*>(badges.begin(), badges.end())
                                   << SettingsPage::text(qtTrId("settings.system.shortcuts.description"))
                                   << newExtensionButton());
}

/// The name of the system's language in that language, such as "Deutsch".
QString systemLanguage()
{
    // value(0) returns a default string instead of failing if the system reports no languages.
    QString name = QLocale(Desktop::shared().preferredLanguages().value(0)).nativeLanguageName();
    if (name.isEmpty())
        return qtTrId("settings.system.speechLanguage.system");
    // Some languages write their own names in lower case, so "français" becomes "Français". The
    // check for an empty name has to come first, because there would be no first character to
    // change.
    name[0] = name[0].toUpper();
    return name;
}

} // namespace

QWidget* newSystemPage()
{
    Settings& settings = Settings::shared();
    QList<QWidget*> generalRows = {newStartAtLoginRow()};
    // The hold key row and the shortcut list below exclude each other, because both depend on the
    // same question.
    if (KeyWatcher::shared().hasHoldKey())
        generalRows << newHoldKeyRow();
    // For a user whose language is English, both segments would mean the same, so the row is left
    // out.
    if (LanguageHelper::preferredLanguageCode() != u"en")
        generalRows << segmentedRow<bool>(
            Symbol::waveform, qtTrId("settings.system.speechLanguage"), settings.useEnglishSpeechRecognition,
            {{systemLanguage(), false}, {qtTrId("settings.system.speechLanguage.english"), true}});

    generalRows << new SettingsRow(Symbol::synchronize, qtTrId("settings.system.softwareUpdate"),
                                   new CheckForUpdatesButton(UpdateChecker::shared()));

    QList<QWidget*> parts{
        SettingsPage::section(qtTrId("settings.system.theme"),
                              {
                                  optionRow(Symbol::themeLight, qtTrId("settings.system.light"),
                                            settings.appearanceMode, int(AppearanceMode::light)),
                                  optionRow(Symbol::themeDark, qtTrId("settings.system.dark"), settings.appearanceMode,
                                            int(AppearanceMode::dark)),
                                  optionRow(Symbol::computer, qtTrId("settings.system.likeTheSystem"),
                                            settings.appearanceMode, int(AppearanceMode::likeTheSystem)),
                              }),
        SettingsPage::section(qtTrId("settings.system.general"), generalRows),
    };
    if (!KeyWatcher::shared().hasHoldKey())
        parts << newShortcutList();
    return SettingsPage::page(parts);
}
