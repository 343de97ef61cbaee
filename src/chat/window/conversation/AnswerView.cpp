#include "chat/window/conversation/AnswerView.h"

#include "chat/window/ChatText.h"
#include "ui/controls/Button.h"
#include "ui/controls/CopyButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/SymbolView.h"
#include "ui/markdown/CleanAIResponse.h"
#include "ui/markdown/MarkdownView.h"
#include "ui/markdown/parsing/MarkdownLine.h"
#include "ui/markdown/views/TextSelection.h"

#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString timeText(const QDateTime& time)
{
    const QString clock = QLocale().toString(time.time(), QLocale::ShortFormat);
    if (time.date() == QDate::currentDate())
        return clock;
    return QLocale().toString(time.date(), QLocale::ShortFormat) + u' ' + clock;
}

/// Returns the lines that define addresses for reference links: "[1]: https://…". They aren't displayed.
QString addressesIn(const QString& markdown)
{
    static const QRegularExpression line(uR"(^ {0,3}\[[^\]\n]+\]: *https?://\S+(?: +"[^"\n]*")?$)"_s,
                                         QRegularExpression::MultilineOption);
    QString addresses;
    for (auto lines = line.globalMatch(markdown); lines.hasNext();)
        addresses += lines.next().captured() + u'\n';
    return addresses;
}

/// Splits a long answer into parts that can be displayed separately. Each begins with a paragraph or a heading after an
/// empty line.
QStringList partsOf(const QString& markdown)
{
    constexpr qsizetype defaultLength = 8000;
    QStringList parts;
    qsizetype start = 0;
    MarkdownLine::Fence code;
    bool isAfterEmptyLine = false;
    for (qsizetype line = 0; line < markdown.size();) {
        const qsizetype end = markdown.indexOf(u'\n', line);
        const QStringView text = QStringView(markdown).sliced(line, (end < 0 ? markdown.size() : end) - line);
        const bool canBegin = !text.isEmpty() && (text[0].isLetter() || text[0] == u'#');
        if (isAfterEmptyLine && canBegin && !code && line - start > defaultLength) {
            parts.append(markdown.sliced(start, line - start));
            start = line;
        }
        if (!code)
            code = MarkdownLine::fenceOf(text);
        else if (code.isClosedBy(text))
            code = {};
        isAfterEmptyLine = text.trimmed().isEmpty();
        line = end < 0 ? markdown.size() : end + 1;
    }
    parts.append(markdown.sliced(start));
    if (const QString addresses = addressesIn(markdown); parts.size() > 1 && addresses.size() < defaultLength)
        for (QString& part : parts)
            part.prepend(addresses + u'\n');
    return parts;
}

} // namespace

AssistantRow::AssistantRow(QWidget* parent) : FlowingWidget(parent), m_column(new QVBoxLayout)
{
    m_column->setSpacing(Theme::step * 2);
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(Theme::step * 3);
    layout->addWidget(new SymbolView(Symbol::assistant, 20, Theme::Color::iconTint), 0, Qt::AlignTop);
    layout->addLayout(m_column, 1);
}

AnswerView::AnswerView(const ChatMessage& answer, QWidget* parent)
    : AssistantRow(parent), m_text(cleanAIResponse(answer.content)), m_modelName(answer.modelName),
      m_time(answer.timestamp), m_requestToSetUp(answer.requestToSetUp), m_lacksKnowledge(answer.lacksKnowledge),
      m_selection(new TextSelection(this)), m_parts(partsOf(m_text))
{
}

bool AnswerView::addPart(int width)
{
    m_column->addWidget(new FlowingWidget<MarkdownView>(m_parts.takeFirst(), chatText, m_selection));
    if (m_parts.isEmpty())
        addFooter();
    layout()->invalidate(); // otherwise, the layout would return a cached height
    heightForWidth(width);
    return !m_parts.isEmpty();
}

void AnswerView::addFooter()
{
    if (m_lacksKnowledge)
        m_column->addWidget(new Label(qtTrId("aiService.withoutNotes"), Theme::Text::caption));
    if (!m_requestToSetUp.isEmpty()) {
        auto* setUp = new Button(qtTrId("chat.setUpActions"));
        connect(setUp, &Button::clicked, this, [this] { Q_EMIT setupRequested(m_requestToSetUp); });
        m_column->addWidget(setUp, 0, Qt::AlignLeft);
    }
    auto* footer = new QHBoxLayout;
    footer->setSpacing(Theme::step);
    m_about = new Label({}, Theme::Text::caption);
    updateTime();
    footer->addWidget(m_about);
    footer->addWidget(new CopyButton(m_text, CopyButton::Face::symbol, CopyButton::Format::markdown));
    footer->addStretch();
    m_column->addLayout(footer);
}

void AnswerView::updateTime()
{
    if (!m_about) // the answer isn't complete yet
        return;
    const QString time = timeText(m_time.toLocalTime());
    m_about->setText(m_modelName.isEmpty() ? time : m_modelName + u" · "_s + time);
}
