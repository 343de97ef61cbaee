#include "clipboard/window/ClipboardHistoryWindow.h"

#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/window/ClipboardFilterRow.h"
#include "clipboard/window/ClipboardFooter.h"
#include "clipboard/window/ClipboardPreview.h"
#include "platform/Pasteboard.h"
#include "platform/PointerWatcher.h"
#include "ui/controls/Button.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/StoreNotice.h"
#include "ui/labels/SymbolView.h"
#include "ui/windows/Alert.h"
#include "ui/windows/Placement.h"
#include "ui/windows/QuestionWindow.h"
#include "ui/windows/WindowController.h"

#include <QApplication>
#include <QKeyEvent>
#include <QVBoxLayout>

namespace {
constexpr QKeyCombination pinKey = Qt::CTRL | Qt::Key_P;

constexpr QSize defaultSize(520, 440);

/// A little above the center of the screen that the user is working on.
QRect defaultGeometry()
{
    const QRect room = availableGeometryAt(userPosition());
    const QSize size = defaultSize.boundedTo(room.size());
    return {QPoint(room.left() + (room.width() - size.width()) / 2,
                   room.top() + std::max(0, (room.height() - size.height()) / 2 - Theme::step * 20)),
            size};
}

Task<> putOnClipboard(QString text)
{
    co_await Pasteboard::shared().setText(text);
}
} // namespace

ClipboardHistoryWindow::ClipboardHistoryWindow(ClipboardHistoryStore& store)
    : Popover(Theme::Color::window, Theme::step * 5), m_store(store), m_results(new ClipboardResults(store, this)),
      m_searchField(new SearchField(qtTrId("clipboardHistory.searchPlaceholder"))),
      m_filters(new ClipboardFilterRow(*m_results)), m_list(new ClipboardListView(*m_results)),
      m_emptyLabel(new CenteredLabel({}, Theme::Text::body, Label::Tone::secondary)),
      m_preview(new ClipboardPreview(this))
{
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    setWindowTitle(qtTrId("clipboardHistory.sectionTitle"));
    m_emptyLabel->setContentsMargins(QMargins() + Theme::step * 4);
    (new QVBoxLayout(m_list))->addWidget(m_emptyLabel);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 4, Theme::step * 4, Theme::step * 4, Theme::step * 3);
    column->addLayout(newHeader());
    column->addWidget(m_searchField);
    column->addWidget(m_filters);
    column->addWidget(new StoreNotice(store));
    column->addWidget(m_list, 1);
    column->addWidget(new ClipboardFooter(*m_results));
    setTabOrder(m_searchField, m_list);

    connect(m_searchField, &SearchField::textChanged, this, [this] {
        if (isVisible())
            applyFilter();
    });
    connect(m_filters, &ClipboardFilterRow::changed, this, &ClipboardHistoryWindow::applyFilter);
    connect(m_results, &ClipboardResults::changed, this, &ClipboardHistoryWindow::showResults);
    connect(m_list, &ClipboardListView::triggered, this, &ClipboardHistoryWindow::perform);
    // New copies must not move rows while the user is working with them. If the history couldn't be read until now,
    // though, show it.
    connect(&store, &SealedTable::changed, this, [this] {
        if (isVisible() && !m_wasLoaded)
            applyFilter();
    });
    m_closeTimer.callOnTimeout([this] {
        // Stay open for a question. It may be about the ranking: whether an entry with a secret can be sent to the
        // model.
        if (!isActiveWindow() && !isAsking(*this) && !qobject_cast<QDialog*>(QApplication::activeWindow()))
            hideWindow();
    });
    // Clicking the desktop or a panel doesn't take the keyboard focus from this window, so it has to close on the click
    // itself. While one of Quorin's windows has grabbed the pointer, clicks don't reach the desktop.
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] {
        if (isVisible() && !mouseGrabber() && !QApplication::topLevelAt(PointerWatcher::shared().position()) &&
            !isAsking(*this))
            hideWindow();
    });
}

QLayout* ClipboardHistoryWindow::newHeader()
{
    auto* clear = new Button(qtTrId("clipboardSettings.clear"), Button::Kind::quiet);
    clear->setFocusPolicy(Qt::TabFocus);
    connect(clear, &Button::clicked, this, [this] { start(clearButtonTapped(), "clearing the clipboard history"); });
    auto* header = new QHBoxLayout;
    header->addWidget(new SymbolView(Symbol::clipboard, 20, Theme::Color::iconTint));
    header->addWidget(new Label(windowTitle(), Theme::Text::heading), 1);
    header->addWidget(clear);
    return header;
}

