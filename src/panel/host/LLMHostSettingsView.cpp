#include "panel/host/LLMHostSettingsView.h"

#include "companion/MobileCompanionController.h"
#include "companion/network/WakeForNetworkDetector.h"
#include "config/Settings.h"
#include "panel/host/HostRow.h"
#include "panel/host/NetworkStatusCard.h"
#include "panel/host/PairedDevicesCard.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "platform/PowerSettings.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QGuiApplication>
#include <QLineEdit>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;
using namespace SettingsPage;

namespace {

QWidget* newMasterToggleCard()
{
    const MobileCompanionController& controller = MobileCompanionController::shared();
    auto* reason = new Label({}, Theme::Text::caption, Label::Tone::danger);
    auto* row =
        new HostRow(Symbol::failure, {new Label(qtTrId("llmHost.serverError")), reason}, {}, Theme::Color::danger);
    const auto showServerError = [row, reason, &controller] {
        reason->setText(controller.serverError());
        row->setHidden(controller.serverError().isEmpty());
    };
    QObject::connect(&controller, &MobileCompanionController::serverErrorChanged, row, showServerError);
    QWidget* masterCard = card({BoundRows::switchRow(Symbol::switches, qtTrId("llmHost.enableTitle"),
                                                     Settings::shared().mobileCompanionEnabled),
                                row});
    showServerError();
    return masterCard;
}

QWidget* newModeRow(Symbol symbol, const QString& title, CompanionConnectionMode mode)
{
    return BoundRows::optionRow(symbol, title, Settings::shared().mobileCompanionMode, rawValue(mode),
                                [](const QString& storedMode) { return rawValue(connectionModeFrom(storedMode)); });
}

QWidget* newSleepWarningCard()
{
    QList<QWidget*> lines{new Label(qtTrId("llmHost.sleepWarningTitle")),
                          new Label(qtTrId("llmHost.sleepWarningBody"), Theme::Text::caption)};
    if (PowerSettings::isAvailable()) {
        auto* open = new Button(qtTrId("llmHost.sleepWarningButton"));
        QObject::connect(open, &Button::clicked, &PowerSettings::open);
        lines.append(open);
    }
    return card({new HostRow(Symbol::warning, lines, {}, Theme::Color::warning)});
}

QWidget* newPortCard()
{
    Setting<int>& setting = Settings::shared().mobileCompanionPort;
    auto* field = new QLineEdit;
    field->setAccessibleName(qtTrId("llmHost.portLabel"));
    field->setAlignment(Qt::AlignRight);
    field->setFixedWidth(Theme::step * 20);
    auto* warning = new SymbolView(Symbol::warning, 16, Theme::Color::warning);
    warning->setToolTip(qtTrId("llmHost.portWarning"));
    auto* row = new HostRow(
        Symbol::number,
        {new Label(qtTrId("llmHost.portLabel")), new Label(qtTrId("llmHost.portHint"), Theme::Text::caption)},
        {field, warning});

    const auto showSetting = [field, &setting] { field->setText(QString::number(setting())); };
    const auto commitPort = [field, &setting, showSetting] {
        const QString text = field->text();
        if (const int port = text.toInt(); port >= 1024 && port <= 65535 && text == text.trimmed())
            setting.set(port);
        showSetting();
    };
    QObject::connect(field, &QLineEdit::textChanged, warning,
                     [warning](const QString& text) { warning->setHidden(text == "11435"_L1); });
    QObject::connect(field, &QLineEdit::returnPressed, field, commitPort);
    setting.whenChanged(field, showSetting);
    showSetting();
    return card({row});
}

} // namespace

LLMHostSettingsView::LLMHostSettingsView() : m_sleepWarning(newSleepWarningCard())
{
    using enum CompanionConnectionMode;
    m_enabledContent = page({
        section(qtTrId("llmHost.connectionMode"),
                {newModeRow(Symbol::wireless, qtTrId("llmHost.modeLAN"), lan),
                 newModeRow(Symbol::globe, qtTrId("llmHost.modeTailscale"), tailscale),
                 newModeRow(Symbol::network, qtTrId("llmHost.modePortForward"), portForward)}),
        group(qtTrId("llmHost.addressesTitle"), {new NetworkStatusCard}),
        m_sleepWarning,
        group(qtTrId("llmHost.pairedTitle"), {new PairedDevicesCard}),
    });
    auto* column = new QVBoxLayout(this);
    column->addWidget(page({
        text(qtTrId("llmHost.enableDescription")),
        newMasterToggleCard(),
        m_enabledContent,
        newPortCard(), // editors on this computer use the port, too
        group(qtTrId("llmHost.privacyHeader"), {new Label(qtTrId("llmHost.privacyBody"), Theme::Text::caption)}),
    }));

    updateVisibility();
    Settings::shared().mobileCompanionEnabled.whenChanged(this, [this] { updateVisibility(); });
    // The user may have changed the power settings.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this] {
        if (isVisible())
            updateVisibility();
    });
}

void LLMHostSettingsView::showEvent(QShowEvent*)
{
    updateVisibility();
}

void LLMHostSettingsView::updateVisibility()
{
    m_sleepWarning->setHidden(WakeForNetworkDetector::isEnabled());
    m_enabledContent->setVisible(Settings::shared().mobileCompanionEnabled());
}
