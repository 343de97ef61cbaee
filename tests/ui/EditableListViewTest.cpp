/*
 * Drives the list through its two buttons, with scripted answers in place of a dialog, and
 * compares the items and the announced changes. The fixture records each itemsChanged signal, so a
 * test also sees when nothing was announced.
 */
#include "ui/settings/EditableListView.h"

#include <gtest/gtest.h>
#include <QListWidget>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

struct EditableListViewTest : testing::Test
{
    EditableListView view{Symbol::folder, u"Nothing yet"_s, 100};
    // Found by their order in the view: the first adds, the second removes. Both have to be
    // declared after the view, because they're looked up in it.
    QPushButton* add = view.findChildren<QPushButton*>().at(0);
    QPushButton* remove = view.findChildren<QPushButton*>().at(1);
    QList<QStringList> changes;

    EditableListViewTest()
    {
        QObject::connect(&view, &EditableListView::itemsChanged, &view,
                         [this](const QStringList& items) { changes.append(items); });
    }

    // Answers at once without suspending. An empty optional stands for a canceled question.
    void enter(std::optional<QString> answer)
    {
        view.setAskForItem([answer]() -> Task<std::optional<QString>> { co_return answer; });
        add->click();
    }
};

} // namespace

TEST_F(EditableListViewTest, AddsOnlyNewItems)
{
    view.setItems({u"one"_s});
    // Only "two" and "One" are added: a duplicate, an empty text and no answer change nothing, and
    // case matters.
    for (const std::optional<QString>& answer : {std::optional(u"two"_s), std::optional(u"one"_s), std::optional(u""_s),
                                                 std::optional<QString>(), std::optional(u"One"_s)})
        enter(answer);
    EXPECT_EQ(view.items(), QStringList({u"one"_s, u"two"_s, u"One"_s}));
    EXPECT_EQ(changes, QList<QStringList>({{u"one"_s, u"two"_s}, {u"one"_s, u"two"_s, u"One"_s}}));
}

TEST_F(EditableListViewTest, RemovesSelectedItems)
{
    view.setItems({u"one"_s, u"two"_s, u"three"_s});
    EXPECT_FALSE(remove->isEnabled());
    auto* list = view.findChild<QListWidget*>();
    list->item(0)->setSelected(true);
    list->item(2)->setSelected(true);
    EXPECT_TRUE(remove->isEnabled());
    remove->click();
    // Both items go in a single change.
    EXPECT_EQ(changes, QList<QStringList>({{u"two"_s}}));
    EXPECT_FALSE(remove->isEnabled());
}
