/*
 * Lays out the settings: a sidebar with one row per section, and beside it a strip with the guide
 * button, the banners, and a stack of pages. Row number, button id and page index are the same
 * number throughout. Choosing a row leads to selectSection(), which asks page() for the page and
 * creates it on first use. Release notes are an extra page in the same stack that belongs to no
 * section, so the rows and the remembered section need special care while they're shown.
 */
#include "panel/SettingsContentView.h"

#include "panel/banner/BannerSlot.h"
#include "panel/SettingsSection.h"
#include "platform/KeyWatcher.h"
#include "ui/controls/Button.h"
#include "ui/controls/HoverButton.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Label.h"
#include "ui/layout/Divider.h"
#include "ui/layout/ScrollView.h"
#include "ui/markdown/MarkdownView.h"

#include <QApplication>
#include <QButtonGroup>
#include <QHBoxLayout>
#include <QScrollBar>
#include <QStackedWidget>

using namespace Qt::StringLiterals;

namespace {
constexpr int sidebarWidth = Theme::step * 45;
constexpr int margin = Theme::step * 6;

HoverButton* newSidebarRow(Symbol symbol, const QString& title)
{
    auto* row = new HoverButton(title);
    row->setIcon(icon(symbol));
    row->setFixedHeight(Theme::step * 8);
    row->setToolTip(title);
    row->contentAlignment = Qt::AlignLeading | Qt::AlignVCenter;
    return row;
}

// All four colors are set together, so that a selected row looks the same with the pointer over it
// and an unselected one gets a tint. The row is repainted explicitly, because the colors are plain
// fields.
void showSelection(HoverButton* row, bool isSelected)
{
    row->normalBackgroundColor = isSelected ? Theme::Color::accentSoft : Theme::Color::none;
    row->normalTextColor = isSelected ? Theme::Color::accentText : Theme::Color::secondaryText;
    row->hoverBackgroundColor = isSelected ? Theme::Color::accentSoft : Theme::Color::hoverTint;
    row->hoverTextColor = isSelected ? Theme::Color::accentText : Theme::Color::text;
    row->update();
}

QLayout* newHeader()
{
    constexpr int iconSize = Theme::step * 11;
    auto* icon = new QLabel;
    icon->setPixmap(QApplication::windowIcon().pixmap(QSize(iconSize, iconSize)));

    auto* names = new QVBoxLayout;
    names->setSpacing(1);
    names->addWidget(new Label(QApplication::applicationDisplayName(), Theme::Text::title));
    names->addWidget(new Label(u'v' + QApplication::applicationVersion(), Theme::Text::caption));

    auto* header = new QHBoxLayout;
    header->setSpacing(Theme::step * 2);
    header->addWidget(icon);
    header->addLayout(names, 1);
    header->setAlignment(names, Qt::AlignVCenter);
    return header;
}
} // namespace

