/*
 * Builds a fixed-size dialog that has one page for each phase in a stacked widget, and moves
 * between the pages with setPhase. A scanned code, a pasted text and the submitted form all end in
 * kickOffPairing, which shows the verifying page, waits for the pairing, and then shows success or
 * failure. Camera errors reach the same failure page through showFailure. The constructor has to
 * fill the map of pages before the first setPhase, which looks a phase up without checking that
 * it's there.
 */
#include "remote/window/RemoteHostPairingSheet.h"

#include "remote/PairedHostPairing.h"
#include "remote/PairedHostStore.h"
#include "remote/window/DiscoveredMacList.h"
#include "remote/window/ManualPairingForm.h"
#include "remote/window/RemoteHostQRScannerView.h"
#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/layout/Arrangement.h"
#include "ui/layout/Divider.h"
#include "ui/layout/ScrollView.h"
#include "ui/windows/QuestionWindow.h"

#include <QGuiApplication>
#include <QStackedWidget>
#include <QVBoxLayout>

using Arrangement::stretch;

namespace {

constexpr QMargins margins = QMargins(5, 5, 5, 5) * Theme::step;
constexpr int symbolSize = Theme::step * 12;
constexpr int spacing = Theme::step * 3;

QWidget* page(const QList<QWidget*>& parts)
{
    return Arrangement::column(parts, spacing, margins);
}

QWidget* row(const QList<QWidget*>& parts)
{
    return Arrangement::row(parts, spacing);
}

// The stretches on both sides take up the spare width, so the part stays in the middle instead of
// being widened with the column.
QWidget* centeredPart(QWidget* part)
{
    return row({stretch, part, stretch});
}

} // namespace

// Each call creates a new sheet, so it starts at the picking page with empty fields.
Task<> RemoteHostPairingSheet::present(QWidget* parent)
{
    return showUntilClosed(new RemoteHostPairingSheet(parent), {});
}

// `parent` must not be null. The sheet belongs to the window that contains it, not to the widget
// itself.
RemoteHostPairingSheet::RemoteHostPairingSheet(QWidget* parent)
    : QDialog(parent->window()), m_pages(new QStackedWidget),
      m_pairedNameLabel(new CenteredLabel({}, Theme::Text::heading)),
      m_failureLabel(new CenteredLabel({}, Theme::Text::caption))
{
    setWindowTitle(QGuiApplication::applicationDisplayName());
    setFixedSize(Theme::step * 110, Theme::step * 130);
    auto* title = new Label(qtTrId("remote.pair"), Theme::Text::title);
    title->setWordWrap(false);
    auto* column = new QVBoxLayout(this);
    // No margins here, so that the divider reaches both edges. The header row and the pages bring
    // their own.
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(Arrangement::row({title, stretch, newCancelButton()}, spacing, margins));
    column->addWidget(new Divider);
    column->addWidget(m_pages, 1);

    QWidget* verifying = page({stretch, centeredPart(new Spinner(Theme::step * 6)),
                               new CenteredLabel(qtTrId("remote.sheet.connecting")), stretch});
    // Needs an entry for every phase: operator[] in setPhase would insert a null page for a
    // missing one.
    m_phasePages = {{Phase::picking, newPickerPage()},
                    {Phase::scanning, newScannerPage()},
                    {Phase::discovering, newDiscoveryPage()},
                    {Phase::manual, newJsonPage()},
                    {Phase::verifying, verifying},
                    {Phase::success, newSuccessPage()},
                    {Phase::failure, newFailurePage()}};
    for (QWidget* page : std::as_const(m_phasePages))
        m_pages->addWidget(page);
    setPhase(Phase::picking);
    // Has to come after the pages are added, because findChildren reaches only widgets that
    // already belong to the sheet.
    for (auto* button : findChildren<Button*>())
        button->setAutoDefault(false); // Enter in a field must not cancel
    m_pages->setFocus();
}

