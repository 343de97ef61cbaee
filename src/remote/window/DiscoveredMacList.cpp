/*
 * Shows the computers that discovery finds on the local network as clickable rows. Becoming
 * visible starts a search and being hidden stops it, and each update replaces the hosts and
 * rebuilds the rows. A click looks up that computer's address, which `resolved` then hands on. The
 * search and the lookup share one error label, so `m_shownFailure` records which of them set it
 * last.
 */
#include "remote/window/DiscoveredMacList.h"

#include "base/Error.h"
#include "base/Log.h"
#include "ui/controls/HoverButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"

#include <QPointer>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

QAbstractButton* newRow(const DiscoveredPairedMac& mac, bool isResolving)
{
    auto* name = new Label(mac.name.simplified());
    name->setWordWrap(false);
    // The layout ignores the width of the text, so a long name can't widen the list.
    name->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    auto* column = new QVBoxLayout;
    column->setSpacing(0);
    column->addWidget(name);
    column->addWidget(new Label(qtTrId("remote.sheet.tapToFill"), Theme::Text::caption));

    auto* row = new HoverButton;
    row->setAccessibleName(mac.name);
    row->setAutoDefault(false);
    row->setFixedHeight(Theme::step * 13);
    row->normalBackgroundColor = Theme::Color::hoverTint;
    row->hoverBackgroundColor = Theme::Color::accentSoft;
    auto* line = new QHBoxLayout(row);
    line->setContentsMargins(Theme::step * 3, Theme::step * 2, Theme::step * 3, Theme::step * 2);
    line->setSpacing(Theme::step * 3);
    line->addWidget(new SymbolView(Symbol::computer));
    line->addLayout(column, 1);
    // The cast gives both branches the common type `QWidget*`.
    line->addWidget(isResolving ? static_cast<QWidget*>(new Spinner) : new SymbolView(Symbol::forward));
    return row;
}

} // namespace

DiscoveredMacList::DiscoveredMacList()
    : m_rows(new QVBoxLayout), m_searchIndicator(new QWidget),
      m_errorLabel(new Label({}, Theme::Text::caption, Label::Tone::danger))
{
    auto* searching = new QHBoxLayout(m_searchIndicator);
    searching->addWidget(new Spinner);
    searching->addWidget(new Label(qtTrId("remote.sheet.searching"), Theme::Text::body, Label::Tone::secondary), 1);

    auto* column = new QVBoxLayout(this);
    column->addWidget(new Label(qtTrId("remote.sheet.onThisNetwork"), Theme::Text::heading));
    column->addWidget(m_searchIndicator);
    column->addLayout(m_rows);
    column->addWidget(m_errorLabel);
    m_errorLabel->hide();
}

DiscoveredMacList::~DiscoveredMacList()
{
    // The callback in `browse` uses this object, so the search is told to stop before the members
    // are destroyed.
    m_browseStop.request_stop();
}

void DiscoveredMacList::showEvent(QShowEvent*)
{
    // A stopped source stays stopped, so each search needs a new one.
    m_browseStop = {};
    start(browse(m_browseStop.get_token()), "looking for other computers");
}

void DiscoveredMacList::hideEvent(QHideEvent*)
{
    m_browseStop.request_stop();
}

Task<> DiscoveredMacList::browse(std::stop_token stop)
{
    // Clears the message of an earlier search but leaves one about an address.
    if (m_shownFailure == Failure::search)
        showError(Failure::search, {});
    showHosts();
    try {
        co_await PairedHostDiscovery::browse(
            [this](const QList<DiscoveredPairedMac>& hosts) {
                m_hosts = hosts;
                showHosts();
            },
            stop);
    } catch (const Error& error) {
        logLine(u"Can't browse the network: "_s + error.message());
        // After a stop the list may be hidden or already destroyed, so its members are left alone.
        if (!stop.stop_requested()) {
            m_searchIndicator->hide();
            showError(Failure::search, qtTrId("remote.sheet.noDiscovery"));
        }
    }
}

Task<> DiscoveredMacList::selectDiscoveredMac(QString id)
{
    // The list can be destroyed during the lookup, which gets no stop token.
    const QPointer self = this;
    m_resolvingMacID = id;
    showError(Failure::address, {});
    showHosts();
    std::optional<ServiceAddress> address;
    QString failure;
    try {
        address = co_await PairedHostDiscovery::resolve(id);
    } catch (const Error& error) {
        failure = error.message();
    }
    if (!self)
        co_return;
    m_resolvingMacID.reset();
    // `failure` is still empty after a success, which hides the label.
    showError(Failure::address, failure);
    showHosts();
    if (address)
        Q_EMIT resolved(*address);
}

void DiscoveredMacList::showHosts()
{
    while (const std::unique_ptr<QLayoutItem> item{m_rows->takeAt(0)}) {
        // The deletion waits for the event loop, so the old row is hidden at once and doesn't show
        // up beside the new ones.
        item->widget()->hide();
        item->widget()->deleteLater(); // not `delete`, because this row's click handler may be running
    }
    for (const DiscoveredPairedMac& mac : std::as_const(m_hosts)) {
        QAbstractButton* row = newRow(mac, m_resolvingMacID == mac.id);
        // All rows are disabled during a lookup, so a second click can't start another one.
        row->setEnabled(!m_resolvingMacID);
        // The id is copied, because the next update replaces `m_hosts` while this row may still
        // exist.
        connect(row, &QAbstractButton::clicked, this,
                [this, id = mac.id] { start(selectDiscoveredMac(id), "finding a computer's address"); });
        m_rows->addWidget(row);
    }
    m_searchIndicator->setVisible(m_hosts.isEmpty());
}

void DiscoveredMacList::showError(Failure failure, const QString& message)
{
    m_shownFailure = failure;
    m_errorLabel->setText(message);
    m_errorLabel->setVisible(!message.isEmpty());
}
