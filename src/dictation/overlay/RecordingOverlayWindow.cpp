/*
 * Builds the overlay card and keeps its size, position and clickable area in step with its
 * content. The controller sets texts first and then calls showStage, which picks the picture, the
 * status, the instruction and the buttons from a table. Changes to the layout end in fitHeight,
 * which resizes the card and updates the clickable area. appear puts the card near the middle of
 * the screen, while showAside looks for a place where it covers little, and both show it through
 * showOnTop.
 */
#include "dictation/overlay/RecordingOverlayWindow.h"

#include "base/EnumTable.h"
#include "base/Task.h"
#include "dictation/overlay/AudioLevelView.h"
#include "dictation/overlay/OfferPlace.h"
#include "dictation/overlay/TranscriptionLabel.h"
#include "platform/ClickArea.h"
#include "platform/SessionLock.h"
#include "ui/Animation.h"
#include "ui/controls/Button.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/labels/WaitReason.h"
#include "ui/windows/Placement.h"

#include <QToolButton>
#include <QVBoxLayout>
#include <QWindow>

namespace {

constexpr int windowWidth = 400;
constexpr int pictureSize = Theme::step * 10;
constexpr int cornerRadius = Theme::step * 4;

using Stage = RecordingOverlayWindow::Stage;

// What the header shows in a stage. The texts are translation IDs, which showStage translates each
// time.
struct Look
{
    std::optional<Symbol> symbol; ///< there's a countdown or a spinner instead if it's empty
    const char* status;
    const char* instruction; ///< may be null
};

// Looked up by the numeric value of the stage, so each stage needs an entry.
constexpr auto looks = enumTable<Stage, Look>({
    {Stage::starting, {{}, QT_TRID_NOOP("recording.wait"), QT_TRID_NOOP("recording.starting")}},
    {Stage::listening,
     {Symbol::microphone, QT_TRID_NOOP("recording.listening"), QT_TRID_NOOP("recording.keepHoldingKeys")}},
    {Stage::heard, {Symbol::microphone, QT_TRID_NOOP("recording.heard"), QT_TRID_NOOP("recording.keepHoldingKeys")}},
    {Stage::countdown, {{}, QT_TRID_NOOP("recording.processingIn"), QT_TRID_NOOP("recording.releaseWhenDone")}},
    {Stage::silent, {Symbol::checked, QT_TRID_NOOP("recording.releaseKeysNow"), nullptr}},
    {Stage::unheard, {Symbol::warning, QT_TRID_NOOP("recording.unheard"), nullptr}},
    {Stage::processing, {{}, QT_TRID_NOOP("recording.processing"), QT_TRID_NOOP("recording.aiFormatting")}},
    {Stage::complete, {Symbol::checked, QT_TRID_NOOP("common.done"), nullptr}},
    {Stage::verbatim, {Symbol::warning, QT_TRID_NOOP("recording.verbatim"), nullptr}},
    {Stage::nothingHeard, {Symbol::warning, QT_TRID_NOOP("recording.nothingHeard"), nullptr}},
    {Stage::doubt, {Symbol::clipboard, QT_TRID_NOOP("recording.doubt"), QT_TRID_NOOP("recording.pasteYourself")}},
    {Stage::offer, {Symbol::microphone, QT_TRID_NOOP("recording.offer"), nullptr}},
});

QToolButton* newCancelButton()
{
    auto* button = new QToolButton;
    button->setIcon(icon(Symbol::close, Theme::Color::secondaryText));
    // The button has only an icon, so screen readers need a name for it.
    button->setAccessibleName(qtTrId("common.cancel"));
    // A click must not take the keyboard from the window that the user is working in.
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

} // namespace

RecordingOverlayWindow::RecordingOverlayWindow()
    : DynamicBackgroundView(Theme::Color::popup, cornerRadius),
      m_picture(new DynamicBackgroundView(Theme::Color::accentSoft, pictureSize / 2, this)),
      m_microphone(new SymbolView(Symbol::microphone, 20, Theme::Color::accent)),
      m_symbolView(new SymbolView(Symbol::checked, 20)),
      m_countdown(new Label({}, Theme::Text::title, Label::Tone::accent)),
      m_bounce(new Animation(Animation::Kind::bounce, m_countdown)), m_spinner(new Spinner(24)),
      m_status(new Label({}, Theme::Text::heading)), m_instruction(new Label({}, Theme::Text::caption)),
      m_levelView(new AudioLevelView), m_offerButton(new Button({})), m_cancelButton(newCancelButton()),
      m_note(new Label), m_transcription(new TranscriptionLabel)
{
    // Bypasses the window manager, which would put the overlay below a full-screen window.
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint | Qt::WindowDoesNotAcceptFocus |
                   Qt::BypassWindowManagerHint);
    // Showing the overlay must not activate it, or the user's typing would go to the wrong window.
    setAttribute(Qt::WA_ShowWithoutActivating);
    m_offerButton->setFocusPolicy(Qt::NoFocus);
    connect(m_offerButton, &Button::clicked, this, &RecordingOverlayWindow::offerAccepted);
    connect(m_cancelButton, &QToolButton::clicked, this, &RecordingOverlayWindow::cancelled);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 4, Theme::step * 4, Theme::step * 4, Theme::step * 4);
    column->setSpacing(Theme::step * 3);
    column->addLayout(newHeader());
    for (Label* label : {m_note, m_transcription}) {
        column->addWidget(label);
        // Both are empty at first, and their setters show them once there's text.
        label->hide();
    }
    showStage(Stage::listening); // without any text, the window would have no height
}

