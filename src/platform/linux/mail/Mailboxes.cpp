/*
 * Finds the mailboxes that belong to an inbox and maps the names that users type to folders on
 * disk. The constructor scans the disk once, and the lookups work on that list, so a mailbox
 * created later isn't seen by the same object. Names are decoded for display and comparison, and
 * encoded again for the path of a new mailbox. Where several mailboxes serve as trash or sent
 * mailbox, their newest emails decide.
 */
#include "platform/linux/mail/Mailboxes.h"

#include "base/Error.h"
#include "platform/linux/mail/MailboxNames.h"
#include "platform/linux/mail/MaildirFiles.h"

#include <algorithm>
#include <functional>
#include <QDir>
#include <unicode/ucnv.h>

using namespace Qt::StringLiterals;

namespace {
using Mailbox = Mailboxes::Mailbox;
using MailboxNames::isInbox;

QStringList foldersIn(const QString& folder)
{
    // Hidden folders are needed because the mailboxes inside an inbox start with a dot. The three
    // names removed below are a Maildir's own folders, not mailboxes.
    QStringList names = QDir(folder).entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot);
    for (const char* maildirFolder : {"cur", "new", "tmp"})
        names.removeAll(QLatin1String(maildirFolder));
    return names;
}

/// On disk, names are encoded as on the server: "Gel&APY-scht" for "Gelöscht".
constexpr char imapConverter[] = "IMAP-mailbox-name";

QString decoded(const QString& name)
{
    const QByteArray bytes = name.toUtf8();
    // Decoding doesn't produce more UTF-16 units than there are bytes. A name such as "Work" fills
    // the buffer exactly, which ICU reports as a mere warning that U_SUCCESS accepts.
    QString text(bytes.size(), Qt::Uninitialized);
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open(imapConverter, &status), ucnv_close);
    const int length = ucnv_toUChars(converter.get(), reinterpret_cast<UChar*>(text.data()), int(text.size()),
                                     bytes.data(), int(bytes.size()), &status);
    // A folder name that isn't in the server's encoding, such as one in plain UTF-8, is kept as it
    // is.
    const bool isValidName = U_SUCCESS(status) && !text.first(length).contains(QChar::ReplacementCharacter);
    return isValidName ? text.first(length) : name;
}

QString encoded(const QString& name)
{
    // Leaves ample room: "ö" becomes the five bytes "&APY-", and 16 are reserved for it.
    QByteArray bytes(8 * name.size() + 8, Qt::Uninitialized);
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open(imapConverter, &status), ucnv_close);
    const int length = ucnv_fromUChars(converter.get(), bytes.data(), int(bytes.size()),
                                       reinterpret_cast<const UChar*>(name.data()), int(name.size()), &status);
    return U_SUCCESS(status) ? QString::fromLatin1(bytes.first(length)) : name;
}

/// The mailboxes next to an inbox and in their subfolders, as deep as servers usually nest them.
QList<Mailbox> mailboxesIn(const QString& folder, const QString& parentName = {}, int depth = 0)
{
    // Depth starts at 0, so names have up to four components, such as "a/b/c/d".
    constexpr int maxDepth = 3;
    QList<Mailbox> mailboxes;
    const QStringList names = foldersIn(folder);
    if (depth > 0 && std::ranges::any_of(names, isInbox)) // the folder is another account
        return {};
    for (const QString& name : names) {
        const QString path = folder + u'/' + name;
        if (name.startsWith(u'.'))
            continue;
        const QString fullName = parentName + decoded(name);
        // A folder that isn't a Maildir is still searched below, since it may merely group others,
        // as "[Gmail]" does. The inbox isn't listed, but its subfolders are, as "INBOX/Work".
        if (isMaildir(path) && !isInbox(fullName))
            mailboxes.append({path, fullName});
        if (depth < maxDepth)
            mailboxes.append(mailboxesIn(path, fullName + u'/', depth + 1));
    }
    return mailboxes;
}

/// The mailboxes inside an inbox, such as ".Invoices.2026".
QList<Mailbox> dottedMailboxesIn(const QString& inbox)
{
    QList<Mailbox> mailboxes;
    for (const QString& name : foldersIn(inbox)) {
        if (const QString path = inbox + u'/' + name; name.startsWith(u'.') && isMaildir(path))
            mailboxes.append({path, decoded(name.sliced(1).replace(u'.', u'/'))});
    }
    return mailboxes;
}

QString lastComponentOf(const Mailbox& mailbox)
{
    return mailbox.name.toCaseFolded().section(u'/', -1);
}