// The three buttons only change the phase. Nothing is scanned or paired until the user goes on
// from there.
QWidget* RemoteHostPairingSheet::newPickerPage()
{
    const auto newMethodButton = [this](Phase phase, Symbol symbol, const QString& text) {
        Button* button = newButtonTo(phase, text);
        button->setIcon(icon(symbol));
        button->setFixedHeight(Theme::step * 10);
        return button;
    };
    Button* scan = newMethodButton(Phase::scanning, Symbol::scanCode, qtTrId("remote.sheet.scan"));
    scan->setKind(Button::Kind::primary);
    Label* introduction = new CenteredLabel(qtTrId("remote.sheet.introduction"));
    introduction->setContentsMargins(0, 0, 0, Theme::step * 3);
    return page({stretch, introduction, scan,
                 newMethodButton(Phase::discovering, Symbol::wireless, qtTrId("remote.sheet.discover")),
                 newMethodButton(Phase::manual, Symbol::clipboard, qtTrId("remote.sheet.paste")), stretch});
}

// Nothing here turns the camera on or off. The scanner does that when it's shown or hidden, so
// changing the phase is enough.
QWidget* RemoteHostPairingSheet::newScannerPage()
{
    auto* scanner = new RemoteHostQRScannerView;
    connect(scanner, &RemoteHostQRScannerView::scanned, this, &RemoteHostPairingSheet::handleScannedPayload);
    // Queued, because a camera can fail while the page is still being shown.
    connect(scanner, &RemoteHostQRScannerView::failed, this, &RemoteHostPairingSheet::showFailure,
            Qt::QueuedConnection);
    return page({scanner, new CenteredLabel(qtTrId("remote.sheet.pointAtCode"), Theme::Text::caption), stretch,
                 row({newButtonTo(Phase::picking, qtTrId("remote.sheet.back")), stretch})});
}

QWidget* RemoteHostPairingSheet::newDiscoveryPage()
{
    auto* list = new DiscoveredMacList;
    auto* form = new ManualPairingForm;
    // Choosing a computer in the list only fills in the form's address. The pairing starts when
    // the form is submitted.
    connect(list, &DiscoveredMacList::resolved, form, &ManualPairingForm::setAddress);
    // The form is read inside the try block of kickOffPairing, so an Error about its contents ends
    // up on the failure page.
    connect(form, &ManualPairingForm::submitted, this,
            [this, form] { start(kickOffPairing([form] { return form->payload(); }), "pairing"); });

    // The sheet's height is fixed, so the list and the form have to scroll if they need more room.
    auto* area = new ScrollView;
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(page(
        {list, new Divider, form, row({newButtonTo(Phase::picking, qtTrId("remote.sheet.back")), stretch}), stretch}));
    return area;
}

QWidget* RemoteHostPairingSheet::newJsonPage()
{
    auto* editor = new PasteableTextView;
    editor->setAccessibleName(qtTrId("pairing.json"));
    editor->setFont(Theme::font(Theme::Text::monospaced));
    auto* pair = new Button(qtTrId("remote.sheet.pair"), Button::Kind::primary);
    // The editor starts empty and textChanged hasn't been emitted yet, so the first state is set
    // by hand.
    pair->setEnabled(false);
    // Spaces and line breaks alone don't count as a code, in line with the trimming in
    // handleScannedPayload.
    connect(editor, &QPlainTextEdit::textChanged, pair,
            [editor, pair] { pair->setEnabled(!editor->toPlainText().trimmed().isEmpty()); });
    connect(pair, &Button::clicked, this, [this, editor] { handleScannedPayload(editor->toPlainText()); });
    return page({new Label(qtTrId("remote.sheet.pasteExplanation"), Theme::Text::caption), editor,
                 row({newButtonTo(Phase::picking, qtTrId("remote.sheet.back")), stretch, pair})});
}

