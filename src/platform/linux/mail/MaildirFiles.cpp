/*
 * Lists the files of a Maildir mailbox and hands them out by time of delivery, without opening
 * them. The constructor puts all names into a heap, which is cheaper than sorting them if only the
 * newest are wanted. `takeNewest` then empties it one second at a time, and asks for modification
 * times only where several files share a second. The list isn't refreshed, so later renames go
 * unnoticed.
 */
#include "platform/linux/mail/MaildirFiles.h"

#include "base/AppPaths.h"
#include "base/Error.h"

#include <algorithm>
#include <dirent.h>
#include <QFileInfo>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace {
constexpr qint64 nanosecondsPerSecond = 1'000'000'000;
}

bool isMaildir(const QString& folder)
{
    return QFileInfo(folder + u"/cur"_s).isDir();
}

MaildirFiles::MaildirFiles(const QString& mailbox, bool isOnlyNew) : m_mailbox(mailbox)
{
    // Read new/ before cur/, because email programs move files in that direction. This way, none is missed.
    readFolder(true);
    if (!isOnlyNew)
        readFolder(false);
    std::ranges::make_heap(m_heap, {}, &File::deliveryTime);
}

void MaildirFiles::readFolder(bool isNew)
{
    const QByteArray path = QFile::encodeName(m_mailbox + (isNew ? u"/new"_s : u"/cur"_s));
    const std::unique_ptr<DIR, int (*)(DIR*)> folder(::opendir(path.constData()), ::closedir);
    if (!folder)
        throw Error(qtTrId("mail.folderUnusable").arg(m_mailbox, AppPaths::settingsFile()));
    while (const dirent* const entry = ::readdir(folder.get())) {
        // This also skips the entries "." and "..".
        if (entry->d_name[0] == '.' || entry->d_type == DT_DIR)
            continue;
        char* end = nullptr;
        File file{std::strtoll(entry->d_name, &end, 10), isNew, entry->d_name};
        // Exactly ten digits and a dot count as a time, as in "1700000000.M1P2.host". For other
        // names, the modification time takes its place.
        if (*end != '.' || end - entry->d_name != 10) // the name doesn't start with the time
            file.deliveryTime = modificationTime(file) / nanosecondsPerSecond;
        m_heap.push_back(std::move(file));
    }
}

std::optional<MaildirFiles::File> MaildirFiles::takeNewest(const std::function<bool(const File&)>& isRuledOut)
{
    // Goes on to the next older second if all files of this one were ruled out.
    while (m_sameSecondFiles.empty()) {
        if (m_heap.empty())
            return {};
        for (const qint64 newestSecond = m_heap.front().deliveryTime;
             !m_heap.empty() && m_heap.front().deliveryTime == newestSecond;) {
            // The projection must be the one that built the heap. The latest file moves to the
            // back, where it can be taken out.
            std::ranges::pop_heap(m_heap, {}, &File::deliveryTime);
            if (!isRuledOut || !isRuledOut(m_heap.back()))
                m_sameSecondFiles.push_back(std::move(m_heap.back()));
            m_heap.pop_back();
        }
        if (m_sameSecondFiles.size() > 1) {
            for (File& file : m_sameSecondFiles)
                file.modificationTime = modificationTime(file);
            // The name decides between equal times, so the order doesn't depend on that of the
            // folder.
            std::ranges::sort(m_sameSecondFiles, {},
                              [](const File& file) { return std::tie(file.modificationTime, file.name); });
        }
    }
    const File newest = std::move(m_sameSecondFiles.back());
    m_sameSecondFiles.pop_back();
    return newest;
}

std::optional<QString> MaildirFiles::find(const QString& id) const
{
    const std::string fileName = QFile::encodeName(id).toStdString();
    const std::string flaggedPrefix = fileName + ":2,";
    // A common beginning isn't enough: "170.a" must not find "170.ab:2,S". Files that `takeNewest`
    // has already removed from the heap aren't found.
    const auto found = std::ranges::find_if(
        m_heap, [&](const File& file) { return file.name == fileName || file.name.starts_with(flaggedPrefix); });
    return found == m_heap.end() ? std::nullopt : std::optional(pathOf(*found));
}

QByteArray MaildirFiles::bytePathOf(const File& file) const
{
    return m_bytePath + (file.isNew ? "/new/" : "/cur/") + file.name.c_str();
}

qint64 MaildirFiles::modificationTime(const File& file) const
{
    struct stat status = {};
    ::stat(bytePathOf(file).constData(), &status); // a missing file counts as the oldest
    return status.st_mtim.tv_sec * nanosecondsPerSecond + status.st_mtim.tv_nsec;
}
