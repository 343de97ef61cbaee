/*
 * Shows a panel that has two states: the user types a command, and then the panel displays it with
 * a spinner while it's carried out. `setProcessing` switches everything that differs between them.
 * The Return key and the submit button both lead to `submit`, which changes the state before it
 * emits `submitted`. `showWindow` goes back to the first state and fills the field from the stored
 * draft.
 */
#include "dictation/typed/TextInputWindow.h"

#include "dictation/PasteManager.h"
#include "dictation/typed/DraftField.h"
#include "ui/Animation.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/labels/WaitingLabel.h"
#include "ui/layout/Arrangement.h"
#include "ui/windows/Placement.h"

#include <QBoxLayout>
#include <QHideEvent>
#include <QStackedWidget>

using namespace Qt::StringLiterals;

namespace {
constexpr int step = Theme::step;
constexpr int contentWidth = step * 104;
} // namespace

TextInputWindow::TextInputWindow()
    : FloatingPanel(step * 5), m_keyboardSymbol(new SymbolView(Symbol::keyboard, step * 8, Theme::Color::iconTint)),
      m_spinner(new Spinner(step * 7)), m_title(new Label({}, Theme::Text::title)),
      m_context(new Label({}, Theme::Text::caption)), m_command(new Label),
      m_status(new WaitingLabel({20s, 45s, 90s}, Theme::Text::caption)),
      m_field(new DraftField(UnfinishedTexts::Panel::request)), m_pages(new QStackedWidget)
{
    setWindowTitle(qtTrId("textInput.title"));
    auto* column = new QVBoxLayout(this);
    // The panel always takes the size its layout asks for, so it follows when `showContext` hides
    // or shows a label, and can't be resized by hand.
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->setContentsMargins(step * 8, step * 6, step * 8, step * 6);
    column->addWidget(newSymbol(), 0, Qt::AlignHCenter);
    for (Label* label : {m_title, m_context, m_command, static_cast<Label*>(m_status)}) {
        label->setAlignment(Qt::AlignCenter);
        label->setFixedWidth(contentWidth);
    }
    column->addWidget(m_title);
    column->addWidget(m_pages);
    // The order of the pages matters, because `setProcessing` uses its flag as the index: false is
    // 0, the input, and true is 1, the command.
    m_pages->addWidget(newInput());
    m_pages->addWidget(Arrangement::column({m_command, m_status, Arrangement::stretch}, step * 2));
    new Animation(Animation::Kind::fade, m_command);

    auto* close = new IconButton(Symbol::close, qtTrId("common.cancel"));
    connect(close, &IconButton::clicked, this, &TextInputWindow::cancel);
    close->setParent(this);
    close->adjustSize(); // no layout does this for the button
    // The content and its side margins are 104 + 2 * 8 = 120 steps wide. The button's right edge
    // is at 104 + 13 = 117, so it's 3 steps from the side, as it is from the top.
    close->move(contentWidth + step * 13 - close->sizeHint().width(), step * 3);
    m_closeButton = close;
}

// The keyboard symbol and the spinner share one layout. `setProcessing` shows just one of them,
// and as a hidden widget takes no room, the other is centered.
QWidget* TextInputWindow::newSymbol()
{
    auto* circle = new DynamicBackgroundView(Theme::Color::card, step * 8, this);
    circle->setFixedSize(step * 16, step * 16);
    auto* inside = new QHBoxLayout(circle);
    inside->addWidget(m_keyboardSymbol, 0, Qt::AlignCenter);
    inside->addWidget(m_spinner, 0, Qt::AlignCenter);
    return circle;
}

QWidget* TextInputWindow::newInput()
{
    m_field->setPlaceholderText(qtTrId("textInput.placeholder"));
    m_field->setAccessibleName(qtTrId("textInput.title"));
    auto* cancelButton = new Button(qtTrId("common.cancel"));
    auto* submitButton = new Button(qtTrId("common.submit"), Button::Kind::primary);
    connect(m_field, &QLineEdit::returnPressed, this, &TextInputWindow::submit);
    connect(submitButton, &Button::clicked, this, &TextInputWindow::submit);
    connect(cancelButton, &Button::clicked, this, &TextInputWindow::cancel);

    QWidget* const buttons =
        Arrangement::row({Arrangement::stretch, cancelButton, submitButton, Arrangement::stretch}, step * 2);
    return Arrangement::column({m_context, m_field, buttons}, step * 4);
}

void TextInputWindow::showWindow(const std::optional<Application>& target, bool hasSelectedText)
{
    setProcessing(false);
    showContext(target, hasSelectedText);
    // The context label may just have appeared or gone. Qt would update the layout later, and
    // `rect()` would still have the old size when the position is calculated from it.
    layout()->activate();
    const QRect room = availableGeometryAt(userPosition());
    // Centers the panel, and then moves it up by 25 steps. On a low screen, that could put its top
    // above the available area, so the top of that area is the limit.
    const QPoint place = room.center() - rect().center() - QPoint(0, step * 25);
    open({place.x(), qMax(place.y(), room.top())}, target);
    m_field->resume();
}

// Can be called again while the panel is open, as the selected text may be found only after that.
// With nothing to say, the label is hidden and leaves no gap.
void TextInputWindow::showContext(const std::optional<Application>& target, bool hasSelectedText)
{
    QStringList parts;
    if (target && !target->name.isEmpty())
        parts << qtTrId("textInput.appContext").arg(target->name);
    if (hasSelectedText)
        parts << qtTrId("textInput.textSelected");
    if (PasteManager::shared().isAnswering())
        parts << qtTrId("textInput.next");
    m_context->setText(parts.join(u" | "_s));
    m_context->setVisible(!parts.isEmpty());
}

QString TextInputWindow::command() const
{
    return m_field->text().trimmed();
}

QString TextInputWindow::typed() const
{
    return isWorking() ? QString() : m_field->typed();
}

void TextInputWindow::cancel()
{
    // Emptying the field also removes the stored draft, because `DraftField` passes on each
    // change. The next panel then starts empty.
    if (!isWorking()) // otherwise, the user may be typing the next command in another panel
        m_field->clear();
    FloatingPanel::cancel();
}

void TextInputWindow::submit()
{
    if (command().isEmpty())
        return;
    // There's room for two lines, and the first one may break early.
    const QString shown =
        m_command->fontMetrics().elidedText(command().simplified(), Qt::ElideRight, contentWidth * 3 / 2);
    // The command gets 104 * 3 / 2 = 156 of the 208 steps in two lines, and an ellipsis replaces
    // the rest. Only the label is shortened: `command` still returns the whole text.
    m_command->setText(u"\"%1\""_s.arg(shown));
    setFocus(); // or the close button would have the focus, and the space bar would cancel the command
    setProcessing(true);
    m_status->start();
    // Comes last, so receivers find the panel working already, and `typed` no longer returns the
    // submitted words.
    Q_EMIT submitted();
}

void TextInputWindow::setProcessing(bool isProcessing)
{
    setWorking(isProcessing);
    m_title->setText(isProcessing ? qtTrId("recording.processing") : qtTrId("textInput.title"));
    m_keyboardSymbol->setVisible(!isProcessing);
    m_pages->setCurrentIndex(isProcessing);
    m_spinner->setVisible(isProcessing);
    m_closeButton->setVisible(isProcessing);
}

// `submit` starts the waiting label, and this stops it when the program hides the panel. Qt calls
// an event spontaneous if it comes from the window system.
void TextInputWindow::hideEvent(QHideEvent* event)
{
    // Don't stop if the user only switches to another desktop.
    if (!event->spontaneous())
        m_status->stop();
}
