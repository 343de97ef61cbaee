#pragma once

#include "clipboard/ClipboardResults.h"
#include "clipboard/window/ClipboardListView.h"
#include "ui/windows/Popover.h"

class ClipboardFilterRow;
class ClipboardPreview;
class Label;
class SearchField;

/// The floating panel for searching the history. It closes when the user switches to another application.
class ClipboardHistoryWindow : public Popover
{
    Q_OBJECT

public:
    explicit ClipboardHistoryWindow(ClipboardHistoryStore& store);

    /// Shows the whole history, and moves the keyboard focus to the search field.
    void showWindow(std::optional<Application> target = {});
    /// Hides the panel, and clears the query, the filter, and AI search.
    void hideWindow();
    std::optional<Application> moveAside() override;

    /// The application that the panel was last opened for.
    const std::optional<Application>& target() const { return m_target; }

Q_SIGNALS:
    /// The panel has already closed when either of these is sent.
    void pasteRequested(ClipboardItem item);
    void cancelled();

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    using Action = ClipboardListView::Action;

    QLayout* newHeader();
    void applyFilter();
    void showResults();
    void perform(Action action, ClipboardItem item);
    void performOnSelected(Action action);
    void showQuickLookPreview();
    Task<> clearButtonTapped();

    ClipboardHistoryStore& m_store;
    ClipboardResults* const m_results;
    SearchField* const m_searchField;
    ClipboardFilterRow* const m_filters;
    ClipboardListView* const m_list;
    Label* const m_emptyLabel;
    ClipboardPreview* const m_preview;
    std::optional<Application> m_target;
    SingleShotTimer m_closeTimer; ///< started when the panel loses the keyboard focus
    bool m_wasLoaded = false;     ///< whether the store was loaded when the results were made
};