void ClipboardHistoryWindow::showWindow(std::optional<Application> target)
{
    m_target = std::move(target);
    applyFilter();
    const QRect panelGeometry = defaultGeometry();
    setFixedSize(panelGeometry.size());
    move(panelGeometry.topLeft());
    m_searchField->setFocus();
    bringToFront(*this);
}

void ClipboardHistoryWindow::hideWindow()
{
    m_preview->hide();
    hide();
    m_closeTimer.stop();
    m_results->cancelRanking();
    m_searchField->clear();
    const QSignalBlocker silentFilters(m_filters);
    m_filters->reset();
}

std::optional<Application> ClipboardHistoryWindow::moveAside()
{
    hideWindow();
    return m_target;
}

bool ClipboardHistoryWindow::event(QEvent* event)
{
    // Wait a little: on a busy computer, the focus can flicker while the panel opens.
    if (event->type() == QEvent::WindowDeactivate && isVisible())
        m_closeTimer.start(300ms);
    return Popover::event(event);
}

void ClipboardHistoryWindow::applyFilter()
{
    m_wasLoaded = m_store.isLoaded();
    m_results->applyFilter({m_searchField->text(), m_filters->type()}, m_filters->isAISearchEnabled());
}

void ClipboardHistoryWindow::showResults()
{
    m_emptyLabel->setText(m_store.records().isEmpty() ? qtTrId("clipboardHistory.noItems")
                                                      : qtTrId("clipboardHistory.noResults"));
    m_emptyLabel->setVisible(m_results->count() == 0 && m_store.isLoaded());
    if (m_preview->isVisible())
        showQuickLookPreview();
}

void ClipboardHistoryWindow::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Down:
        return m_results->moveSelection(1);
    case Qt::Key_Up:
        return m_results->moveSelection(-1);
    case Qt::Key_PageDown:
        return m_results->showPage(m_results->currentPage() + 1);
    case Qt::Key_PageUp:
        return m_results->showPage(m_results->currentPage() - 1);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return performOnSelected(Action::paste);
    case Qt::Key_Delete:
        if (!event->isAutoRepeat()) // otherwise, holding the key a moment too long would empty the history
            performOnSelected(Action::remove);
        return;
    case Qt::Key_Space:
        return m_preview->isVisible() ? m_preview->hide() : showQuickLookPreview();
    case Qt::Key_Escape:
        if (m_preview->isVisible())
            return m_preview->hide();
        hideWindow();
        return Q_EMIT cancelled();
    }
    if (event->keyCombination() == pinKey) {
        performOnSelected(Action::pin);
    } else if (m_preview->isVisible() && event->matches(QKeySequence::Copy)) {
        m_preview->copySelection();
    } else if (focusWidget() != m_searchField && !event->text().isEmpty()) {
        m_searchField->setFocus();
        QApplication::sendEvent(m_searchField, event);
    }
}

void ClipboardHistoryWindow::performOnSelected(Action action)
{
    if (const QModelIndex selected = m_results->selectedIndex(); selected.isValid())
        perform(action, m_results->item(selected));
}

void ClipboardHistoryWindow::perform(Action action, ClipboardItem item)
{
    switch (action) {
    case Action::paste:
        hideWindow();
        return Q_EMIT pasteRequested(item);
    case Action::copy:
        return start(putOnClipboard(item.content), "copying an entry of the clipboard history");
    case Action::pin:
        m_store.togglePin(item.id);
        applyFilter();
        return m_results->select(item.id);
    case Action::remove:
        if (m_store.remove(item.id))
            m_results->remove(item.id);
        return;
    }
}

void ClipboardHistoryWindow::showQuickLookPreview()
{
    const QModelIndex selected = m_results->selectedIndex();
    if (!selected.isValid())
        return m_preview->hide();
    const QRect row = m_list->visualRect(selected).translated(m_list->viewport()->mapToGlobal(QPoint()));
    m_preview->showNextTo(row, m_results->item(selected));
}

Task<> ClipboardHistoryWindow::clearButtonTapped()
{
    if (!co_await ask({.title = qtTrId("clipboardSettings.clearHistoryTitle"),
                       .message = qtTrId("clipboardSettings.clearHistoryMessage"),
                       .choices = {qtTrId("clipboardSettings.clear")},
                       .style = Alert::Style::destructive},
                      this))
        co_return;
    const bool isCleared = m_store.clearUnpinned();
    applyFilter();
    if (!isCleared)
        co_await warn(qtTrId("clipboardSettings.notErasedTitle"), qtTrId("clipboardSettings.notErasedMessage"), this);
}
