/*
 * Shows the stored facts in a table that can be searched and paged, with totals above it.
 * Toggling, deleting and clearing change the store, not the table; the store's `changed` signal
 * then leads to `showFacts`, which updates the header, the page bar and the rows. Typing and
 * paging reach the same method through the page bar's `pageChanged`. `m_shownFacts` holds the
 * facts of the current page, and row numbers from the table are indexes into it, not into the
 * store.
 */
#include "memory/window/UserMemoryWindowController.h"

#include "memory/window/IdentityView.h"
#include "memory/window/MemoryPageBar.h"
#include "ui/controls/Button.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/Label.h"
#include "ui/labels/StoreNotice.h"
#include "ui/table/RecordTable.h"
#include "ui/windows/Alert.h"

#include <QHeaderView>
#include <QPointer>
#include <QShortcut>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
// The order must match the lists in `columns()` and `cellsOf()`, because a cell is picked by its
// column number.
enum Column { contentColumn, categoryColumn, confidenceColumn, activeColumn, deleteColumn };

QList<TableColumn> columns()
{
    return {{QT_TRID_NOOP("memory.column.content"), 104, 1},
            {QT_TRID_NOOP("memory.column.category"), 114, 0},
            {QT_TRID_NOOP("memory.column.confidence"), 88, 0},
            {QT_TRID_NOOP("memory.column.active"), 56, 0},
            {nullptr, 36, 0}};
}

// Builds a whole row, from which the table's callback picks one cell. A confidence of 0.856 is
// shown as "86 %", while `level` keeps the unrounded value.
QList<TableCell> cellsOf(const UserMemoryFact& fact)
{
    return {{.text = fact.content, .color = fact.isActive ? Theme::Color::text : Theme::Color::secondaryText},
            {.text = displayName(fact.category), .color = Theme::Color::secondaryText},
            {.text = u"%1 %"_s.arg(qRound(fact.confidence * 100)),
             .color = fact.isActive ? Theme::Color::accent : Theme::Color::disabledText,
             .level = fact.confidence},
            {.text = qtTrId("memory.column.active"), .isChecked = fact.isActive},
            {.text = qtTrId("memory.delete"), .color = Theme::Color::iconDefault, .symbol = Symbol::trash}};
}

// Inactive facts count toward the total but add no tokens: three facts, of which two are active
// with 12 and 8 tokens, give 3, 2 and 20.
QString totalsOf(const QList<UserMemoryFact>& facts)
{
    qsizetype active = 0, tokens = 0;
    for (const UserMemoryFact& fact : facts) {
        active += fact.isActive;
        tokens += fact.isActive ? fact.estimatedTokens() : 0;
    }
    return qtTrId("memory.totals", int(facts.size())).arg(active).arg(tokens);
}
} // namespace

UserMemoryWindowController& UserMemoryWindowController::shared()
{
    static auto* const instance = new UserMemoryWindowController(UserMemoryStore::shared());
    return *instance;
}

