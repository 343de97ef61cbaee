#include "clipboard/window/ClipboardFooter.h"

#include "clipboard/ClipboardResults.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"
#include "ui/layout/Arrangement.h"

#include <QComboBox>
#include <QHBoxLayout>

namespace {
constexpr int pageSizes[] = {25, 50, 100, 200};

QWidget* newPager(ClipboardResults& results)
{
    auto* previous = new IconButton(Symbol::back, qtTrId("clipboardHistory.prevPage"));
    auto* next = new IconButton(Symbol::forward, qtTrId("clipboardHistory.nextPage"));
    // The buttons are narrow, to leave room for the hints next to "Page 10/100".
    previous->setFixedWidth(Theme::step * 6);
    next->setFixedWidth(Theme::step * 6);
    auto* position = new Label({}, Theme::Text::caption);
    position->setWordWrap(false);
    QWidget* const pager = Arrangement::row({previous, position, next}, 0);

    QObject::connect(previous, &IconButton::clicked, &results, [&] { results.showPage(results.currentPage() - 1); });
    QObject::connect(next, &IconButton::clicked, &results, [&] { results.showPage(results.currentPage() + 1); });
    QObject::connect(&results, &ClipboardResults::changed, pager, [=, &results] {
        pager->setVisible(results.pageCount() > 1);
        previous->setEnabled(results.currentPage() > 0);
        next->setEnabled(results.currentPage() < results.pageCount() - 1);
        position->setText(qtTrId("clipboardHistory.page").arg(results.currentPage() + 1).arg(results.pageCount()));
    });
    return pager;
}

QWidget* newPageSizeList(ClipboardResults& results)
{
    auto* list = new QComboBox;
    list->setFont(Theme::font(Theme::Text::caption));
    list->setFocusPolicy(Qt::TabFocus);
    list->setAccessibleName(qtTrId("clipboardHistory.pageSize"));
    for (const int size : pageSizes)
        list->addItem(qtTrId("clipboardHistory.perPage").arg(size), size);
    list->setCurrentIndex(list->findData(results.pageSize()));
    QObject::connect(list, &QComboBox::activated, &results, [&](int index) { results.setPageSize(pageSizes[index]); });
    QObject::connect(&results, &ClipboardResults::changed, list,
                     [list, &results] { list->setVisible(results.count() > pageSizes[0]); });
    return list;
}
} // namespace

ClipboardFooter::ClipboardFooter(ClipboardResults& results, QWidget* parent) : QWidget(parent)
{
    auto* hints = new CenteredLabel({}, Theme::Text::caption);
    connect(&results, &ClipboardResults::changed, hints, [hints, &results] {
        hints->setText(
            results.count() == 0
                ? qtTrId("clipboardHistory.closeHint")
                : qtTrId("clipboardHistory.hints").arg(qtTrId("clipboardHistory.itemsCount", results.count())));
    });
    QWidget* const pageSize = newPageSizeList(results);
    // A fixed height keeps the list above from changing its size when controls appear or disappear.
    setFixedHeight(pageSize->sizeHint().height());

    auto* row = new QHBoxLayout(this);
    row->setSpacing(Theme::step);
    row->addWidget(newPager(results));
    row->addWidget(hints, 1);
    row->addWidget(pageSize);
}
