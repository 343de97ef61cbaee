/*
 * Checks how the chat history turns a list of conversations into rows under date headings, and how
 * a search narrows them. Headings and chats share one flat list, so row numbers count both. The
 * same conversations are set twice to show that the query outlasts an update.
 */
#include "chat/window/history/ChatHistoryModel.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::ElementsAre;

namespace {
QStringList rows(const ChatHistoryModel& model)
{
    QStringList rows;
    for (int row = 0; row < model.rowCount(); ++row)
        rows.append(model.index(row).data().toString());
    return rows;
}

ChatConversation conversation(const QString& title, const QDateTime& updated)
{
    return {.updatedAt = updated.toUTC(), .aiSummary = title};
}
} // namespace

TEST(ChatHistoryModelTest, GroupsByDateAndSearchesTitles)
{
    const QDateTime now = QDateTime::currentDateTime();
    // This is 23:59 of the previous day. Shortly after midnight it is only minutes ago, but it
    // must still count as yesterday.
    const QDateTime lastMinuteOfYesterday = now.date().startOfDay().addSecs(-60);
    const QList<ChatConversation> all = {
        conversation(u"Leek soup"_s, now), conversation(u"Lisbon"_s, lastMinuteOfYesterday),
        conversation(u"Rust"_s, now.addDays(-6)), conversation(u"Bakery"_s, now.addDays(-10)),
        conversation(u"LEEKS"_s, now.addDays(-40))};
    ChatHistoryModel model;
    model.setConversations(all);
    EXPECT_THAT(rows(model), ElementsAre(u"Today"_s, u"Leek soup"_s, u"Yesterday"_s, u"Lisbon"_s, u"This Week"_s,
                                         u"Rust"_s, u"This Month"_s, u"Bakery"_s, u"Older"_s, u"LEEKS"_s));

    // The spaces around the query and the case of letters must not matter.
    model.setQuery(u" leek "_s);
    model.setConversations(all); // a new answer must not end the search
    EXPECT_THAT(rows(model), ElementsAre(u"Today"_s, u"Leek soup"_s, u"Older"_s, u"LEEKS"_s));
    // The headings Today and Older are counted, so the second match is in row 3.
    EXPECT_EQ(model.indexOf(all.last().id).row(), 3);
    EXPECT_FALSE(model.indexOf(all[1].id).isValid());
    EXPECT_FALSE(model.data({}, Qt::DisplayRole).isValid());
    EXPECT_EQ(model.flags({}), Qt::NoItemFlags);
}
