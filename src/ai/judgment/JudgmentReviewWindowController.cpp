/*
 * Builds a dialog that shows an answer's request beside its text, under the judge's verdict and
 * reasoning. `present` and `inform` both create the window and await `answer`, but only `present`
 * passes a choice back. The constructor assembles the header, the two text panes and a row of
 * buttons, and `Purpose` decides whether these are the four choices or a single OK. The panes and
 * the buttons share `m_answerField`: its document's modified flag controls which buttons are
 * offered, and `editedAnswer` reads its text when the user accepts an edited version.
 */
#include "ai/judgment/JudgmentReviewWindowController.h"

#include "ui/controls/Button.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QTextEdit>
#include <QVBoxLayout>

namespace {

/// The judge's reasoning. The field is as tall as the text, up to a limit, and then scrolls.
class Reasoning : public QTextEdit
{
public:
    // Turns off the frame, the background and the document's margin, so that the text looks like a
    // label in line with the title above it, but can still be selected and scrolled.
    explicit Reasoning(const QString& text)
    {
        setPlainText(text);
        setReadOnly(true);
        setFrameShape(NoFrame);
        viewport()->setAutoFillBackground(false);
        document()->setDocumentMargin(0);

        QSizePolicy policy(QSizePolicy::Expanding, QSizePolicy::Preferred);
        // Without this flag, the layout would never call `heightForWidth`, and the field wouldn't
        // follow the length of its text.
        policy.setHeightForWidth(true);
        setSizePolicy(policy);
    }

    // Measures a copy, because setting the text width on the visible document would wrap it anew
    // while the layout is only trying out sizes. Rounding up avoids a height that is a fraction
    // too small and would make the text scroll. Beyond 30 steps, the height stays the same.
    int heightForWidth(int width) const override
    {
        const std::unique_ptr<QTextDocument> copy(document()->clone());
        copy->setTextWidth(width);
        return std::min(int(std::ceil(copy->size().height())), Theme::step * 30);
    }
    QSize sizeHint() const override { return {Theme::step * 100, heightForWidth(Theme::step * 100)}; }
    // An invalid size sets no minimum. `QTextEdit` would otherwise ask for more height than a
    // single line of reasoning needs.
    QSize minimumSizeHint() const override { return {}; }
};

// The stretch gives all spare height to the view, so the caption keeps its own. The widgets have
// no parent yet: they get one when the layout is added to that of the window.
QLayout* withCaption(const QString& caption, QWidget* view)
{
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step);
    column->addWidget(new Label(caption, Theme::Text::caption));
    column->addWidget(view, 1);
    return column;
}

// Treats each verdict other than `rejected` as uncertain, in the title, the symbol and the color
// alike.
QLayout* verdictHeader(JudgmentVerdict verdict, QWidget* reasoning)
{
    const bool isRejected = verdict == JudgmentVerdict::rejected;
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step * 2);
    column->addWidget(
        new Label(isRejected ? qtTrId("judgment.rejected") : qtTrId("judgment.uncertain"), Theme::Text::title));
    column->addWidget(reasoning);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 3);
    // Aligned to the top, so that the symbol stays beside the title when the reasoning takes up
    // many lines.
    row->addWidget(new SymbolView(isRejected ? Symbol::failure : Symbol::question, Theme::step * 6,
                                  isRejected ? Theme::Color::danger : Theme::Color::warning),
                   0, Qt::AlignTop);
    row->addLayout(column);
    return row;
}

} // namespace

// Takes the result by value because this is a coroutine: a reference could outlive the caller's
// object while the window waits for the user.
Task<JudgmentReviewChoice> JudgmentReviewWindowController::present(JudgmentResult result, QWidget* parent,
                                                                   std::stop_token stop)
{
    co_return co_await answer(new JudgmentReviewWindowController(result, Purpose::decide, parent), stop);
}

// Drops the choice that `answer` yields, since closing the window is all that the user can do
// here. The window has no parent.
Task<> JudgmentReviewWindowController::inform(JudgmentResult result, std::stop_token stop)
{
    co_await answer(new JudgmentReviewWindowController(result, Purpose::inform, nullptr), std::move(stop));
}