// The page list starts with one null entry per section; page() fills an entry when its section is
// first shown.
SettingsContentView::SettingsContentView(UpdateChecker& updates)
    : m_banners(new BannerSlot(updates, this)), m_sectionButtons(new QButtonGroup(this)),
      m_pageStack(new QStackedWidget), m_pages(qsizetype(settingsSections().size()))
{
    connect(m_banners, &BannerSlot::releaseNotesRequested, this, [this, &updates] {
        // Asks again at the time of the click, because the update may no longer be available.
        if (updates.availableUpdate())
            showReleaseNotesInline(*updates.availableUpdate());
    });
    // Several pages name the keys of shortcuts. When those change, create the pages again, except for the one where the
    // user has just chosen the hold key.
    connect(&KeyWatcher::shared(), &KeyWatcher::chordNamesChanged, this, [this] {
        const bool usesHoldKey = KeyWatcher::shared().hasHoldKey();
        for (int i = 0; i < m_pages.size(); ++i) {
            // Setting the entry to null makes page() build a new one later. With a hold key and
            // section 2 open, all pages except number 2 are deleted; without a hold key, number 2
            // goes as well.
            if (i != m_currentSection || !usesHoldKey)
                delete std::exchange(m_pages[i], nullptr);
        }
        // The page on display has just been deleted, so it has to be built again right away rather
        // than at the next click.
        if (!usesHoldKey)
            selectSection(m_currentSection);
    });
    auto* contentColumn = new QVBoxLayout;
    contentColumn->addLayout(newGuideButtonRow());
    contentColumn->addWidget(m_banners);
    contentColumn->addWidget(m_pageStack, 1);

    auto* columns = new QHBoxLayout(this);
    columns->setSpacing(0);
    columns->addWidget(newSidebar());
    columns->addWidget(new Divider(Qt::Vertical));
    columns->addLayout(contentColumn, 1);
    // With a screen reader, users can only toggle a row, not click it.
    connect(m_sectionButtons, &QButtonGroup::idToggled, this, [this](int index, bool isSelected) {
        if (isSelected)
            selectSection(index);
    });
}

void SettingsContentView::showEvent(QShowEvent* event)
{
    m_banners->refresh(); // the tray may have appeared since Quorin started
    QWidget::showEvent(event);
}

QWidget* SettingsContentView::newSidebar()
{
    auto* sidebar = new QWidget;
    sidebar->setFixedWidth(sidebarWidth);
    auto* column = new QVBoxLayout(sidebar);
    column->setContentsMargins(Theme::step * 3, Theme::step * 4, Theme::step * 3, Theme::step * 4);
    column->setSpacing(Theme::step);
    column->addLayout(newHeader());
    column->addSpacing(Theme::step * 3);
    // The list takes all spare height, which keeps the quit row at the bottom.
    column->addWidget(newSectionList(), 1);

    HoverButton* quit = newSidebarRow(Symbol::quit, qtTrId("settingsExtra.quit"));
    // This row isn't part of the button group, so nothing else gives it its colors.
    showSelection(quit, false);
    connect(quit, &HoverButton::clicked, this, &SettingsContentView::quitRequested);
    column->addWidget(quit);
    return sidebar;
}

/// The button has its own strip, so that it never covers anything on the page.
QLayout* SettingsContentView::newGuideButtonRow()
{
    auto* guideButton = new IconButton(Symbol::book, qtTrId("settingsExtra.userGuideTooltip"));
    guideButton->setFixedSize(Theme::step * 7, Theme::step * 7);
    connect(guideButton, &IconButton::clicked, this, &SettingsContentView::userGuideRequested);

    auto* row = new QHBoxLayout;
    row->setContentsMargins(0, Theme::step * 2, Theme::step * 3, 0);
    row->addStretch();
    row->addWidget(guideButton);
    return row;
}

/// Scrolls if the screen isn't high enough for all rows.
QWidget* SettingsContentView::newSectionList()
{
    auto* rows = new QWidget;
    auto* column = new QVBoxLayout(rows);
    column->setSpacing(Theme::step);
    for (const SettingsSection& section : settingsSections()) {
        HoverButton* row = newSidebarRow(section.icon, qtTrId(section.title));
        row->setCheckable(true);
        const auto updateSelection = [row](bool isSelected) {
            showSelection(row, isSelected);
            // The Tab key has to go to the selected row, because the arrow keys start from there.
            row->setFocusPolicy(isSelected ? Qt::StrongFocus : Qt::ClickFocus);
        };
        connect(row, &HoverButton::toggled, row, updateSelection);
        // A new row hasn't sent a toggled signal yet, so its colors and focus policy are set once
        // by hand.
        updateSelection(false);
        // The number of buttons so far is the new id: 0 for the first row, 1 for the second. This
        // keeps ids equal to the indexes of settingsSections() and m_pages.
        m_sectionButtons->addButton(row, int(m_sectionButtons->buttons().size()));
        column->addWidget(row);
    }
    column->addStretch();

    auto* list = new ScrollView;
    list->setFocusPolicy(Qt::NoFocus);
    list->setWidget(rows);
    // Follows any change of the selection, including one made with the arrow keys or by a call to
    // selectSection().
    connect(m_sectionButtons, &QButtonGroup::buttonToggled, list, [list](QWidget* row, bool isSelected) {
        if (isSelected)
            list->ensureWidgetVisible(row, 0, 0);
    });
    return list;
}

