#include "platform/linux/mail/ThunderbirdProfile.h"

#include "base/Files.h"

#include <algorithm>
#include <fcntl.h>
#include <QDir>
#include <QRegularExpression>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// All of this user's installations of Thunderbird, each with the folder of its profiles. Those from an app store can't
/// read other folders.
QList<ThunderbirdProfile> thunderbirds()
{
    const QDir home = QDir::home();
    const QString snap = home.filePath(u"snap/thunderbird/common"_s);
    QList<ThunderbirdProfile> found{
        {.folder = home.filePath(u".thunderbird"_s), .command = {u"thunderbird"_s}, .outbox = QDir::tempPath()},
        {.folder = snap + u"/.thunderbird"_s, .command = {u"snap"_s, u"run"_s, u"thunderbird"_s}, .outbox = snap},
    };
    const QDir flatpaks(home.filePath(u".var/app"_s));
    for (const QString& id : flatpaks.entryList({u"org.mozilla.thunderbird*"_s}, QDir::Dirs)) { // ignores case
        const QString own = flatpaks.filePath(id);
        found.append({.folder = own + u"/.thunderbird"_s, .command = {u"flatpak"_s, u"run"_s, id}, .outbox = own});
    }
    return found;
}

QString textOf(const QString& path)
{
    try {
        return QString::fromUtf8(readFile(path));
    } catch (const FileError&) { // that version isn't installed
        return {};
    }
}

QDateTime lastChange(const QString& path)
{
    return QFileInfo(path).lastModified();
}

QHash<QString, QString> preferences(const QString& profile)
{
    static const QRegularExpression line(uR"re(^user_pref\("([^"]+)", "((?:[^"\\]|\\.)*)"\);)re"_s,
                                         QRegularExpression::MultilineOption);
    static const QRegularExpression escape(uR"(\\(.))"_s);
    QHash<QString, QString> found;
    for (const QRegularExpressionMatch& match : line.globalMatch(textOf(profile + u"/prefs.js"_s)))
        found.insert(match.captured(1), match.captured(2).replace(escape, uR"(\1)"_s));
    return found;
}

/// In the order in which Thunderbird shows the accounts.
QList<ThunderbirdProfile::Inbox> inboxesIn(const QString& profile)
{
    const QHash<QString, QString> values = preferences(profile);
    const auto value = [&](const QString& kind, const QString& key, const QString& name) {
        return values.value(u"mail.%1.%2.%3"_s.arg(kind, key, name));
    };
    QList<ThunderbirdProfile::Inbox> found;
    for (const QString& account : values.value(u"mail.accountmanager.accounts"_s).split(u',', Qt::SkipEmptyParts)) {
        const QString server = value(u"account"_s, account, u"server"_s);
        if (!value(u"server"_s, server, u"deferred_to_account"_s).isEmpty()) // Thunderbird then hides its inbox
            continue;
        QString folder = value(u"server"_s, server, u"directory-rel"_s);
        folder = QDir::cleanPath(folder.replace(u"[ProfD]"_s, profile + u'/'));
        const QString identity = value(u"account"_s, account, u"identities"_s).section(u',', 0, 0);
        for (const char* const name : {"/INBOX", "/Inbox"}) {
            const QString mbox = folder + QLatin1String(name);
            if (!folder.isEmpty() && (QFile::exists(mbox) || QFile::exists(mbox + u".msf"_s)))
                found.append({mbox, value(u"identity"_s, identity, u"useremail"_s)});
        }
    }
    return found;
}
} // namespace

bool ThunderbirdProfile::anyExists()
{
    return std::ranges::any_of(
        thunderbirds(), [](const ThunderbirdProfile& each) { return QFile::exists(each.folder + u"/profiles.ini"_s); });
}

std::optional<ThunderbirdProfile> ThunderbirdProfile::inUse()
{
    static const QRegularExpression path(u"^(?:Default|Path)=(.+)$"_s, QRegularExpression::MultilineOption);
    QList<ThunderbirdProfile> found;
    for (ThunderbirdProfile each : thunderbirds()) {
        const QDir profiles(each.folder);
        const QString installs = textOf(profiles.filePath(u"installs.ini"_s));
        const QString profileList =
            installs.isEmpty() ? textOf(profiles.filePath(u"profiles.ini"_s)) : installs; // a Snap has no installs.ini
        for (const QRegularExpressionMatch& match : path.globalMatch(profileList)) {
            each.folder = profiles.absoluteFilePath(match.captured(1).trimmed());
            each.inboxes = inboxesIn(each.folder);
            if (!each.inboxes.isEmpty())
                found << each;
        }
    }
    const auto latest = std::ranges::max_element(
        found, {}, [](const ThunderbirdProfile& each) { return lastChange(each.folder + u"/prefs.js"_s); });
    return latest == found.end() ? std::nullopt : std::optional(*latest);
}

std::optional<QDateTime> ThunderbirdProfile::closedSince() const
{
    const int descriptor = ::open(QFile::encodeName(folder + u"/.parentlock"_s).constData(), O_RDONLY | O_CLOEXEC);
    struct flock lock = {.l_type = F_WRLCK, .l_whence = SEEK_SET};
    const bool isOpen = descriptor >= 0 && ::fcntl(descriptor, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
    ::close(descriptor);
    if (isOpen)
        return {};
    return lastChange(folder); // Thunderbird removes a link in this folder when it quits
}

QDateTime ThunderbirdProfile::lastDelivery() const
{
    QDateTime last;
    for (const Inbox& inbox : inboxes)
        last = std::max(last, lastChange(inbox.mbox));
    return last;
}