// The choice given to the base class is the one for a window that is closed without a decision.
// `m_answerField` has to exist before `textPanes`, which fills it, and `choiceButtons`, which
// watches its document.
JudgmentReviewWindowController::JudgmentReviewWindowController(const JudgmentResult& result, Purpose purpose,
                                                               QWidget* parent)
    : QuestionWindow({JudgmentReviewChoice::reject}, parent), m_answerField(new PasteableTextView)
{
    setWindowTitle(QGuiApplication::applicationDisplayName());
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 4);
    auto* reasoning = new Reasoning(result.reasoning);
    column->addLayout(verdictHeader(result.verdict, reasoning));
    column->addLayout(textPanes(result), 1);
    column->addLayout(purpose == Purpose::decide ? choiceButtons() : closeButton());
    m_answerField->setReadOnly(purpose == Purpose::inform);
    if (purpose == Purpose::decide) {
        // With the focus on the text rather than on a button, pressing Enter by accident decides
        // nothing.
        reasoning->setFocus();
    } else {
        setAttribute(Qt::WA_ShowWithoutActivating); // the user may be typing their next question
        // `findChild` only finds the button because adding its layout to the window's has made it
        // a child of the window.
        findChild<Button*>()->setFocus();
    }
    setMinimumSize(Theme::step * 130, Theme::step * 100);
    resize(Theme::step * 190, Theme::step * 125);
}

// Keeps both Enter keys, the main one and the one on the keypad, from reaching `QDialog`, which
// would press a default button.
void JudgmentReviewWindowController::keyPressEvent(QKeyEvent* event)
{
    // Enter only presses a focused button. There's no default button.
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QuestionWindow::keyPressEvent(event);
}

QLayout* JudgmentReviewWindowController::textPanes(const JudgmentResult& result)
{
    auto* request = new PasteableTextView;
    request->setPlainText(result.originalPrompt);
    request->setReadOnly(true);
    // `setPlainText` leaves the document marked as unmodified, so from here on the flag tells
    // whether the user has edited the answer.
    m_answerField->setPlainText(result.primaryOutput);
    if (result.path == JudgmentPath::codeGen || result.path == JudgmentPath::organizer)
        m_answerField->setFont(Theme::font(Theme::Text::monospaced));

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 3);
    // Both panes have the same stretch, so they share the width equally.
    row->addLayout(withCaption(qtTrId("judgment.request"), request), 1);
    row->addLayout(withCaption(qtTrId("judgment.answer"), m_answerField), 1);
    return row;
}

QLayout* JudgmentReviewWindowController::choiceButtons()
{
    auto* reject = new Button(qtTrId("judgment.reject"));
    auto* retry = new Button(qtTrId("judgment.retry"));
    auto* acceptEdited = new Button(qtTrId("judgment.acceptEdited"));
    auto* acceptAsIs = new Button(qtTrId("judgment.acceptAsIs"), Button::Kind::primary);
    // Takes the same way out as closing the window, so it doesn't need to name a choice.
    connect(reject, &Button::clicked, this, &QDialog::reject);
    connect(retry, &Button::clicked, this, [this] { finish({JudgmentReviewChoice::retry}); });
    // Reads the field when the button is clicked, not when it's connected, to get the final text.
    connect(acceptEdited, &Button::clicked, this,
            [this] { finish({JudgmentReviewChoice::acceptEdited, editedAnswer()}); });
    connect(acceptAsIs, &Button::clicked, this, [this] { finish({JudgmentReviewChoice::acceptAsIs}); });

    acceptEdited->setEnabled(false);
    // The signal comes when the flag flips, not with each keystroke. Undoing all edits clears the
    // flag, which disables the button again and makes `acceptAsIs` the primary one. `acceptAsIs`
    // stays enabled after an edit, and its choice carries no text.
    connect(m_answerField->document(), &QTextDocument::modificationChanged, this, [=](bool isEdited) {
        acceptEdited->setEnabled(isEdited);
        acceptEdited->setKind(isEdited ? Button::Kind::primary : Button::Kind::secondary);
        acceptAsIs->setKind(isEdited ? Button::Kind::secondary : Button::Kind::primary);
    });

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    row->addWidget(reject);
    row->addWidget(retry);
    row->addStretch();
    row->addWidget(acceptEdited);
    row->addWidget(acceptAsIs);
    return row;
}

QLayout* JudgmentReviewWindowController::closeButton()
{
    auto* ok = new Button(qtTrId("common.ok"), Button::Kind::primary);
    connect(ok, &Button::clicked, this, &QDialog::reject);
    auto* row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(ok);
    return row;
}

QString JudgmentReviewWindowController::editedAnswer() const
{
    // `toPlainText` would replace no-break spaces, which French text and numbers need, with normal ones.
    QString text = m_answerField->document()->toRawText();
    // In raw text, paragraphs end with U+2029 and line breaks within a paragraph are U+2028. Both
    // become a normal newline, so two paragraphs "a" and "b" give "a\nb".
    return text.replace(QChar::ParagraphSeparator, u'\n').replace(QChar::LineSeparator, u'\n');
}
