/*
 * Stacks a view for a locked keyring, one for no pairing and one for the paired host, and shows or
 * hides them by the state of PairedHostStore. Showing the panel asks the store to load, and the
 * store's change signal runs showState again.
 */
#include "remote/window/RemoteHostProviderPanel.h"

#include "remote/PairedHostStore.h"
#include "remote/window/PairedHostView.h"
#include "remote/window/RemoteHostPairingSheet.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/Symbol.h"

#include <QHBoxLayout>
#include <QVBoxLayout>

RemoteHostProviderPanel::RemoteHostProviderPanel()
    : m_lockedView(new QWidget), m_emptyView(new QWidget), m_pairedView(new PairedHostView)
{
    auto* tryAgain = new Button(qtTrId("common.tryAgain"));
    // This only starts the unlocking. The warning stays until showState runs again and finds
    // another state.
    connect(tryAgain, &Button::clicked, this,
            [] { start(KeychainManager::shared().unlock(), "unlocking the keyring"); });
    auto* locked = new QHBoxLayout(m_lockedView);
    locked->addWidget(new Label(qtTrId("remote.keyringLocked"), Theme::Text::body, Label::Tone::warning), 1);
    locked->addWidget(tryAgain);

    auto* pair = new Button(qtTrId("remote.pair"), Button::Kind::primary);
    pair->setIcon(icon(Symbol::scanCode));
    connect(pair, &Button::clicked, this, [this] { start(RemoteHostPairingSheet::present(this), "pairing"); });

    auto* empty = new QVBoxLayout(m_emptyView);
    empty->addWidget(new Label(qtTrId("remote.panel.empty")));
    empty->addWidget(new Label(qtTrId("remote.panel.explanation"), Theme::Text::caption));
    empty->addWidget(pair, 0, Qt::AlignLeading);

    auto* column = new QVBoxLayout(this);
    for (QWidget* view : std::initializer_list<QWidget*>{m_lockedView, m_emptyView, m_pairedView})
        column->addWidget(view);
    connect(&PairedHostStore::shared(), &PairedHostStore::remoteHostDidChange, this,
            &RemoteHostProviderPanel::showState);
    // The signal reports later changes only, so the present state has to be applied once here.
    showState();
}

void RemoteHostProviderPanel::showEvent(QShowEvent*)
{
    start(PairedHostStore::shared().ensureLoaded(), "reading the pairing");
}

void RemoteHostProviderPanel::showState()
{
    const PairedHostStore& store = PairedHostStore::shared();
    m_lockedView->setVisible(store.state() == PairedHostStore::State::locked);
    // In a state other than locked and read, both views stay hidden, so the panel doesn't offer to
    // pair before it knows whether there's a host.
    m_emptyView->setVisible(store.state() == PairedHostStore::State::read && !store.current());
    m_pairedView->setHost(store.current());
}
