/*
 * Runs the pairing dialog, whose middle part is swapped as the state changes: preparing, code,
 * paired, expired or failed. renewCode() starts a request, requestCode() awaits the session and
 * shows it, and the signals of the shared pairing handler bring the later outcomes. Each request
 * has its own stop source, so an outdated answer can't replace a newer state. Hiding the dialog
 * cancels both the request and the handler's session.
 */
#include "panel/host/PairingSheetView.h"

#include "base/Error.h"
#include "companion/MobileCompanionController.h"
#include "companion/pairing/CompanionPairingHandler.h"
#include "companion/pairing/CompanionPairingQR.h"
#include "config/Settings.h"
#include "panel/host/SessionDetailsDisclosure.h"
#include "ui/controls/Button.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/windows/QuestionWindow.h"

#include <QGuiApplication>
#include <QScreen>
#include <QVBoxLayout>

namespace {

constexpr int bodyWidth = Theme::step * 93;
constexpr int codeSize = Theme::step * 60;
constexpr int symbolSize = Theme::step * 12;

QWidget* newCode(const CompanionPairingSession& session, qreal pixelRatio)
{
    // Drawn in device pixels and then marked with the ratio, so it keeps its logical size but
    // stays sharp. At a ratio of 2, the image has twice codeSize pixels on each side.
    QImage image = CompanionPairingQR::image(session, int(codeSize * pixelRatio));
    image.setDevicePixelRatio(pixelRatio);
    auto* code = new QLabel;
    code->setAccessibleName(qtTrId("pairing.code"));
    code->setAlignment(Qt::AlignCenter);
    code->setFixedSize(codeSize, codeSize);
    code->setPixmap(QPixmap::fromImage(image));
    return code;
}

QWidget* newCountdown(std::chrono::seconds ttl)
{
    Label* label = new CenteredLabel({}, Theme::Text::caption);
    // The end is fixed once and the rest is computed from it on each tick, so late ticks don't add
    // up. An expired deadline has 0 left, so the count stops there. The countdown is for display:
    // the change to the expired state comes from the handler's signal.
    const auto showRemainingTime = [label, end = QDeadlineTimer(ttl)] {
        // Rounded to the nearest second: 10600 ms give 11 and the normal tone, 10400 ms give 10
        // and the danger tone.
        const int seconds = qRound(double(end.remainingTime()) / 1000);
        label->setText(qtTrId("pairing.expiresIn").arg(seconds));
        label->setTone(seconds > 10 ? Label::Tone::secondary : Label::Tone::danger);
    };
    showRemainingTime();
    // The timer belongs to the label, so it ends when the body with the countdown is replaced.
    auto* timer = new QTimer(label);
    timer->callOnTimeout(label, showRemainingTime);
    timer->start(1s);
    return label;
}

} // namespace

// This isn't a coroutine itself, so the sheet is created and the first code requested right at the
// call. The returned task is the one that waits for the closing.
Task<> PairingSheetView::present(QWidget* parent)
{
    auto* sheet = new PairingSheetView(parent);
    sheet->renewCode();
    return showUntilClosed(sheet, {});
}

PairingSheetView::PairingSheetView(QWidget* parent)
    : QDialog(parent->window()), m_column(new QVBoxLayout(this)), m_body(new QWidget),
      m_closeButton(new Button(qtTrId("common.cancel")))
{
    setWindowTitle(QGuiApplication::applicationDisplayName());
    // Keeps the dialog at the size its content asks for, so it grows and shrinks when the body is
    // swapped.
    m_column->setSizeConstraint(QLayout::SetFixedSize);
    m_column->setSpacing(Theme::step * 4);
    m_column->addWidget(new CenteredLabel(qtTrId("pairing.title"), Theme::Text::title));
    m_column->addWidget(m_body);
    m_column->addWidget(m_closeButton, 0, Qt::AlignTrailing);
    // In a dialog, Enter can press an auto-default button. This one would close the sheet and
    // cancel the code.
    m_closeButton->setAutoDefault(false);
    connect(m_closeButton, &Button::clicked, this, &QDialog::reject);

    const CompanionPairingHandler* handler = &CompanionPairingHandler::shared();
    // The handler is shared and outlives the sheet. With the sheet as the context object, Qt drops
    // these connections when it's deleted.
    connect(handler, &CompanionPairingHandler::pairingDidComplete, this,
            [this](const PairedDevice& device) { showPairedDevice(device.name); });
    connect(handler, &CompanionPairingHandler::pairingDidFail, this,
            [this] { showFailure(qtTrId("pairing.notStored")); });
    connect(handler, &CompanionPairingHandler::pairingDidExpire, this, &PairingSheetView::showExpired);
    // The code contains the port and the mode, so it has to change with them. While the host is off, it's useless.
    connect(&Settings::shared(), &Settings::mobileCompanionSettingsChanged, this, [this] {
        if (isVisible())
            renewCode();
    });
}

