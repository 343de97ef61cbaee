/*
 * Builds the window for an `Alert` and turns the user's reply into an `AlertAnswer`. The
 * constructor stacks the heading, message, details, field, checkbox and buttons in one column,
 * then shortens the scrolling parts if the column is too tall for the screen. The field must exist
 * before the buttons are made, because that step also decides what gets the focus. `ask` passes
 * the answer on, while `tell` and `warn` describe an alert without choices and ignore how it was
 * closed.
 */
#include "ui/windows/Alert.h"

#include "ui/controls/Button.h"
#include "ui/controls/RequestField.h"
#include "ui/labels/SymbolView.h"
#include "ui/windows/Placement.h"
#include "ui/windows/QuestionWindow.h"

#include <QCheckBox>
#include <QGuiApplication>
#include <QTextBlockFormat>
#include <QTextEdit>
#include <QVBoxLayout>

namespace {

constexpr int textWidth = Theme::step * 100;

/// Text that can be selected, and scrolls if it's long.
class ScrollingText : public QTextEdit
{
public:
    ScrollingText(const QString& text, Theme::Text size, int width)
    {
        setPlainText(text);
        setReadOnly(true);
        setFont(Theme::font(size));
        setFrameShape(QFrame::NoFrame);
        viewport()->setAutoFillBackground(false);
        document()->setDocumentMargin(0);

        // The line height belongs to the text blocks, so this has to follow `setPlainText`, which
        // creates them, and precede the measuring.
        QTextBlockFormat lines;
        lines.setLineHeight(120, QTextBlockFormat::ProportionalHeight);
        QTextCursor all(document());
        all.select(QTextCursor::Document);
        all.mergeBlockFormat(lines);

        // Measure the text without the scroll bar, which only takes up space if it's needed.
        setLineWrapMode(FixedPixelWidth);
        setLineWrapColumnOrWidth(width);
        const int height = int(std::ceil(document()->size().height()));
        // The text gets its full height up to a fixed limit or half the screen, whichever is less.
        // With 1000 pixels available, it never exceeds 500, and the rest scrolls.
        const int visibleHeight =
            std::min({height, Theme::step * 96, availableGeometryAt(QCursor::pos()).height() / 2});
        setFixedSize(width, visibleHeight);
        setLineWrapMode(WidgetWidth);
        // Tab stops here only if there's something to scroll. Short text can still be clicked, to
        // select it.
        setFocusPolicy(height > visibleHeight ? Qt::StrongFocus : Qt::ClickFocus);
    }
};

class AlertWindow : public QuestionWindow<std::optional<AlertAnswer>>
{
public:
    AlertWindow(const Alert& alert, QWidget* parent) : QuestionWindow(std::nullopt, parent)
    {
        setWindowTitle(QGuiApplication::applicationDisplayName());
        setAccessibleName(alert.title + u'\n' + alert.message); // screen readers read out nothing else when it opens
        setAttribute(Qt::WA_ShowWithoutActivating, alert.avoidsFocus);
        auto* column = new QVBoxLayout(this);
        // The window follows its content's size, so it also shrinks when `keepButtonsOnScreen`
        // shortens a part.
        column->setSizeConstraint(QLayout::SetFixedSize);
        column->addLayout(heading(alert));
        if (!alert.message.isEmpty())
            column->addWidget(new ScrollingText(alert.message, Theme::Text::body, textWidth));
        if (alert.details)
            column->addWidget(alert.details);
        if (alert.field)
            column->addWidget(m_field = field(*alert.field));
        if (!alert.checkBox.isEmpty())
            column->addWidget(m_checkBox = new QCheckBox(alert.checkBox));
        column->addSpacing(Theme::step * 3);
        column->addLayout(buttons(alert));
        // Comes last, since it measures the finished column.
        keepButtonsOnScreen();
    }

private:
    /// Shortens the parts that can scroll, starting with the lowest.
    void keepButtonsOnScreen()
    {
        constexpr int minHeight = Theme::step * 12;
        int excess = sizeHint().height() + titleBarHeight - availableGeometryAt(QCursor::pos()).height();
        // Direct children only, so scroll areas nested in the details keep their height. They're
        // listed in the order they were added, hence the reversed loop.
        const auto areas = findChildren<QAbstractScrollArea*>(Qt::FindDirectChildrenOnly);
        for (auto area = areas.rbegin(); excess > 0 && area != areas.rend(); ++area) {
            const int height = (*area)->minimumHeight(); // the height is fixed, so this is the current one
            // If the minimum is 60, an area of 200 with an excess of 50 shrinks to 150. With an
            // excess of 180, it stops at 60 and leaves 40 for the next area. One that is already
            // below the minimum keeps its height.
            const int newHeight = std::max(std::min(minHeight, height), height - excess);
            (*area)->setFixedHeight(newHeight);
            (*area)->setFocusPolicy(Qt::StrongFocus);
            excess -= height - newHeight;
        }
    }

