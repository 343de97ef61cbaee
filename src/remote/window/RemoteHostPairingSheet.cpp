#include "remote/window/RemoteHostPairingSheet.h"

#include "remote/PairedHostPairing.h"
#include "remote/window/DiscoveredMacList.h"
#include "remote/window/ManualPairingForm.h"
#include "remote/window/RemoteHostQRScannerView.h"
#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/windows/QuestionWindow.h"

#include <QGuiApplication>
#include <QScrollArea>
#include <QStackedWidget>
#include <QVBoxLayout>

namespace {

constexpr int margin = Theme::step * 5;
constexpr int symbolSize = Theme::step * 12;
constexpr QWidget* stretch = nullptr;

template <typename Layout> QWidget* arranged(const QList<QWidget*>& parts, int inset)
{
    auto* whole = new QWidget;
    auto* layout = new Layout(whole);
    layout->setContentsMargins(inset, inset, inset, inset);
    layout->setSpacing(Theme::step * 3);
    for (QWidget* part : parts)
        part == stretch ? layout->addStretch() : layout->addWidget(part);
    return whole;
}

QWidget* page(const QList<QWidget*>& parts)
{
    return arranged<QVBoxLayout>(parts, margin);
}

QWidget* row(const QList<QWidget*>& parts)
{
    return arranged<QHBoxLayout>(parts, 0);
}

QWidget* inTheMiddle(QWidget* part)
{
    return row({stretch, part, stretch});
}

Label* centered(const QString& text, Theme::Text size = Theme::Text::body)
{
    auto* label = new Label(text, size);
    label->setAlignment(Qt::AlignCenter);
    return label;
}

QWidget* divider()
{
    auto* line = new DynamicBackgroundView(Theme::Color::hairline, 0);
    line->setHasBorder(false);
    line->setFixedHeight(1);
    return line;
}

} // namespace

Task<> RemoteHostPairingSheet::present(QWidget* parent)
{
    return showUntilClosed(new RemoteHostPairingSheet(parent), {});
}

RemoteHostPairingSheet::RemoteHostPairingSheet(QWidget* parent)
    : QDialog(parent->window()), m_pages(new QStackedWidget), m_pairedName(centered({}, Theme::Text::heading)),
      m_failure(centered({}, Theme::Text::caption))
{
    setWindowTitle(QGuiApplication::applicationDisplayName());
    setFixedSize(Theme::step * 110, Theme::step * 130);
    auto* title = new Label(qtTrId("remote.pair"), Theme::Text::title);
    title->setWordWrap(false);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(arranged<QHBoxLayout>({title, stretch, newCancelButton()}, margin));
    column->addWidget(divider());
    column->addWidget(m_pages, 1);

    QWidget* verifying = page(
        {stretch, inTheMiddle(new Spinner(Theme::step * 6)), centered(qtTrId("remote.sheet.connecting")), stretch});
    for (QWidget* page : {newPickerPage(), newScannerPage(), newDiscoveryPage(), newJsonPage(), verifying,
                          newSuccessPage(), newFailurePage()})
        m_pages->addWidget(page);
    for (auto* button : findChildren<Button*>())
        button->setAutoDefault(false); // Return in a field must not cancel
    m_pages->setFocus();
}

QWidget* RemoteHostPairingSheet::newPickerPage()
{
    const auto road = [this](Phase phase, Symbol symbol, const QString& text) {
        Button* button = newButtonTo(phase, text);
        button->setIcon(icon(symbol));
        button->setFixedHeight(Theme::step * 10);
        return button;
    };
    Button* scan = road(Phase::scanning, Symbol::scanCode, qtTrId("remote.sheet.scan"));
    scan->setKind(Button::Kind::primary);
    Label* introduction = centered(qtTrId("remote.sheet.introduction"));
    introduction->setContentsMargins(0, 0, 0, Theme::step * 3);
    return page({stretch, introduction, scan,
                 road(Phase::discovering, Symbol::wireless, qtTrId("remote.sheet.discover")),
                 road(Phase::manual, Symbol::clipboard, qtTrId("remote.sheet.paste")), stretch});
}

QWidget* RemoteHostPairingSheet::newScannerPage()
{
    auto* scanner = new RemoteHostQRScannerView;
    connect(scanner, &RemoteHostQRScannerView::scanned, this, &RemoteHostPairingSheet::handleScannedPayload);
    // Queued, since a camera can fail while the page is still being shown.
    connect(scanner, &RemoteHostQRScannerView::failed, this, &RemoteHostPairingSheet::showFailure,
            Qt::QueuedConnection);
    return page({scanner, centered(qtTrId("remote.sheet.pointAtCode"), Theme::Text::caption), stretch,
                 row({newButtonTo(Phase::picking, qtTrId("remote.sheet.back")), stretch})});
}

QWidget* RemoteHostPairingSheet::newDiscoveryPage()
{
    auto* list = new DiscoveredMacList;
    auto* form = new ManualPairingForm;
    connect(list, &DiscoveredMacList::resolved, form, &ManualPairingForm::setAddress);
    connect(form, &ManualPairingForm::submitted, this,
            [this, form] { start(kickOffPairing([form] { return form->payload(); }), "pairing"); });

    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setWidgetResizable(true);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(page(
        {list, divider(), form, row({newButtonTo(Phase::picking, qtTrId("remote.sheet.back")), stretch}), stretch}));
    return area;
}

QWidget* RemoteHostPairingSheet::newJsonPage()
{
    auto* editor = new PasteableTextView;
    editor->setAccessibleName(qtTrId("pairing.json"));
    editor->setFont(Theme::font(Theme::Text::monospaced));
    auto* pair = new Button(qtTrId("remote.sheet.pair"), Button::Kind::primary);
    pair->setEnabled(false);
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
    return page({stretch, inTheMiddle(new SymbolView(Symbol::success, symbolSize, Theme::Color::success)), m_pairedName,
                 centered(qtTrId("remote.sheet.pickAModel"), Theme::Text::caption), inTheMiddle(done), stretch});
}

QWidget* RemoteHostPairingSheet::newFailurePage()
{
    return page(
        {stretch, inTheMiddle(new SymbolView(Symbol::failure, symbolSize, Theme::Color::danger)),
         centered(qtTrId("pairing.failed"), Theme::Text::heading), m_failure,
         row({stretch, newButtonTo(Phase::picking, qtTrId("remote.sheet.startOver")), newCancelButton(), stretch}),
         stretch});
}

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
    m_pages->setCurrentIndex(int(phase));
}

void RemoteHostPairingSheet::showFailure(const QString& message)
{
    m_failure->setText(withBreaksInLongWords(message));
    setPhase(Phase::failure);
}

void RemoteHostPairingSheet::handleScannedPayload(const QString& text)
{
    start(kickOffPairing([text] { return PairedHostPairing::parseQR(text.trimmed()); }), "pairing");
}

Task<> RemoteHostPairingSheet::kickOffPairing(std::function<PairedHostPairingPayload()> readPayload)
{
    const QPointer self = this;
    setPhase(Phase::verifying);
    try {
        const PairedHost host = co_await PairedHostPairing::performPairing(readPayload());
        if (self) {
            m_pairedName->setText(qtTrId("remote.pairedWith").arg(withBreaksInLongWords(host.hostName)));
            setPhase(Phase::success);
        }
    } catch (const Error& error) {
        if (self)
            showFailure(error.message());
    }
}