QLayout* RecordingOverlayWindow::newHeader()
{
    m_picture->setHasBorder(false);
    m_picture->setFixedSize(pictureSize, pictureSize);
    auto* layers = new QGridLayout(m_picture);
    // All four pictures share one cell. For each stage, showStage makes exactly one of them
    // visible.
    for (QWidget* picture : std::initializer_list<QWidget*>{m_microphone, m_symbolView, m_countdown, m_spinner})
        layers->addWidget(picture, 0, 0, Qt::AlignCenter);
    new Animation(Animation::Kind::pulse, m_microphone);

    auto* column = new QVBoxLayout;
    column->setSpacing(2);
    // Together with the stretch at the end, this keeps the texts centered beside the picture, even
    // if there's no instruction.
    column->addStretch();
    column->addWidget(m_status);
    column->addWidget(m_instruction);
    column->addStretch();

    auto* header = new QHBoxLayout;
    header->setSpacing(Theme::step * 3);
    header->addWidget(m_picture);
    // The texts take all the remaining width, which pushes the level and the buttons to the right
    // edge.
    header->addLayout(column, 1);
    header->addWidget(m_levelView);
    header->addWidget(m_offerButton);
    header->addWidget(m_cancelButton);
    return header;
}

void RecordingOverlayWindow::showStage(Stage stage)
{
    const Look& look = looks[size_t(stage)];
    const bool isChecked = look.symbol == Symbol::checked;
    // The offer also has a microphone as its symbol, but nobody is being recorded then, so it gets
    // the still picture and no level bars.
    const bool isListening = look.symbol == Symbol::microphone && stage != Stage::offer;
    m_picture->setDynamicBackgroundColor(isChecked ? Theme::Color::success.withOpacity(0.12)
                                                   : Theme::Color::accentSoft);
    if (look.symbol)
        m_symbolView->setSymbol(*look.symbol, isChecked                        ? Theme::Color::success
                                              : look.symbol == Symbol::warning ? Theme::Color::warning
                                                                               : Theme::Color::accent);
    m_microphone->setVisible(isListening);
    m_symbolView->setVisible(look.symbol && !isListening);
    m_countdown->setVisible(stage == Stage::countdown);
    m_spinner->setVisible(!look.symbol && stage != Stage::countdown);
    m_levelView->setVisible(isListening);
    // Relies on the order of the enum, where all stages from complete on are messages about a
    // request that has ended.
    m_offerButton->setVisible(stage >= Stage::complete && !m_offerButton->text().isEmpty());
    // A plain "done" closes by itself after a moment and needs no button. This line reads the
    // state of the offer button, so it has to follow the line above. isVisibleTo also works while
    // the window itself is hidden, when isVisible would be false.
    m_cancelButton->setVisible(stage != Stage::complete || m_offerButton->isVisibleTo(this) || hasNote());
    m_status->setText(qtTrId(look.status));
    const QString reason = stage == Stage::unheard      ? m_problem
                           : stage == Stage::processing ? WaitReason::shared().text()
                                                        : QString();
    // A reason replaces the usual instruction. In the stage unheard, which has no instruction, an
    // empty problem leaves the line empty, and it's hidden below.
    m_instruction->setText(reason.isEmpty() && look.instruction ? qtTrId(look.instruction) : reason);
    m_instruction->setVisible(!m_instruction->text().isEmpty());
    fitHeight();
}

