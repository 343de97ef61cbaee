#include "platform/linux/mail/Mailboxes.h"

#include "base/Error.h"
#include "platform/linux/mail/MaildirFiles.h"

#include <algorithm>
#include <QDir>
#include <unicode/ucnv.h>

using namespace Qt::StringLiterals;

namespace {
using Mailbox = Mailboxes::Mailbox;

/// How mail programs and servers call the trash. Where its folder is marked as such, only the server knows it.
constexpr QStringView trashNames[] = {
    u"trash",
    u"deleted items",
    u"deleted messages",
    u"deleted",
    u"bin",
    u"trash can",
    u"recycle bin",
    // German, French, Spanish, Portuguese, Italian, Dutch
    u"papierkorb",
    u"gelöschte elemente",
    u"gelöschte objekte",
    u"gelöscht",
    u"corbeille",
    u"éléments supprimés",
    u"messages supprimés",
    u"papelera",
    u"papelera de reciclaje",
    u"elementos eliminados",
    u"eliminados",
    u"lixeira",
    u"lixo",
    u"itens excluídos",
    u"itens eliminados",
    u"cestino",
    u"posta eliminata",
    u"elementi eliminati",
    u"prullenbak",
    u"verwijderde items",
    // Polish, Czech, Slovak, Hungarian, Romanian, Croatian
    u"kosz",
    u"elementy usunięte",
    u"koš",
    u"odstraněná pošta",
    u"kôš",
    u"odstránená pošta",
    u"kuka",
    u"lomtár",
    u"törölt elemek",
    u"coș de gunoi",
    u"elemente șterse",
    u"smeće",
    u"otpad",
    u"izbrisane stavke",
    // Danish, Norwegian, Swedish, Finnish
    u"papirkurv",
    u"slettet post",
    u"slettede elementer",
    u"papperskorgen",
    u"papperskorg",
    u"borttaget",
    u"borttagna objekt",
    u"roskakori",
    u"poistetut",
    // Turkish, Greek, Russian, Ukrainian, Bulgarian
    u"çöp kutusu",
    u"çöp",
    u"silinmiş öğeler",
    u"κάδος απορριμμάτων",
    u"διαγραμμένα στοιχεία",
    u"корзина",
    u"удаленные",
    u"удалённые",
    u"кошик",
    u"видалені",
    u"кошче",
    u"изтрити елементи",
    // Chinese, Japanese, Korean, Arabic, Hebrew, Thai, Vietnamese, Indonesian
    u"已删除邮件",
    u"已删除",
    u"已刪除的郵件",
    u"垃圾桶",
    u"废纸篓",
    u"ゴミ箱",
    u"削除済みアイテム",
    u"휴지통",
    u"지운 편지함",
    u"سلة المهملات",
    u"المهملات",
    u"العناصر المحذوفة",
    u"אשפה",
    u"פריטים שנמחקו",
    u"ถังขยะ",
    u"thùng rác",
    u"sampah",
};

bool isMailbox(const QString& folder)
{
    return QFileInfo(folder + u"/cur"_s).isDir();
}

QStringList foldersIn(const QString& folder)
{
    QStringList names = QDir(folder).entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot);
    for (const char* own : {"cur", "new", "tmp"})
        names.removeAll(QLatin1String(own));
    return names;
}

/// On disk the names are spelled as on the server: "Gel&APY-scht" for "Gelöscht".
constexpr char serverSpelling[] = "IMAP-mailbox-name";

QString decoded(const QString& name)
{
    const QByteArray bytes = name.toUtf8();
    QString text(bytes.size(), Qt::Uninitialized);
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open(serverSpelling, &status), ucnv_close);
    const int length = ucnv_toUChars(converter.get(), reinterpret_cast<UChar*>(text.data()), int(text.size()),
                                     bytes.data(), int(bytes.size()), &status);
    const bool isSpelledSo = U_SUCCESS(status) && !text.first(length).contains(QChar::ReplacementCharacter);
    return isSpelledSo ? text.first(length) : name;
}

QString encoded(const QString& name)
{
    QByteArray bytes(8 * name.size() + 8, Qt::Uninitialized);
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open(serverSpelling, &status), ucnv_close);
    const int length = ucnv_fromUChars(converter.get(), bytes.data(), int(bytes.size()),
                                       reinterpret_cast<const UChar*>(name.data()), int(name.size()), &status);
    return U_SUCCESS(status) ? QString::fromLatin1(bytes.first(length)) : name;
}

bool isInbox(const QString& name)
{
    return name.compare(u"inbox", Qt::CaseInsensitive) == 0;
}

