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
    QList<ThunderbirdProfile> profiles{
        {.folder = home.filePath(u".thunderbird"_s), .command = {u"thunderbird"_s}, .outbox = QDir::tempPath()},
        {.folder = snap + u"/.thunderbird"_s, .command = {u"snap"_s, u"run"_s, u"thunderbird"_s}, .outbox = snap},
    };
    const QDir flatpaks(home.filePath(u".var/app"_s));
    for (const QString& id :
         flatpaks.entryList({u"org.mozilla.thunderbird*"_s}, QDir::Dirs)) { // the filter ignores case
        const QString appFolder = flatpaks.filePath(id);
        profiles.append(
            {.folder = appFolder + u"/.thunderbird"_s, .command = {u"flatpak"_s, u"run"_s, id}, .outbox = appFolder});
    }
    return profiles;
}

QString textOf(const QString& path)
{
    return QString::fromUtf8(readFileIfPossible(path)); // that version may not be installed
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
    QHash<QString, QString> values;
    for (const QRegularExpressionMatch& match : line.globalMatch(textOf(profile + u"/prefs.js"_s)))
        values.insert(match.captured(1), match.captured(2).replace(escape, uR"(\1)"_s));
    return values;
}

/// In the order in which Thunderbird shows the accounts.
QList<ThunderbirdProfile::Inbox> inboxesIn(const QString& profile)
{
    const QHash<QString, QString> values = preferences(profile);
    const auto value = [&](const QString& kind, const QString& key, const QString& name) {
        return values.value(u"mail.%1.%2.%3"_s.arg(kind, key, name));
    };
    QList<ThunderbirdProfile::Inbox> inboxes;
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
                inboxes.append({mbox, value(u"identity"_s, identity, u"useremail"_s)});
        }
    }
    return inboxes;
}
} // namespace

bool ThunderbirdProfile::anyExists()
{
    return std::ranges::any_of(thunderbirds(), [](const ThunderbirdProfile& profile) {
        return QFile::exists(profile.folder + u"/profiles.ini"_s);
    });
}

std::optional<ThunderbirdProfile> ThunderbirdProfile::inUse()
{
    static const QRegularExpression path(u"^(?:Default|Path)=(.+)$"_s, QRegularExpression::MultilineOption);
    QList<ThunderbirdProfile> used;
    for (ThunderbirdProfile profile : thunderbirds()) {
        const QDir profiles(profile.folder);
        const QString installs = textOf(profiles.filePath(u"installs.ini"_s));
        const QString profileList =
            installs.isEmpty() ? textOf(profiles.filePath(u"profiles.ini"_s)) : installs; // a Snap has no installs.ini
        for (const QRegularExpressionMatch& match : path.globalMatch(profileList)) {
            profile.folder = profiles.absoluteFilePath(match.captured(1).trimmed());
            profile.inboxes = inboxesIn(profile.folder);
            if (!profile.inboxes.isEmpty())
                used << profile;
        }
    }
    const auto latest = std::ranges::max_element(
        used, {}, [](const ThunderbirdProfile& profile) { return lastChange(profile.folder + u"/prefs.js"_s); });
    return latest == used.end() ? std::nullopt : std::optional(*latest);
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
    QDateTime latest;
    for (const Inbox& inbox : inboxes)
        latest = std::max(latest, lastChange(inbox.mbox));
    return latest;
}
