#include "actions/messages/MessagesActionProvider.h"

#include "actions/messages/MessagesDatabase.h"
#include "actions/messages/MessageText.h"
#include "base/Files.h"
#include "storage/SqliteError.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
QString dateOf(const ChatLine& line)
{
    return line.date.isEmpty() ? QString() : u" · "_s + MessageText::formatRelativeDate(line.date);
}

QString conversation(const QList<ChatLine>& newestFirst)
{
    QStringList entries;
    for (const ChatLine& line : newestFirst) {
        const QString senderName = line.sender.isEmpty() ? qtTrId("action.messages.unknown") : line.sender;
        if (!line.text.isEmpty())
            entries.prepend(u"**%1:** %2%3"_s.arg(line.isFromMe ? qtTrId("action.messages.me") : senderName, line.text,
                                                  dateOf(line)));
    }
    return entries.join(u"\n\n");
}

QString previewOf(const ChatLine& line)
{
    QStringList lines = line.text.split(u'\n');
    lines.removeIf([](const QString& each) { return each.trimmed().isEmpty(); });
    if (lines.isEmpty() && line.isReaction)
        lines << qtTrId("action.messages.reacted");
    else if (lines.isEmpty() && line.hasAttachments)
        lines << qtTrId("action.messages.attachment");
    return line.isFromMe && !lines.isEmpty() ? qtTrId("action.messages.you").arg(lines.join(u'\n')) : lines.join(u'\n');
}

QString summary(const QList<ChatLine>& chats, const ContactNames& names)
{
    QStringList entries;
    for (const ChatLine& chat : chats) {
        entries << u"**%1. %2**%3\n%4"_s
                       .arg(QString::number(entries.size() + 1), names.bestName(chat.chatName, chat.chatIdentifier),
                            dateOf(chat), previewOf(chat))
                       .trimmed();
    }
    return entries.join(u"\n\n");
}
} // namespace

MessagesActionProvider::MessagesActionProvider(const QString& database, const QString& contactsFolder)
    : m_database(expandHome(database)), m_contactsFolder(expandHome(contactsFolder))
{
}

std::optional<QString> MessagesActionProvider::problem() const
{
    const QFileInfo file(m_database);
    return file.isFile() && file.isReadable() ? std::nullopt : std::optional(qtTrId("action.messages.noDatabase"));
}

Task<std::optional<QString>> MessagesActionProvider::checkAvailability(std::stop_token)
{
    co_return std::nullopt; // `resolve` knows the action, so it can give a better explanation
}

Task<ActionTarget> MessagesActionProvider::resolve(ActionRequest request, std::stop_token)
{
    if (request.actionType == ActionType::send || request.actionType == ActionType::reply)
        throw Error(qtTrId("action.messages.cannotSend"));
    if (request.actionType == ActionType::react)
        throw Error(qtTrId("action.messages.cannotReact"));
    if (request.actionType != ActionType::read)
        throw Error(qtTrId("action.unsupported").arg(displayName(request.actionType)));
    if (const std::optional<QString> message = problem())
        throw Error(*message);
    co_return {};
}

Task<ActionResult> MessagesActionProvider::execute(ActionRequest request, ActionTarget, std::stop_token)
{
    try {
        const QString text = (co_await readMessages(request)).trimmed();
        if (text.isEmpty())
            co_return ActionResult::failed(qtTrId("action.messages.none"));
        ActionResult result = ActionResult::executed(text);
        result.gist = u"The user has read their messages, which you can't see."_s;
        co_return result;
    } catch (const SqliteError& error) {
        co_return ActionResult::failed(qtTrId("action.messages.queryFailed").arg(error.message()));
    }
}

Task<QString> MessagesActionProvider::readMessages(ActionRequest request)
{
    const qint64 limit = request.integer(u"limit"_s).value_or(20);
    QString chat = request.parameters.value(u"chatId"_s);
    if (chat.isEmpty())
        chat = request.parameters.value(u"recipient"_s);
    if (!chat.isEmpty()) {
        co_return conversation(co_await onWorker(
            [path = m_database, chat, limit] { return MessagesDatabase(path).messagesWith(chat, limit); }));
    }

    if (!m_names)
        m_names = co_await onWorker([folder = m_contactsFolder] { return ContactNames(Contacts::inFolder(folder)); });
    const auto chats = co_await onWorker([path = m_database, limit] { return MessagesDatabase(path).chats(limit); });
    co_return summary(chats, *m_names);
}