void RecordingOverlayWindow::setTranscription(const QString& text)
{
    m_transcription->setText(u'"' + text + u'"');
    // Checks the parameter, because the label's text has quotation marks even if there are no
    // words.
    m_transcription->setVisible(!text.isEmpty());
    fitHeight();
}

void RecordingOverlayWindow::setNote(const QString& note)
{
    m_note->setText(note);
    m_note->setVisible(!note.isEmpty());
    fitHeight();
}

bool RecordingOverlayWindow::hasNote() const
{
    // Checks the text instead of the visibility, so the answer is also right while the window is
    // hidden.
    return !m_note->text().isEmpty();
}

void RecordingOverlayWindow::setCountdown(int seconds)
{
    m_countdown->setText(QString::number(seconds));
    m_bounce->restart();
}

void RecordingOverlayWindow::setLevel(double level)
{
    m_levelView->setLevel(level);
}

// Only stores the text. The button appears or disappears with the next showStage.
void RecordingOverlayWindow::setOffer(const QString& buttonText)
{
    m_offerButton->setText(buttonText);
}

void RecordingOverlayWindow::appear()
{
    // The overlay grows downward from here, so that the text the user is reading doesn't move.
    const QPoint middle = availableGeometryAt(userPosition()).center();
    // Reserves room for a card that has grown, not just for its current height. If the middle is
    // at (960, 540), the area starts at (760, 360) and is 400 wide and 280 high.
    const QRect expandedGeometry(middle.x() - windowWidth / 2, middle.y() - 180, windowWidth, 280);
    move(positionNextToQuestions(*this, expandedGeometry));
    showOnTop();
    // The first call of show creates the native window, so the area can't be set any earlier.
    updateClickableArea();
}

void RecordingOverlayWindow::showOnTop()
{
    // Everyone could read it on top of the lock screen.
    if (SessionLock::shared().isLocked())
        return hide();
    show();
    // Needed even if the card is already visible, because another window may have been raised
    // above it.
    raise();
}

void RecordingOverlayWindow::showAside()
{
    const std::optional<QPoint> place = placeForOffer(*this, availableGeometryAt(userPosition()));
    if (!place)
        return hide();
    // Has to be checked before the card is moved and shown, because both change the answer.
    const bool isNew = !isVisible() || pos() != *place;
    move(*place);
    showOnTop();
    if (!isNew)
        return;
    // The card may have appeared right under the pointer. For half a second, no button area is
    // passed on, so that a click already under way doesn't accept or cancel anything.
    m_ignoresClicks = true;
    updateClickableArea();
    callAfter(500ms, this, [this] {
        m_ignoresClicks = false;
        updateClickableArea();
    });
}

// Used for the clickable area and for hasButtonAt, so both agree on what counts as a button. The
// buttons are direct children of the card, so their geometry is already in its coordinates.
QRegion RecordingOverlayWindow::buttons() const
{
    QRegion region;
    for (const QWidget* button : std::initializer_list<const QWidget*>{m_offerButton, m_cancelButton}) {
        if (button->isVisibleTo(this))
            region += button->geometry();
    }
    return region;
}

void RecordingOverlayWindow::updateClickableArea()
{
    // There's no native window until the card is first shown, but the constructor already gets
    // here through fitHeight.
    if (windowHandle())
        acceptClicksOnlyIn(m_ignoresClicks ? QRegion() : buttons(), *windowHandle());
}

void RecordingOverlayWindow::fitHeight()
{
    // Applies changed texts and visibility right away. Otherwise, the height and the button
    // positions used below could be out of date.
    layout()->activate();
    // The width is fixed, so longer texts wrap and make the card higher.
    setFixedSize(windowWidth, layout()->totalHeightForWidth(windowWidth));
    updateClickableArea();
}