/// In seconds since 1970. The lowest possible number if the mailbox is empty or can't be read.
qint64 newestIn(const Mailbox& mailbox)
{
    try {
        if (const auto newest = MaildirFiles(mailbox.path, false).takeNewest())
            return newest->deliveryTime;
    } catch (const Error&) { // another mailbox will do
    }
    return std::numeric_limits<qint64>::min();
}

/// If the user has switched email programs, an account may have several mailboxes for the same purpose. The one in use
/// has the latest emails.
std::optional<Mailbox> inUse(const QList<Mailbox>& mailboxes)
{
    // Ties go to the first mailbox. A single candidate is returned without being compared, even if
    // it's empty.
    const auto newest = std::ranges::max_element(mailboxes, {}, newestIn);
    return newest == mailboxes.end() ? std::nullopt : std::optional(*newest);
}
} // namespace

Mailboxes::Mailboxes(const QString& inbox)
{
    const QFileInfo folder(inbox);
    // For "/mail/INBOX", the other mailboxes are folders in "/mail". For "/mail/work", they're
    // inside it, and their names start with a dot. New mailboxes follow the same layout.
    const bool areSiblings = isInbox(folder.fileName());
    m_mailboxes = areSiblings ? mailboxesIn(folder.path()) : dottedMailboxesIn(inbox);
    m_newMailbox = areSiblings ? folder.path() + u'/' : inbox + u"/."_s;
}

Mailboxes::Mailbox Mailboxes::find(const QString& name) const
{
    const QString foldedName = name.toCaseFolded();
    const bool isNamed =
        foldedName != u"trash" && std::ranges::find(m_mailboxes, foldedName, lastComponentOf) != m_mailboxes.end();
    // A request for "deleted items" finds a trash called "Papierkorb", unless a mailbox has the
    // requested name itself. The word "trash" skips that exception and means the trash in use. If
    // there's no trash, the normal search goes on.
    if (MailboxNames::isTrash(foldedName) && !isNamed) {
        if (const std::optional<Mailbox> trashMailbox = trash())
            return *trashMailbox;
    }
    const QString inbox = u"/inbox/"_s; // some email programs show mailboxes inside the inbox, and others next to it
    // An exact match takes precedence, so "Work" isn't ambiguous next to "Projects/Work".
    // Otherwise, the end of the path is enough: "inbox/work" finds "Work", and "work" finds
    // "Projects/Work". The slash in front keeps "work" from matching "Homework".
    const std::function<bool(const Mailbox&)> matchers[] = {
        [&](const Mailbox& mailbox) { return mailbox.name.toCaseFolded() == foldedName; },
        [&](const Mailbox& mailbox) { return (inbox + mailbox.name.toCaseFolded()).endsWith(u'/' + foldedName); },
    };
    for (const auto& matches : matchers) {
        QStringList names;
        const Mailbox* match = nullptr;
        for (const Mailbox& mailbox : m_mailboxes) {
            if (matches(mailbox)) {
                match = &mailbox;
                names << mailbox.name;
            }
        }
        if (names.size() == 1)
            return *match;
        if (match)
            throw Error(qtTrId("mail.whichMailbox").arg(name, names.join(u", ")));
    }
    // Only a mailbox without parent folders can be new. Nothing is created here: the result just
    // holds the path it would have, with false as its third value.
    if (name.contains(u'/'))
        throw Error(qtTrId("mail.noSuchMailbox").arg(name));
    return {m_newMailbox + encoded(name), name, false};
}

std::optional<Mailboxes::Mailbox> Mailboxes::trash() const
{
    QList<Mailbox> trashMailboxes = m_mailboxes;
    trashMailboxes.removeIf([](const Mailbox& mailbox) { return !MailboxNames::isTrash(lastComponentOf(mailbox)); });
    // Mailboxes such as "[Gmail]/Bin" are the server's own, so they aren't named after a person.
    const auto isAmbiguous = [](const Mailbox& mailbox) {
        return MailboxNames::mayBePersonName(lastComponentOf(mailbox)) && !mailbox.name.startsWith(u'[');
    };
    // Has to happen before the dates are compared, or a person's mailbox with newer emails could
    // win. With "Bin" and "Trash", "Bin" is dropped. If "Bin" is the only candidate, it stays.
    if (!std::ranges::all_of(trashMailboxes, isAmbiguous))
        trashMailboxes.removeIf(isAmbiguous);
    return inUse(trashMailboxes);
}

std::optional<Mailboxes::Mailbox> Mailboxes::sent() const
{
    QList<Mailbox> sentMailboxes = m_mailboxes;
    sentMailboxes.removeIf([](const Mailbox& mailbox) { return !MailboxNames::isSent(lastComponentOf(mailbox)); });
    return inUse(sentMailboxes);
}