    static QLayout* heading(const Alert& alert)
    {
        constexpr int symbolSize = Theme::step * 5;
        auto* row = new QHBoxLayout;
        row->setSpacing(Theme::step * 2);
        int width = textWidth;
        if (alert.style != Alert::Style::plain) {
            row->addWidget(new SymbolView(Symbol::warning, symbolSize, Theme::Color::warning), 0, Qt::AlignTop);
            // The title wraps earlier, so that symbol, gap and title together are as wide as the
            // message.
            width -= symbolSize + row->spacing();
        }
        row->addWidget(new ScrollingText(alert.title, Theme::Text::heading, width));
        return row;
    }

    static QLineEdit* field(const Alert::Field& field)
    {
        auto* line = new RequestField;
        line->setPlaceholderText(field.placeholder);
        line->setEchoMode(field.isSecret ? QLineEdit::Password : QLineEdit::Normal);
        line->setText(field.text);
        line->selectAll();
        return line;
    }

    // Needs at least one choice or a label for canceling, because the default button is taken from
    // the list.
    QLayout* buttons(const Alert& alert)
    {
        using Kind = Button::Kind;
        const bool isDestructive = alert.style == Alert::Style::destructive;
        QList<Button*> buttons;
        for (const QString& choice : alert.choices) {
            const Kind first = isDestructive ? Kind::destructive : alert.hasNoDefault ? Kind::secondary : Kind::primary;
            auto* button = new Button(choice, buttons.isEmpty() ? first : Kind::secondary, this);
            // The size before appending is the button's index in `choices`.
            connect(button, &Button::clicked, this, [this, index = int(buttons.size())] { choose(index); });
            buttons.append(button);
        }
        if (!alert.cancel.isEmpty()) {
            buttons.append(new Button(alert.cancel, buttons.isEmpty() ? Kind::primary : Kind::secondary, this));
            connect(buttons.last(), &Button::clicked, this, &QDialog::reject);
        }

        // A row that starts on the right, or a column if the buttons don't fit into a row.
        auto* layout = new QBoxLayout(QBoxLayout::RightToLeft);
        layout->setSpacing(Theme::step * 2);
        int width = 0;
        for (Button* button : buttons) {
            layout->addWidget(button);
            width += button->sizeHint().width() + layout->spacing();
        }
        // The sum has one gap too many: two buttons of 150 with a spacing of 10 add up to 320, but
        // take 310.
        if (width - layout->spacing() > textWidth)
            layout->setDirection(QBoxLayout::TopToBottom);
        else
            layout->addStretch();

        // The last button is the one for canceling, if the alert has it, so Enter does no harm.
        Button* defaultButton = isDestructive || alert.hasNoDefault ? buttons.last() : buttons.first();
        defaultButton->setDefault(true);
        if (m_field)
            m_field->setFocus();
        else
            defaultButton->setFocus();
        return layout;
    }

    void choose(int choice)
    {
        finish(AlertAnswer{choice, m_field ? m_field->text() : QString(), m_checkBox && m_checkBox->isChecked()});
    }

    QLineEdit* m_field = nullptr;
    QCheckBox* m_checkBox = nullptr;
};

// Takes the alert by value, because a coroutine keeps its parameters while it's suspended, but not
// what a reference points to.
Task<> show(Alert alert, QWidget* parent, std::stop_token stop)
{
    co_await answer(new AlertWindow(alert, parent), stop);
}

} // namespace

Task<std::optional<AlertAnswer>> ask(Alert alert, QWidget* parent, std::stop_token stop)
{
    co_return co_await answer(new AlertWindow(alert, parent), stop);
}

Task<> tell(QString title, QString message, QWidget* parent, std::stop_token stop, bool avoidsFocus)
{
    // With no choices, the cancel button becomes the primary and default one, so Enter and Escape
    // both close the alert.
    return show({.title = title, .message = message, .cancel = qtTrId("common.ok"), .avoidsFocus = avoidsFocus}, parent,
                stop);
}

Task<> warn(QString title, QString message, QWidget* parent, std::stop_token stop, bool avoidsFocus)
{
    return show({.title = title,
                 .message = message,
                 .cancel = qtTrId("common.ok"),
                 .style = Alert::Style::warning,
                 .avoidsFocus = avoidsFocus},
                parent, stop);
}
