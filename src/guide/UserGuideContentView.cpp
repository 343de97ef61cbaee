/*
 * Joins the sidebar, the page of the selected section and an optional footer. Selecting a row
 * makes `showSection` parse that section's file again and build a new page, so changed keys appear
 * the next time a section is selected. The footer's button starts a coroutine that opens the
 * documentation in the browser.
 */
#include "guide/UserGuideContentView.h"

#include "guide/GuidePage.h"
#include "guide/GuideSidebar.h"
#include "guide/UserGuideSection.h"
#include "platform/Desktop.h"
#include "ui/controls/HoverButton.h"
#include "ui/layout/Divider.h"
#include "ui/layout/ScrollView.h"
#include "ui/windows/Alert.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
// The parameters are held by value because the coroutine can outlive the click that started it.
// The window may be destroyed while it waits, in which case the `QPointer` becomes null instead of
// dangling.
Task<> openDocumentationWebsite(QString site, QPointer<QWidget> window)
{
    // Adds a slash only if the site doesn't end with one, so the address never gets two in a row.
    const QUrl address(site + (site.endsWith(u'/') ? u"docs"_s : u"/docs"_s));
    Desktop& desktop = Desktop::shared();
    if (!co_await desktop.hasProgramFor(address) || !desktop.openAddress(address))
        co_await warn(qtTrId("userGuide.noBrowser"), qtTrId("userGuide.noBrowserMessage").arg(address.toString()),
                      window);
}
} // namespace

UserGuideContentView::UserGuideContentView(const UpdateSource& publisher) : m_contentScrollView(new ScrollView)
{
    m_contentScrollView->setBackgroundRole(QPalette::Base);
    m_contentScrollView->reserveScrollBar(); // so that all sections have the same width

    auto* sidebar = new GuideSidebar;
    setFocusProxy(sidebar);
    connect(sidebar, &QListWidget::currentRowChanged, this, [this](int row) {
        // The row is -1 when no row is current. Otherwise it's a valid index, as the sidebar adds
        // its rows in the order of `userGuideSections`.
        if (row >= 0)
            showSection(userGuideSections()[size_t(row)]);
    });

    auto* panes = new QHBoxLayout;
    panes->addWidget(sidebar);
    panes->addWidget(new Divider(Qt::Vertical));
    panes->addWidget(m_contentScrollView, 1);

    auto* column = new QVBoxLayout(this);
    column->setSpacing(0);
    column->addLayout(panes, 1);
    if (publisher.exists()) {
        column->addWidget(new Divider);
        column->addLayout(newFooter(publisher.site));
    }
    // Shows the first section through the signal, so it has to come after the `connect` above.
    sidebar->setCurrentRow(0);
}

QLayout* UserGuideContentView::newFooter(const QString& site)
{
    auto* button = new HoverButton(qtTrId("userGuide.openDocumentation"));
    button->setIcon(icon(Symbol::globe));
    button->setMinimumWidth(Theme::step * 70);
    button->setFixedHeight(Theme::step * 10);
    // Captures a copy of `site`, since the reference is no longer valid when the button is
    // clicked.
    connect(button, &HoverButton::clicked, this,
            [this, site] { start(openDocumentationWebsite(site, this), "opening the documentation"); });

    auto* footer = new QHBoxLayout;
    footer->setContentsMargins(Theme::step * 3, Theme::step * 3, Theme::step * 3, Theme::step * 3);
    footer->addWidget(button, 0, Qt::AlignCenter);
    return footer;
}

void UserGuideContentView::showSection(const UserGuideSection& section)
{
    // This deletes the previous page, and scrolls to the top.
    auto* page = new GuidePage(section.blocks());
    m_contentScrollView->setWidget(page);
    QStringList texts; // a screen reader reads them when the Tab key reaches the page
    for (const QLabel* label : page->findChildren<QLabel*>())
        texts << label->text();
    m_contentScrollView->setAccessibleName(texts.join(u'\n'));
}
