/*
 * Lists the paired devices as rows below a few fixed ones: the buttons, a note for an empty list
 * and two warnings. Nothing is edited in place: revoking goes to the shared registry, whose
 * changed signal leads back to reload(), which reads the whole list again. load() decides which
 * fixed rows are visible, and showDevices() rebuilds the device rows if the list differs from the
 * last one shown.
 */
#include "panel/host/PairedDevicesCard.h"

#include "base/Error.h"
#include "panel/host/HostRow.h"
#include "panel/host/PairedDeviceRow.h"
#include "panel/host/PairingSheetView.h"
#include "ui/labels/Label.h"
#include "ui/layout/Arrangement.h"
#include "ui/windows/Alert.h"

namespace {

// Needs nothing but the id, so it doesn't matter whether the row or the card that started it still
// exists.
Task<> revoke(QUuid id)
{
    co_await CompanionPairedDevices::shared().revoke(id);
}

Task<> askToRevokeAll(QWidget* parent)
{
    const auto answer = co_await ask({.title = qtTrId("llmHost.revokeAllAlertTitle"),
                                      .message = qtTrId("llmHost.revokeAllAlertBody"),
                                      .choices = {qtTrId("llmHost.revokeAllConfirm")},
                                      .style = Alert::Style::destructive},
                                     parent);
    if (answer)
        co_await CompanionPairedDevices::shared().revokeAll();
}

QWidget* newWarning(const QString& text, const QList<QWidget*>& controls = {})
{
    return new HostRow(Symbol::warning, {new Label(text, Theme::Text::caption, Label::Tone::warning)}, controls,
                       Theme::Color::warning);
}

} // namespace

PairedDevicesCard::PairedDevicesCard()
{
    auto* pair = new Button(qtTrId("llmHost.pairNewDevice"), Button::Kind::primary);
    pair->setIcon(icon(Symbol::add));
    auto* tryAgain = new Button(qtTrId("common.tryAgain"));
    m_revokeAllButton = new Button(qtTrId("llmHost.revokeAll"), Button::Kind::destructive);
    m_noDevicesNote = new HostRow(Symbol::phone, {new Label(qtTrId("llmHost.pairedEmpty"), Theme::Text::caption)});
    m_unreadableWarning = newWarning(qtTrId("llmHost.devicesUnreadable"), {tryAgain});
    m_unsavedWarning = newWarning(qtTrId("llmHost.revocationUnsaved"));

    QWidget* const buttons = Arrangement::row({pair, Arrangement::stretch, m_revokeAllButton}, Theme::step * 2,
                                              QMargins(4, 3, 4, 3) * Theme::step);
    // These rows are added once and then shown or hidden. Device rows are added later, by
    // showDevices().
    for (QWidget* part : {buttons, m_noDevicesNote, m_unreadableWarning, m_unsavedWarning})
        addRow(part);
    m_revokeAllButton->hide();
    for (QWidget* part : {m_noDevicesNote, m_unreadableWarning, m_unsavedWarning})
        part->hide();

    connect(pair, &Button::clicked, this, [this] { start(PairingSheetView::present(this), "pairing a device"); });
    connect(m_revokeAllButton, &Button::clicked, this, [this] { start(askToRevokeAll(this), "revoking all devices"); });
    // This doesn't reload the list itself. The reload follows when the keychain manager reports
    // that it became available.
    connect(tryAgain, &Button::clicked, this,
            [] { start(KeychainManager::shared().unlock(), "unlocking the keyring"); });
    connect(&m_registry, &CompanionPairedDevices::changed, this, &PairedDevicesCard::reload);
    connect(&KeychainManager::shared(), &KeychainManager::becameAvailable, this, &PairedDevicesCard::reload);
}

void PairedDevicesCard::showEvent(QShowEvent*)
{
    reload();
}

void PairedDevicesCard::reload()
{
    // Changes that arrive while the card is hidden are skipped, as showEvent() reads the list
    // anyway.
    if (isVisible())
        start(load(), "listing the paired devices");
}

Task<> PairedDevicesCard::load()
{
    const QPointer self = this;
    QList<PairedDevice> devices;
    // Tells an unreadable list from an empty one. Both leave the devices empty, but a failed read
    // shows the warning with its button instead of the note that there are no devices.
    bool isKnown = true;
    try {
        devices = co_await m_registry.all();
    } catch (const Error&) {
        isKnown = false;
    }
    // The card may have been deleted during the co_await, so no member may be used before this
    // check.
    if (!self)
        co_return;
    // Editors are dropped before the checks below, so a registry that holds nothing but editors
    // counts as empty here: the note appears and the button to revoke all is hidden.
    devices.removeIf(std::mem_fn(&PairedDevice::isEditor));
    m_unreadableWarning->setHidden(isKnown);
    m_unsavedWarning->setVisible(m_registry.hasRefusedRevocation());
    m_noDevicesNote->setVisible(isKnown && devices.isEmpty());
    m_revokeAllButton->setHidden(devices.isEmpty());
    showDevices(devices);
    update(); // repaints the lines between the rows
}

void PairedDevicesCard::showDevices(const QList<PairedDevice>& devices)
{
    // Stores the new list and compares the old one with it in a single step. If they're equal, the
    // rows stay, which avoids rebuilding them each time the card is shown.
    if (std::exchange(m_devices, devices) == devices)
        return;
    for (QWidget* row : std::exchange(m_rows, {})) {
        // Hidden at once, so the old rows don't appear beside the new ones, but deleted later,
        // because a handler of the row may still be running.
        row->hide();
        row->deleteLater();
    }
    for (const PairedDevice& device : devices) {
        // The callback captures the id by value and not the card or the device, which is a
        // reference into the list.
        m_rows.append(new PairedDeviceRow(device, [id = device.id] { start(revoke(id), "revoking a device"); }));
        addRow(m_rows.last());
    }
}