/// Those in a folder and, as far as names of folders go on servers, in those below it.
QList<Mailbox> mailboxesIn(const QString& folder, const QString& inbox, const QString& above = {}, int depth = 0)
{
    constexpr int deepest = 3;
    QList<Mailbox> found;
    const QStringList names = foldersIn(folder);
    if (depth > 0 && std::ranges::any_of(names, isInbox)) // another account
        return {};
    const bool mayHide = depth > 0 && !isMailbox(folder);
    for (const QString& name : names) {
        const QString path = folder + u'/' + name;
        const bool isHidden = name.startsWith(u'.');
        if (path == inbox || (isHidden && !mayHide))
            continue;
        const QString shown = above + decoded(isHidden ? name.sliced(1) : name);
        if (isMailbox(path))
            found.append({path, shown});
        if (depth < deepest)
            found.append(mailboxesIn(path, inbox, shown + u'/', depth + 1));
    }
    return found;
}

QList<Mailbox> dottedMailboxesIn(const QString& inbox)
{
    QList<Mailbox> found;
    for (const QString& name : foldersIn(inbox)) {
        if (const QString path = inbox + u'/' + name; name.startsWith(u'.') && isMailbox(path))
            found.append({path, decoded(name.sliced(1).replace(u'.', u'/'))});
    }
    return found;
}

/// Some tools write "Gmail.Trash" for "Gmail/Trash".
QString lastPartOf(const Mailbox& mailbox)
{
    return mailbox.name.section(u'/', -1).section(u'.', -1).toCaseFolded();
}

/// Where a server keeps all folders below the inbox, it takes no other: "INBOX.".
QString commonBeginning(const QList<Mailbox>& mailboxes)
{
    const QString beginning = u"INBOX."_s;
    const auto hasIt = [&](const Mailbox& each) { return each.name.startsWith(beginning, Qt::CaseInsensitive); };
    return !mailboxes.isEmpty() && std::ranges::all_of(mailboxes, hasIt)
               ? mailboxes.first().name.first(beginning.size())
               : QString();
}

bool isTrashName(const QString& name)
{
    return std::ranges::find(trashNames, name.toCaseFolded()) != std::end(trashNames);
}

/// In seconds since 1970; of one that is empty or can't be read the lowest number.
qint64 newestIn(const Mailbox& mailbox)
{
    try {
        if (const auto newest = MaildirFiles(mailbox.path, false).takeNewest())
            return newest->delivered;
    } catch (const Error&) { // another one will do
    }
    return std::numeric_limits<qint64>::min();
}
} // namespace

Mailboxes::Mailboxes(const QString& inbox) : m_inbox(inbox)
{
    const QFileInfo folder(inbox);
    const bool hasOwnFolder = folder.path() != QDir::homePath(); // which else holds all that the user has
    const QList<Mailbox> beside = hasOwnFolder ? mailboxesIn(folder.path(), inbox) : QList<Mailbox>();
    const QList<Mailbox> inside = mailboxesIn(inbox, inbox);
    const QList<Mailbox> dotted = dottedMailboxesIn(inbox);
    if (dotted.size() > beside.size() + inside.size()) {
        m_all = dotted;
        return;
    }
    m_all = beside + inside;
    if (!beside.isEmpty() || (inside.isEmpty() && hasOwnFolder && isInbox(folder.fileName())))
        m_form = Form::beside;
    else if (!inside.isEmpty())
        m_form = Form::inside;
}

Mailboxes::Mailbox Mailboxes::find(const QString& name) const
{
    const QString wanted = name.toCaseFolded();
    if (isTrashName(wanted)) {
        const auto named = std::ranges::find(m_all, wanted, lastPartOf);
        if (wanted != u"trash" && named != m_all.end())
            return *named;
        if (const std::optional<Mailbox> found = trash())
            return *found;
    }
    auto found = std::ranges::find(m_all, wanted, [](const Mailbox& each) { return each.name.toCaseFolded(); });
    if (found == m_all.end())
        found = std::ranges::find(m_all, wanted, lastPartOf);
    if (found != m_all.end())
        return *found;
    const QString folder = m_form == Form::beside ? QFileInfo(m_inbox).path() : m_inbox;
    const QString whole = commonBeginning(m_all) + name;
    return {folder + (m_form == Form::dotted ? u"/."_s : u"/"_s) + encoded(whole), whole, false};
}

std::optional<Mailboxes::Mailbox> Mailboxes::trash() const
{
    QList<Mailbox> found = m_all;
    found.removeIf([](const Mailbox& each) { return !isTrashName(lastPartOf(each)); });
    if (found.isEmpty())
        return {};
    // An account that has changed its programs may have several: the one in use has the latest mails.
    return *std::ranges::max_element(found, {}, newestIn);
}