void PairingSheetView::hideEvent(QHideEvent* event)
{
    if (!event->spontaneous()) // spontaneous means that the user has only switched to another workspace
        cancelCode();
}

/// The sheet grows downward, so move it up if it would leave the screen.
void PairingSheetView::resizeEvent(QResizeEvent*)
{
    // If the frame ends at 1100 and the usable area at 1080, the excess is 20 and the sheet moves
    // up by 20. Zero or less means that it fits.
    const int excess = frameGeometry().bottom() - screen()->availableGeometry().bottom();
    if (isVisible() && excess > 0)
        move(x(), y() - excess);
}

void PairingSheetView::renewCode()
{
    // This has to come first: it also puts a fresh stop source in place, and the token passed
    // below must come from that one. A token from the old source would already be stopped.
    cancelCode();
    showBody({new Spinner(Theme::step * 6), new CenteredLabel(qtTrId("pairing.preparing"))});
    start(requestCode(m_codeRequest.get_token()), "creating a pairing code");
}

Task<> PairingSheetView::requestCode(std::stop_token stop)
{
    const QPointer self = this;
    try {
        const CompanionPairingSession session = co_await MobileCompanionController::shared().beginPairingSession(stop);
        // There are two reasons to drop the result: the sheet is gone, or this request was
        // cancelled or replaced while it was waiting. Without the second check, a late answer
        // would cover the newer state.
        if (self && !stop.stop_requested())
            showCode(session);
    } catch (const Error& error) {
        if (self && !stop.stop_requested())
            showFailure(error.message());
    }
}

void PairingSheetView::cancelCode()
{
    // A stop source can't be reset after a stop, so the old one is swapped for a new one and then
    // stopped. Calling this with no request running does no harm.
    std::exchange(m_codeRequest, {}).request_stop();
    CompanionPairingHandler::shared().cancelSession();
}

void PairingSheetView::showCode(const CompanionPairingSession& session)
{
    showBody({newCode(session, devicePixelRatioF()), new CenteredLabel(qtTrId("pairing.scan")),
              newCountdown(session.ttl), new SessionDetailsDisclosure(session)});
}

void PairingSheetView::showPairedDevice(const QString& name)
{
    // The name comes from the device and may have any length. It's put on one line and cut to the
    // width of the code before it goes into the sentence.
    const QString shortName =
        QFontMetrics(Theme::font(Theme::Text::heading)).elidedText(name.simplified(), Qt::ElideRight, codeSize);
    showBody({new SymbolView(Symbol::success, symbolSize, Theme::Color::success),
              new CenteredLabel(qtTrId("pairing.paired").arg(shortName), Theme::Text::heading)});
    m_closeButton->setText(qtTrId("common.done"));
    // The sheet closes by itself after a moment. The button, now labelled as done, closes it
    // sooner.
    callAfter(1200ms, this, [this] { accept(); });
}

void PairingSheetView::showExpired()
{
    auto* newCodeButton = new Button(qtTrId("pairing.generate"), Button::Kind::primary);
    // Leads back to the preparing state in the same sheet, so the sheet stays open from one code
    // to the next.
    connect(newCodeButton, &Button::clicked, this, &PairingSheetView::renewCode);
    showBody({new SymbolView(Symbol::expired, symbolSize, Theme::Color::warning),
              new CenteredLabel(qtTrId("pairing.expired")), newCodeButton});
    newCodeButton->setFocus();
}

void PairingSheetView::showFailure(const QString& message)
{
    showBody({new SymbolView(Symbol::failure, symbolSize, Theme::Color::danger),
              new CenteredLabel(qtTrId("pairing.failed"), Theme::Text::heading),
              new CenteredLabel(message, Theme::Text::caption)});
}

void PairingSheetView::showBody(const QList<QWidget*>& parts)
{
    auto* body = new QWidget;
    body->setFixedWidth(bodyWidth);
    auto* column = new QVBoxLayout(body);
    for (QWidget* part : parts) {
        // Text and the details get the whole width, so that they can wrap and align within it.
        // Other parts keep their own size and are centred. The code is a plain QLabel, not a
        // Label, so it belongs to the second group.
        const bool fillsWidth = qobject_cast<Label*>(part) || qobject_cast<SessionDetailsDisclosure*>(part);
        column->addWidget(part, 0, fillsWidth ? Qt::Alignment() : Qt::AlignHCenter);
    }
    // replaceWidget() hands back the old layout item, which the caller must delete. The old widget
    // itself isn't deleted and stays a child of the sheet, so it's hidden and disposed of
    // separately.
    delete m_column->replaceWidget(m_body, body);
    m_body->hide();
    std::exchange(m_body, body)->deleteLater(); // one of its buttons may have triggered this
    body->show();
}
