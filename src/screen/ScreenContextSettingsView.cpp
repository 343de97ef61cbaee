/*
 * Builds the settings page for reading windows, with two switches, a line about who may receive
 * the text, and the list of blocked applications. The page listens to the settings and not to its
 * switches, so it also follows changes that are made elsewhere. The callbacks keep a reference to
 * `settings`, which must therefore outlive the view.
 */
#include "screen/ScreenContextSettingsView.h"

#include "config/Settings.h"
#include "platform/WindowCamera.h"
#include "ui/settings/ApplicationListView.h"
#include "ui/settings/DynamicSectionHeader.h"
#include "ui/settings/OtherServerNote.h"
#include "ui/settings/SettingsCard.h"
#include "ui/settings/SettingsRow.h"
#include "ui/settings/SettingSwitch.h"

#include <QVBoxLayout>

ScreenContextSettingsView::ScreenContextSettingsView(Settings& settings)
{
    auto* card = new SettingsCard;
    card->addRow(new SettingsRow(Symbol::windows, qtTrId("screenContext.enable"),
                                 new SettingSwitch(settings.screenContextEnabled)));
    card->addRow(new SettingsRow(Symbol::privacy, qtTrId("screenContext.privacyMode"),
                                 new SettingSwitch(settings.screenContextPrivacyMode)));

    auto* recipients = new Label({}, Theme::Text::caption);
    // The pointer is captured by value because the local variable is gone when a later change
    // calls this.
    const auto showRecipients = [recipients, &settings] {
        // This matches `ScreenContextInjector::shouldInjectContext`: in privacy mode, only
        // requests that stay local get the text. Otherwise, the label has the tone of a warning.
        const bool isLocal = settings.screenContextPrivacyMode();
        recipients->setText(isLocal ? qtTrId("screenContext.localOnly") : qtTrId("screenContext.cloudWarning"));
        recipients->setTone(isLocal ? Label::Tone::secondary : Label::Tone::warning);
    };
    // The label was created without text, so it's filled once before any change.
    showRecipients();
    settings.screenContextPrivacyMode.whenChanged(this, showRecipients);
    // Permission is requested when the setting is turned on, not when the page opens. Turning it
    // off requests nothing.
    settings.screenContextEnabled.whenChanged(this, [&settings] {
        if (settings.screenContextEnabled())
            start(WindowCamera::shared().askPermission(), "asking for permission to read windows");
    });

    auto* column = new QVBoxLayout(this);
    column->addWidget(new Label(qtTrId("screenContext.description"), Theme::Text::body, Label::Tone::secondary));
    column->addWidget(card);
    column->addWidget(recipients);
    column->addWidget(new OtherServerNote);
    column->addSpacing(Theme::step * 2);
    column->addWidget(new DynamicSectionHeader(qtTrId("screenContext.blockedApps")));
    // This edits the same setting that `ScreenContextPrivacy::blockApp` adds to and `isAppBlocked`
    // checks.
    column->addWidget(
        new ApplicationListView(settings.screenContextBlockedApps, qtTrId("screenContext.noBlockedApps"),
                                {.title = qtTrId("screenContext.addApp"),
                                 .message = qtTrId("screenContext.addAppMessage"),
                                 .field = Alert::Field{.placeholder = qtTrId("screenContext.appPlaceholder")}}));
    column->addWidget(new Label(qtTrId("screenContext.alwaysBlocked"), Theme::Text::caption));
}
