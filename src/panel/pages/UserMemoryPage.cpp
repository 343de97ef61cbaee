/*
 * Builds the page for the user memory: its main switch, two options that depend on it, notes about
 * where data goes, and a button for the memory window. The switches write to Settings on their
 * own; the page only has to keep the dependent ones enabled or disabled.
 */
#include "config/Settings.h"
#include "memory/window/UserMemoryWindowController.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "panel/rows/CloudNote.h"
#include "ui/settings/OtherServerNote.h"

using namespace BoundRows;

QWidget* newUserMemoryPage()
{
    Settings& settings = Settings::shared();
    // These two switches are created ahead of the layout because updateEnabled needs them later.
    QWidget* privacy = switchRow(Symbol::privacy, qtTrId("userMemory.privacyMode"), settings.userMemoryPrivacyMode);
    QWidget* clipboard =
        switchRow(Symbol::clipboard, qtTrId("userMemory.clipboardLearning"), settings.clipboardStyleLearningEnabled);
    QWidget* view = SettingsPage::action(Symbol::visible, qtTrId("userMemory.view"),
                                         [] { UserMemoryWindowController::shared().showWindow(); });
    QWidget* page = SettingsPage::page({
        SettingsPage::text(qtTrId("userMemory.description")),
        SettingsPage::card(
            {switchRow(Symbol::switches, qtTrId("userMemory.enable"), settings.userMemoryEnabled), privacy, clipboard}),
        new CloudNote(settings.userMemoryEnabled, settings.userMemoryPrivacyMode, qtTrId("userMemory.privacyWarning")),
        new OtherServerNote,
        view,
    });

    // Disabling a switch leaves its stored value alone, so the user's choices are there again when
    // the memory is turned back on.
    const auto updateEnabled = [=, &settings] {
        // Leave `view` enabled, because that window also has the names that the user signs emails with.
        for (QWidget* part : {privacy, clipboard})
            part->setEnabled(settings.userMemoryEnabled());
    };
    // The signal only reports later changes, so the first state has to be set here.
    updateEnabled();
    QObject::connect(&settings, &Settings::userMemorySettingsChanged, page, updateEnabled);
    return page;
}