UserMemoryWindowController::UserMemoryWindowController(UserMemoryStore& store)
    : WindowController(u"userMemory"_s, {600, 550}), m_store(store),
      m_headerLabel(new Label({}, Theme::Text::body, Label::Tone::secondary)),
      m_clearAllButton(new Button(qtTrId("userMemory.clearAll"))),
      m_searchField(new SearchField(qtTrId("memory.search.placeholder"))),
      m_table(
          new RecordTable(columns(), [this](int row, int column) { return cellsOf(m_shownFacts.value(row))[column]; })),
      m_pageBar(new MemoryPageBar)
{
    setWindowTitle(qtTrId("userMemory.windowTitle"));
    setMinimumSize(450, 400);
    m_table->setAccessibleName(qtTrId("userMemory.windowTitle"));
    m_table->verticalHeader()->setDefaultSectionSize(Theme::step * 8);
    layOut();
    setFirstField(m_searchField);

    connect(&store, &SealedTable::changed, this, &UserMemoryWindowController::showFacts);
    // No other connection redraws the table after typing, so the new search text takes effect
    // through the `pageChanged` that this leads to.
    connect(m_searchField, &QLineEdit::textChanged, this, [this] { m_pageBar->goToPage(0); });
    connect(m_pageBar, &MemoryPageBar::pageChanged, this, [this] {
        showFacts();
        m_table->scrollToTop();
    });
    connect(m_clearAllButton, &Button::clicked, this, [this] { start(clearAll(), "deleting all facts"); });
    connect(m_table, &RecordTable::toggled, this,
            [this](int row, bool isOn) { m_store.setActive(m_shownFacts[row].id, isOn); });
    connect(m_table, &RecordTable::clicked, this, [this](const QModelIndex& index) {
        if (index.column() == deleteColumn)
            deleteFact(index);
    });
    // `WidgetShortcut` limits the key to when the table itself has the focus, so that Delete in
    // the search field still edits the text. Without auto-repeat, holding the key down doesn't
    // delete one fact after another.
    auto* deleteKey = new QShortcut(QKeySequence::Delete, m_table, nullptr, nullptr, Qt::WidgetShortcut);
    deleteKey->setAutoRepeat(false);
    // With no selection, `value(0)` gives an invalid index, which `deleteFact` ignores.
    connect(deleteKey, &QShortcut::activated, this,
            [this] { deleteFact(m_table->selectionModel()->selectedRows().value(0)); });
}

void UserMemoryWindowController::layOut()
{
    auto* header = new QHBoxLayout;
    header->addWidget(m_headerLabel, 1);
    header->addWidget(m_clearAllButton);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(QMargins(4, 3, 4, 3) * Theme::step);
    column->addWidget(new IdentityView);
    column->addSpacing(Theme::step * 2);
    column->addLayout(header);
    column->addWidget(new StoreNotice(m_store));
    column->addWidget(m_searchField);
    column->addWidget(m_table, 1);
    column->addWidget(m_pageBar);
}

void UserMemoryWindowController::showWindow()
{
    m_searchField->clear();
    m_pageBar->goToPage(0);
    WindowController::showWindow();
}

void UserMemoryWindowController::showFacts()
{
    const bool hasFacts = !m_store.records().isEmpty();
    m_headerLabel->setText(m_store.isLoaded() ? totalsOf(m_store.records()) : qtTrId("memory.unread"));
    m_clearAllButton->setEnabled(hasFacts || m_store.isIncomplete());
    m_searchField->setVisible(m_store.isLoaded());

    const QList<UserMemoryFact> matches = m_store.search(m_searchField->text());
    // Must come before `offset()` is read, because a shorter list can move the bar to an earlier
    // page. With 10 facts per page, deleting the only fact on page 3 leaves 20, so page 2 is shown
    // from offset 10.
    m_pageBar->setCount(matches.size());
    const QList<UserMemoryFact> before =
        std::exchange(m_shownFacts, matches.mid(m_pageBar->offset(), m_pageBar->pageSize()));
    // Compares the ids in order, so a fact that was merely switched on or off keeps its selection.
    if (!std::ranges::equal(before, m_shownFacts, {}, &UserMemoryFact::id, &UserMemoryFact::id))
        m_table->clearSelection(); // the row now shows another fact
    const QString nothing = hasFacts ? qtTrId("memory.noMatch") : qtTrId("memory.empty");
    m_table->showRows(m_shownFacts.size(), m_store.isLoaded() ? nothing : QString());
}

void UserMemoryWindowController::deleteFact(const QModelIndex& index)
{
    if (index.isValid())
        m_store.remove(m_shownFacts[index.row()].id);
}

Task<> UserMemoryWindowController::clearAll()
{
    // The window may be destroyed while the question is open, so the pointer is checked before
    // `m_store` is used.
    const QPointer<UserMemoryWindowController> self(this);
    const auto answer = co_await ask({.title = qtTrId("userMemory.clearAll"),
                                      .message = qtTrId("memory.clearAll.confirm"),
                                      .choices = {qtTrId("memory.clearAll.delete")},
                                      .style = Alert::Style::destructive},
                                     this);
    if (answer && self)
        m_store.removeAll();
}
