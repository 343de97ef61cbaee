/*
 * Keeps one selection across a list of views, as two places that are compared by view first and
 * then by position. Every change goes through select(), which tells each view its own part; text()
 * later collects these parts from the views.
 */
#include "ui/markdown/views/TextSelection.h"

#include "platform/Pasteboard.h"
#include "ui/markdown/views/DocumentView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

TextSelection::TextSelection(QObject* parent) : QObject(parent)
{
    // Each timeout repeats the last drag step at the same pointer position, which selects the text
    // that has scrolled into view and may start the timer again.
    m_scrollTimer.callOnTimeout(this, [this] { extendTo(m_pointer); });
}

void TextSelection::begin(DocumentView* view, int position)
{
    const Place place{m_views.indexOf(view), position};
    select(place, place);
}

void TextSelection::extendTo(DocumentView* view, int position)
{
    const Place place{m_views.indexOf(view), position};
    select(m_start == Place() ? place : m_start, place);
}

void TextSelection::extendTo(const QPoint& onScreen)
{
    // The last view that starts above the pointer.
    DocumentView* nearest = m_views.first();
    for (DocumentView* view : m_views)
        if (view->mapFromGlobal(onScreen).y() >= 0)
            nearest = view;
    extendTo(nearest, nearest->positionAt(nearest->mapFromGlobal(onScreen)));
    m_pointer = onScreen;
    // While the timer runs, further mouse movements don't scroll, so the speed doesn't depend on
    // how often they arrive.
    if (!m_scrollTimer.isActive() && nearest->scrollToward(onScreen))
        m_scrollTimer.start(30);
}

void TextSelection::finish()
{
    m_scrollTimer.stop();
    if (!isEmpty()) // so that the middle mouse button pastes the selected text
        QGuiApplication::clipboard()->setText(text(), QClipboard::Selection);
}

void TextSelection::selectAll()
{
    select({0, 0}, {m_views.size() - 1, m_views.last()->length()});
    finish();
}

void TextSelection::clear()
{
    select({}, {});
}

void TextSelection::select(Place start, Place end)
{
    m_start = start;
    m_end = end;
    const auto [first, last] = std::minmax(start, end);
    for (qsizetype i = 0; i < m_views.size(); ++i) {
        const bool isInside = first.view <= i && i <= last.view;
        const int from = isInside && i == first.view ? first.position : 0;
        // With lengths 10, 20 and 30, a selection from 4 in view 0 to 5 in view 2 becomes 4–10,
        // 0–20 and 0–5. When cleared, both views are -1, so every view gets 0–0.
        const int to = !isInside ? 0 : i == last.view ? last.position : m_views[i]->length();
        m_views[i]->showSelection(from, to);
    }
}

QString TextSelection::text() const
{
    QStringList texts;
    for (const DocumentView* view : m_views)
        if (const QString text = view->selectedText(); !text.isEmpty())
            texts.append(text);
    return texts.join(u"\n\n"_s);
}

void TextSelection::copy() const
{
    // The text is a parameter rather than a capture, so it lives in the coroutine after this
    // function has returned.
    const auto copy = [](QString text) -> Task<> {
        co_await Pasteboard::shared().copyForUser(Pasteboard::ofText(text));
    };
    if (!isEmpty())
        start(copy(text()), "copying part of an answer");
}
