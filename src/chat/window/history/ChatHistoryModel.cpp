/*
 * Turns a list of conversations into the flat rows of a history list, with date headers between
 * them. A new list or query makes arrange() filter the conversations and build the rows again
 * within a model reset. Conversation rows hold just a position in `m_conversations`, which data()
 * and indexOf() look up, so the rows are valid only for the list they were built from.
 */
#include "chat/window/history/ChatHistoryModel.h"

#include "base/text/Text.h"
#include "ui/labels/PlainToolTip.h"

#include <algorithm>

namespace {

struct Group
{
    const char* title;
    QDateTime since;
};

/// The groups, from newest to oldest. The last one gets everything that is left.
std::array<Group, 5> groups(const QDateTime& now)
{
    // Today and yesterday begin at midnight, but the week and month count back from the current
    // time. On a Wednesday at 15:00, yesterday starts on Tuesday at 0:00 and this week on the
    // previous Wednesday at 15:00.
    const QDateTime today = now.date().startOfDay();
    return {{
        {QT_TRID_NOOP("chat.today"), today},
        {QT_TRID_NOOP("chat.yesterday"), today.addDays(-1)},
        {QT_TRID_NOOP("chat.thisWeek"), now.addDays(-7)},
        {QT_TRID_NOOP("chat.thisMonth"), now.addMonths(-1)},
        {QT_TRID_NOOP("chat.older"), {}},
    }};
}

} // namespace

void ChatHistoryModel::setConversations(const QList<ChatConversation>& conversations)
{
    m_conversations = conversations;
    arrange();
}

void ChatHistoryModel::setQuery(const QString& query)
{
    // Ignores changes in surrounding spaces, because a needless reset would make the view lose its
    // current row.
    if (query.trimmed() == m_query)
        return;
    m_query = query.trimmed();
    arrange();
}

void ChatHistoryModel::arrange()
{
    beginResetModel();
    m_rows.clear();
    auto all = groups(QDateTime::currentDateTime());
    for (Group& group : all)
        group.since = group.since.toUTC(); // otherwise, each comparison would look up the time zone
    const Group* last = nullptr;
    for (qsizetype i = 0; i < m_conversations.size(); ++i) {
        const ChatConversation& conversation = m_conversations[i];
        if (!m_query.isEmpty() && !containsIgnoringCase(conversation.summary(), m_query))
            continue;
        // Takes the first group that fits, so the order of the groups matters. The search always
        // succeeds, because the last group has no valid date and accepts everything.
        const Group* const group = std::ranges::find_if(
            all, [&](const Group& one) { return !one.since.isValid() || conversation.updatedAt >= one.since; });
        // Adds a header when the group changes, so groups without matches get none. This relies on
        // conversations sorted from newest to oldest; otherwise, a header could appear twice.
        if (std::exchange(last, group) != group)
            m_rows.append({group->title});
        m_rows.append({nullptr, i});
    }
    endResetModel();
}

// The result is invalid if the query currently filters the conversation out.
QModelIndex ChatHistoryModel::indexOf(const QUuid& id) const
{
    const auto found = std::ranges::find_if(
        m_rows, [&](const Row& row) { return !row.header && m_conversations[row.conversation].id == id; });
    return found == m_rows.end() ? QModelIndex() : index(int(found - m_rows.begin()));
}

int ChatHistoryModel::rowCount(const QModelIndex& parent) const
{
    // Rows have no children, as headers are ordinary rows of the same list.
    return parent.isValid() ? 0 : int(m_rows.size());
}

QVariant ChatHistoryModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid()) // on the Copy shortcut, the view asks for the current row even if there's none
        return {};
    const Row& row = m_rows[index.row()];
    // Answered before the rows are told apart, because it applies to both kinds.
    if (role == isHeaderRole)
        return row.header != nullptr;
    if (row.header)
        return role == Qt::DisplayRole ? qtTrId(row.header) : QVariant();
    const ChatConversation& conversation = m_conversations[row.conversation];
    switch (role) {
    case Qt::DisplayRole:
        return conversation.summary();
    case Qt::ToolTipRole:
        return plainToolTip(conversation.summary());
    case updatedRole:
        return conversation.updatedAt;
    case isUnstoredRole:
        return conversation.skipsHistory;
    case idRole:
        return conversation.id;
    default:
        return {};
    }
}

Qt::ItemFlags ChatHistoryModel::flags(const QModelIndex& index) const
{
    // The view also asks about the clicked row if the click has already changed the list.
    return !index.isValid() || m_rows[index.row()].header ? Qt::NoItemFlags : Qt::ItemIsEnabled | Qt::ItemIsSelectable;
}