// The index must be that of an existing section, since neither the button nor the page is checked
// for null.
void SettingsContentView::selectSection(int index)
{
    m_currentSection = index;
    // If the row wasn't checked, this emits idToggled, which calls this method again with the same
    // index. That inner call finds the row checked already, so it emits nothing and the recursion
    // ends.
    m_sectionButtons->button(index)->setChecked(true);
    QScrollArea* selectedPage = page(index);
    m_pageStack->setCurrentWidget(selectedPage);
    // A page that was scrolled down earlier starts at the top again, because pages are kept
    // between visits.
    selectedPage->verticalScrollBar()->setValue(0);
}

QScrollArea* SettingsContentView::page(int index)
{
    if (!m_pages[index]) {
        auto* area = new ScrollView;
        area->reserveScrollBar();             // so that all pages have the same width
        area->setFocusPolicy(Qt::ClickFocus); // the Tab key goes to the controls inside

        auto* content = new QWidget;
        auto* column = new QVBoxLayout(content);
        // The reserved scroll bar counts as part of the right margin. If the margin is 24 and the
        // bar is 10 wide, the layout adds 14, so both sides look equally wide.
        column->setContentsMargins(margin, Theme::step, margin - area->verticalScrollBar()->sizeHint().width(), margin);
        column->addWidget(settingsSections()[size_t(index)].newPage());
        // Keeps a short page at the top instead of spreading it over the whole height.
        column->addStretch();

        area->setWidget(content);
        // The stack becomes the owner; deleting the page later also removes it from the stack.
        m_pageStack->addWidget(area);
        m_pages[index] = area;
    }
    return m_pages[index];
}

void SettingsContentView::showReleaseNotesInline(const UpdateInfo& update)
{
    auto* back = new Button(qtTrId("settingsExtra.back"), Button::Kind::quiet);
    back->setIcon(icon(Symbol::back));
    // Showing the notes leaves m_currentSection alone, so it still names the section to go back
    // to.
    connect(back, &Button::clicked, this, [this] { selectSection(m_currentSection); });

    // Removes the notes from an earlier visit, which stay in the stack after the user goes back.
    // The first time, the old pointer is null, and deleting it does nothing.
    delete std::exchange(m_releaseNotes, new QWidget);
    auto* column = new QVBoxLayout(m_releaseNotes);
    column->setContentsMargins(margin, Theme::step * 3, margin, margin);
    column->setSpacing(Theme::step * 3);
    column->addWidget(back, 0, Qt::AlignLeading);
    auto* notes = new ScrollView;
    // Notes may contain a backslash followed by the letter n in place of a real line break.
    // Markdown needs real ones to recognize headings and lists.
    notes->setWidget(new MarkdownView(update.resolvedReleaseNotes().replace(u"\\n"_s, u"\n"_s), {.isRich = false}));
    column->addWidget(notes, 1);
    m_pageStack->setCurrentIndex(m_pageStack->addWidget(m_releaseNotes));

    // An exclusive group always keeps one row selected.
    m_sectionButtons->setExclusive(false);
    // A checked row wouldn't send a signal when clicked, so the user couldn't leave the notes by
    // clicking the current section. Unchecking it does emit idToggled, but with false, which the
    // handler ignores, so the notes stay in front.
    m_sectionButtons->button(m_currentSection)->setChecked(false);
    m_sectionButtons->setExclusive(true);
}
