/*
 * Recognizes special mailboxes by comparing a single folder name with fixed lists in many
 * languages. The name is case-folded and has to equal a whole entry, so "Trash" is recognized, but
 * "Trash 2024" isn't. The functions keep no state and can be called in any order. Mailboxes uses
 * them to find an account's trash and sent mailboxes, and to settle which of several candidates is
 * meant.
 */
#include "platform/linux/mail/MailboxNames.h"

#include <algorithm>
#include <span>

namespace {
// A new entry has to be in case-folded form, because only the name being looked up is folded. A
// word that could also be a person's name belongs in mayBePersonName as well. Otherwise, a mailbox
// named after that person competes with the real trash on equal terms.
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

// The order of the entries doesn't matter, as a match anywhere in the list counts. When an account
// has several matching mailboxes, Mailboxes::sent chooses by their newest email, not by this list.
constexpr QStringView sentNames[] = {
    u"sent",
    u"sent items",
    u"sent mail",
    u"sent messages",
    u"sent-mail",
    // German, French, Spanish, Portuguese, Italian, Dutch
    u"gesendet",
    u"gesendete elemente",
    u"gesendete objekte",
    u"gesendete nachrichten",
    u"envoyés",
    u"messages envoyés",
    u"éléments envoyés",
    u"enviados",
    u"elementos enviados",
    u"itens enviados",
    u"e-mails enviados",
    u"posta inviata",
    u"inviata",
    u"inviati",
    u"verzonden",
    u"verzonden items",
    u"verzonden berichten",
    // Polish, Czech, Slovak, Hungarian, Romanian, Croatian
    u"wysłane",
    u"elementy wysłane",
    u"odeslané",
    u"odeslaná pošta",
    u"odoslané",
    u"odoslaná pošta",
    u"elküldött",
    u"elküldött levelek",
    u"elküldött elemek",
    u"elküldött üzenetek",
    u"trimise",
    u"mesaje trimise",
    u"elemente trimise",
    u"poslano",
    u"poslane stavke",
    // Danish, Norwegian, Swedish, Finnish
    u"sendt",
    u"sendt post",
    u"sendte elementer",
    u"skickat",
    u"skickade objekt",
    u"lähetetyt",
    // Turkish, Greek, Russian, Ukrainian, Bulgarian
    u"gönderilmiş öğeler",
    u"gönderilmiş postalar",
    u"gönderilenler",
    u"απεσταλμένα",
    u"отправленные",
    u"надіслані",
    u"изпратени",
    // Chinese, Japanese, Korean, Arabic, Hebrew, Thai, Vietnamese, Indonesian
    u"已发送",
    u"已发送邮件",
    u"已发邮件",
    u"已傳送的郵件",
    u"寄件備份",
    u"送信済み",
    u"送信済みメール",
    u"送信済みアイテム",
    u"보낸 편지함",
    u"보낸메일함",
    u"المرسل",
    u"البريد المرسل",
    u"العناصر المرسلة",
    u"דואר יוצא",
    u"פריטים שנשלחו",
    u"ส่งแล้ว",
    u"đã gửi",
    u"thư đã gửi",
    u"terkirim",
};

bool isAmong(std::span<const QStringView> names, const QString& name)
{
    // Names that the caller has already folded, as Mailboxes does, can be folded again without
    // harm.
    return std::ranges::find(names, name.toCaseFolded()) != names.end();
}
} // namespace

bool MailboxNames::isInbox(const QString& name)
{
    // Expects the bare name: "INBOX" matches, but "INBOX/Work" doesn't.
    return name.compare(u"inbox", Qt::CaseInsensitive) == 0;
}

bool MailboxNames::isTrash(const QString& name)
{
    return isAmong(trashNames, name);
}

bool MailboxNames::mayBePersonName(const QString& name)
{
    // These words are in trashNames too. Mailboxes::trash asks this question only about names that
    // isTrash has accepted, so a word that's missing there would have no effect here.
    constexpr QStringView names[] = {u"bin", u"kuka"};
    return isAmong(names, name);
}

bool MailboxNames::isSent(const QString& name)
{
    return isAmong(sentNames, name);
}