QWidget* RemoteHostPairingSheet::newSuccessPage()
{
    auto* done = new Button(qtTrId("common.done"), Button::Kind::primary);
    connect(done, &Button::clicked, this, &QDialog::accept);
    auto* next = new CenteredLabel(qtTrId("remote.sheet.pickAModel"), Theme::Text::caption);
    // `next` is also the context of the connection, which therefore ends with the label. The hint
    // is shown while a host has no model, and hidden if there's no host or the model is known.
    connect(&PairedHostStore::shared(), &PairedHostStore::remoteHostDidChange, next, [next] {
        const std::optional<PairedHost>& host = PairedHostStore::shared().current();
        next->setVisible(host && host->model.isEmpty()); // a single model is selected automatically
    });
    return page({stretch, centeredPart(new SymbolView(Symbol::success, symbolSize, Theme::Color::success)),
                 m_pairedNameLabel, next, centeredPart(done), stretch});
}

QWidget* RemoteHostPairingSheet::newFailurePage()
{
    return page(
        {stretch, centeredPart(new SymbolView(Symbol::failure, symbolSize, Theme::Color::danger)),
         new CenteredLabel(qtTrId("pairing.failed"), Theme::Text::heading), m_failureLabel,
         row({stretch, newButtonTo(Phase::picking, qtTrId("remote.sheet.startOver")), newCancelButton(), stretch}),
         stretch});
}

// The page is looked up when the button is clicked, not when it's made. That's why pages can have
// buttons to phases that aren't in the map yet.
Button* RemoteHostPairingSheet::newButtonTo(Phase phase, const QString& text)
{
    auto* button = new Button(text);
    connect(button, &Button::clicked, this, [this, phase] { setPhase(phase); });
    return button;
}

Button* RemoteHostPairingSheet::newCancelButton()
{
    auto* button = new Button(qtTrId("common.cancel"));
    connect(button, &Button::clicked, this, &QDialog::reject);
    return button;
}

void RemoteHostPairingSheet::setPhase(Phase phase)
{
    // The page is switched first, so that the field below is already visible when it gets the
    // focus.
    m_pages->setCurrentWidget(m_phasePages[phase]);
    // After a failure, the field still has the old code. Select it, so that a new code replaces it.
    if (phase == Phase::manual) {
        auto* const code = m_phasePages[phase]->findChild<PasteableTextView*>();
        code->setFocus();
        code->selectAll();
    } else if (phase == Phase::discovering) {
        // The form is inside a scroll view, but findChild searches all levels below the page.
        m_phasePages[phase]->findChild<ManualPairingForm*>()->selectToken();
    }
}

void RemoteHostPairingSheet::showFailure(const QString& message)
{
    // The sheet can't grow wider, so a long word such as an address needs places where it can
    // wrap.
    m_failureLabel->setText(withBreaksInLongWords(message));
    setPhase(Phase::failure);
}

void RemoteHostPairingSheet::handleScannedPayload(const QString& text)
{
    // The lambda has its own copy of the text, because it's called from the coroutine and must not
    // depend on the caller's string. Parsing there also turns an unreadable code into an ordinary
    // pairing failure.
    start(kickOffPairing([text] { return PairedHostPairing::parseQR(text.trimmed()); }), "pairing");
}

Task<> RemoteHostPairingSheet::kickOffPairing(std::function<PairedHostPairingPayload()> readPayload)
{
    // The sheet can be closed and deleted during the pairing. After the co_await, members may be
    // used only if this pointer is still set.
    const QPointer self = this;
    setPhase(Phase::verifying);
    try {
        // readPayload runs after the verifying page has been set and before the pairing begins. If
        // it throws, the sheet goes straight on to the failure page.
        const PairedHost host = co_await PairedHostPairing::performPairing(readPayload());
        if (self) {
            m_pairedNameLabel->setText(qtTrId("remote.pairedWith").arg(withBreaksInLongWords(host.hostName)));
            setPhase(Phase::success);
        }
    } catch (const Error& error) {
        if (self)
            showFailure(error.message());
    }
}
