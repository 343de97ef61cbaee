/*
 * Shows a list with buttons to add and remove items, or a placeholder while it is empty. The list
 * widget is the only place where the items are stored. Edits by the user change it and then emit
 * itemsChanged(), whereas setItems() changes it silently, so that an owner can update the list in
 * response to the signal without a loop.
 */
#include "ui/settings/EditableListView.h"

#include "ui/controls/IconButton.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"

#include <QHBoxLayout>
#include <QListWidget>
#include <QPainter>
#include <QPointer>
#include <QStackedWidget>
#include <QVBoxLayout>

EditableListView::EditableListView(Symbol icon, const QString& placeholder, int listHeight)
    : DynamicBackgroundView(Theme::Color::card, Theme::cardRadius), m_icon(icon), m_list(new QListWidget),
      m_pages(new QStackedWidget), m_removeButton(new IconButton(Symbol::remove, qtTrId("common.remove")))
{
    m_list->setFrameShape(QFrame::NoFrame);
    m_list->setSelectionMode(QAbstractItemView::ExtendedSelection);
    m_list->viewport()->setAutoFillBackground(false);
    auto* empty = new CenteredLabel(placeholder, Theme::Text::body, Label::Tone::secondary);
    m_pages->addWidget(empty);
    m_pages->addWidget(m_list);
    m_pages->setFixedHeight(listHeight);

    auto* add = new IconButton(Symbol::add, qtTrId("common.add"));
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(add);
    buttons->addWidget(m_removeButton);
    buttons->addStretch();

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 2, Theme::step * 2, Theme::step * 2, Theme::step * 2);
    column->addWidget(m_pages);
    column->addLayout(buttons);
    // Leaves room for the line that paintEvent() draws here: one step above it, one pixel for the
    // line, and one step below.
    column->setSpacing(Theme::step * 2 + 1);

    connect(add, &IconButton::clicked, this, [this] { start(addItem(), "adding to a list"); });
    connect(m_removeButton, &IconButton::clicked, this, &EditableListView::removeSelected);
    connect(m_list, &QListWidget::itemSelectionChanged, this, &EditableListView::updateControls);
    updateControls();
}

void EditableListView::paintEvent(QPaintEvent* event)
{
    DynamicBackgroundView::paintEvent(event);
    QPainter(this).fillRect(1, m_pages->geometry().bottom() + Theme::step + 1, width() - 2, 1,
                            QColor(Theme::Color::hairline));
}

void EditableListView::setAskForItem(AskForItem ask)
{
    m_askForItem = std::move(ask);
}

void EditableListView::setItems(const QStringList& items)
{
    m_list->clear();
    // Each item adds itself to the list, which then owns it.
    for (const QString& item : items)
        new QListWidgetItem(icon(m_icon), item, m_list);
    updateControls();
}

QStringList EditableListView::items() const
{
    QStringList items;
    for (int row = 0; row < m_list->count(); ++row)
        items.append(m_list->item(row)->text());
    return items;
}

Task<> EditableListView::addItem()
{
    if (!m_askForItem)
        co_return;
    // The view may be destroyed while the question is open. `self` has to be checked first after
    // waiting, because items() uses the view's members.
    const QPointer<EditableListView> self = this;
    const std::optional<QString> item = co_await m_askForItem();
    if (!self || !item || item->isEmpty() || items().contains(*item))
        co_return;
    setItems(items() << *item);
    Q_EMIT itemsChanged(items());
}

void EditableListView::removeSelected()
{
    // Deleting an item also takes it out of the list, so items() no longer contains it below.
    qDeleteAll(m_list->selectedItems());
    updateControls();
    Q_EMIT itemsChanged(items());
}

void EditableListView::updateControls()
{
    // False and true serve as page numbers: 0 is the placeholder and 1 the list, in the order in
    // which the constructor adds them.
    m_pages->setCurrentIndex(m_list->count() > 0);
    m_removeButton->setEnabled(!m_list->selectedItems().isEmpty());
}
