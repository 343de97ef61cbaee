/*
 * Builds the automation page from the list of action services, so a new entry in that list gets
 * its row without a change here. Each service has a switch bound to its own setting and a note
 * that is shown only while that switch is on. The main automation switch controls whether the
 * service rows and the approval mode can be used. The calendar choice depends on the calendar
 * service's setting instead.
 */
#include "actions/ActionServices.h"
#include "actions/setup/AutomationOnboardingWindowController.h"
#include "actions/setup/MissingNote.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "panel/rows/CalendarBox.h"
#include "platform/KeyWatcher.h"
#include "ui/layout/Arrangement.h"
#include "workflows/manager/PolicyManagerWindowController.h"

using namespace BoundRows;

QWidget* newAutomationPage()
{
    Settings& settings = Settings::shared();
    QList<QWidget*> services;
    for (const ActionService& service : actionServices()) {
        // The service holds a pointer to a member of Settings, and this turns it into the setting
        // itself. The reference stays valid after the loop, so the function below may keep it.
        Setting<bool>& isOn = settings.*service.isEnabled;
        SettingsRow* const row = switchRow(service.symbol, qtTrId(service.title), isOn);
        auto* problemNote = new MissingNote(service, row);
        problemNote->setContentsMargins(QMargins(11, 0, 4, 3) * Theme::step); // lines up with the title above
        // The extra column gives the loop something to hide without touching the visibility of
        // problemNote itself.
        QWidget* const noteRow = Arrangement::column({problemNote}, 0);
        // Only the switch row is tied to the main setting; the note stays outside enabledBy().
        services << Arrangement::column({enabledBy(settings.automationEnabled, row), noteRow}, 0);
        // Hide the notes of services that are off, because all of them would take up too much space.
        const auto updateVisibility = [noteRow, &isOn] { noteRow->setVisible(isOn()); };
        updateVisibility();
        // noteRow is the context, so the update ends along with the widget it changes.
        isOn.whenChanged(noteRow, updateVisibility);
    }
    services << enabledBy(
        settings.automationCalendarEnabled,
        new SettingsRow(Symbol::calendar, qtTrId("settings.automation.defaultCalendar"), new CalendarBox));
    // Each segment pairs the name for the user with the mode's raw value, the same form in which
    // ApprovalMode::confirm is passed below.
    QList<Segment<QString>> modes;
    for (const auto& mode : actionTerms<ApprovalMode>())
        modes.append({displayName(mode.value), rawValue(mode.value)});

    // Both chord names are read as the page is built, so the text names the keys that the watcher
    // reports at that time.
    return SettingsPage::page({
        SettingsPage::text(qtTrId("settings.automation.description")
                               .arg(KeyWatcher::shared().chordName(KeyWatcher::Chord::dictate),
                                    KeyWatcher::shared().chordName(KeyWatcher::Chord::typeCommand))),
        SettingsPage::card(
            {switchRow(Symbol::switches, qtTrId("settings.automation.enableLabel"), settings.automationEnabled)}),
        SettingsPage::section(qtTrId("settings.automation.services"), services),
        SettingsPage::section(
            qtTrId("settings.automation.approval"),
            {enabledBy(settings.automationEnabled,
                       segmentedRow(Symbol::approval, qtTrId("settings.automation.defaultMode"),
                                    settings.automationDefaultApproval, modes, rawValue(ApprovalMode::confirm)))}),
        SettingsPage::action(Symbol::wand, qtTrId("settings.automation.setupWizard"),
                             [] { AutomationOnboardingWindowController::shared().showWindow(); }),
        SettingsPage::action(Symbol::policies, qtTrId("settings.automation.managePolicies"),
                             [] { PolicyManagerWindowController::shared().showWindow(); }),
    });
}
