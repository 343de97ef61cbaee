/*
 * Fills the list with one row per section and fixes its width to fit the titles.
 */
#include "guide/GuideSidebar.h"

#include "guide/UserGuideSection.h"

namespace {
constexpr int margin = Theme::step * 2;
constexpr int titleMargins = Theme::step * 18; // icon, margins, and scroll bar
constexpr int maxLineLength = Theme::step * 46;
} // namespace

GuideSidebar::GuideSidebar()
{
    setAccessibleName(qtTrId("userGuide.sections"));
    setFont(Theme::font(Theme::Text::body));
    setFrameShape(QFrame::NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollMode(ScrollPerPixel);
    setWordWrap(true);
    setViewportMargins(margin, margin, margin / 2, margin);
    viewport()->setAutoFillBackground(false);

    int widest = 0;
    for (const UserGuideSection& section : userGuideSections()) {
        const QString title = qtTrId(section.title);
        // The measured size depends on the font set above. Titles wrap at `maxLineLength`, while
        // the height of 0 doesn't limit the result, so a wrapped title yields a taller row.
        const QSize size = fontMetrics().boundingRect(0, 0, maxLineLength, 0, Qt::TextWordWrap, title).size();
        auto* row = new QListWidgetItem(icon(section.icon, Theme::Color::accent), title, this);
        row->setSizeHint({0, size.height() + Theme::step * 4});
        widest = std::max(widest, size.width());
    }
    // `widest` covers only the text, so the room for everything beside it is added here.
    setFixedWidth(widest + titleMargins);
}
