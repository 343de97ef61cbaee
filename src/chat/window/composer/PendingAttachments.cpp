/*
 * Keeps the files for the next question, each as an entry with a tag in the row. An entry appears
 * at once, before its file has been read; read() then goes through the new files in turn and fills
 * in the text, or removes the entry and collects the reason. Entries can change during each wait,
 * so read() finds them again by their tag. Every change is announced with isReadingChanged, even
 * if isReading() still returns the same.
 */
#include "chat/window/composer/PendingAttachments.h"

#include "base/Log.h"
#include "chat/window/AttachmentTag.h"
#include "chat/window/composer/AttachmentReader.h"
#include "ui/Theme.h"
#include "ui/windows/Alert.h"

#include <algorithm>
#include <QFileInfo>
#include <QHBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr int maxFiles = 5;
} // namespace

PendingAttachments::PendingAttachments() : m_layout(new QHBoxLayout(this))
{
    m_layout->setSpacing(Theme::step + 2);
    m_layout->addStretch();
    hide();
}

void PendingAttachments::add(const QStringList& paths)
{
    QList<std::pair<QString, AttachmentTag*>> files;
    QStringList refusals;
    for (const QString& path : paths) {
        const auto same = std::ranges::find(m_entries, path, &Entry::path);
        // Done before the limit is checked, so the file frees its own place: with five files
        // attached, one of them can be attached again, but a sixth is refused.
        if (same != m_entries.end())
            remove(same->tag); // read it again, because the file may have changed
        if (m_entries.size() >= maxFiles) {
            logLine(u"[Quorin] Maximum attachment count (%1) reached"_s.arg(maxFiles));
            refusals.append(qtTrId("chat.tooManyFiles").arg(QFileInfo(path).fileName(), QString::number(maxFiles)));
        } else {
            files.append({path, add(Entry{.path = path, .attachment = {nameOf(path), {}}})});
        }
    }
    // Called even if all files were refused, because read() also shows the messages.
    start(read(files, refusals), "reading attached files");
}

void PendingAttachments::rejectPicture()
{
    start(read({}, {qtTrId("chat.unsupported").arg(qtTrId("chat.picture"))}), "refusing a picture");
}

QString PendingAttachments::nameOf(const QString& path) const
{
    QString name = QFileInfo(path).fileName();
    const auto hasSameName = [&](const Entry& entry) { return entry.attachment.name == name; };
    // With "notes.txt" taken, "/a/x/notes.txt" becomes "x/notes.txt", and if that is taken as
    // well, "a/x/notes.txt". The loop ends at the full path at the latest.
    for (int parts = 2; name != path && std::ranges::any_of(m_entries, hasSameName); ++parts)
        name = path.section(u'/', -parts);
    return name;
}

AttachmentTag* PendingAttachments::add(Entry entry)
{
    auto* const tag = entry.tag = new AttachmentTag(entry.attachment.name);
    tag->setRemovable();
    connect(tag, &AttachmentTag::removalRequested, this, [this, tag] { remove(tag); });
    m_layout->insertWidget(int(m_entries.size()), tag);
    m_entries.append(entry);
    show();
    Q_EMIT isReadingChanged();
    return tag;
}

Task<> PendingAttachments::read(QList<std::pair<QString, AttachmentTag*>> files, QStringList refusals)
{
    const QPointer<PendingAttachments> self(this);
    // Both parameters are copies that belong to the coroutine, so they outlast the call in add().
    for (const auto& [path, tag] : files) {
        std::optional<ChatAttachment> attachment;
        try {
            attachment = co_await AttachmentReader::read(path);
        } catch (const Error& error) {
            refusals.append(error.message());
        }
        if (!self)
            co_return;
        // Search only now, because an iterator from before the wait might be invalid. The tag may
        // be deleted by this time, so it's just compared, and not used until an entry is found.
        const auto entry = std::ranges::find(m_entries, tag, &Entry::tag);
        if (entry == m_entries.end()) // the user removed it in the meantime
            continue;
        if (attachment) {
            // The reader only knows the plain file name. Keep the one on the tag, which may
            // include folders.
            attachment->name = entry->attachment.name;
            entry->attachment = *attachment;
            entry->hasBeenRead = true;
            Q_EMIT isReadingChanged();
        } else {
            remove(tag);
        }
    }
    // One message for everything, after the last file: those over the limit first, then those that
    // couldn't be read.
    if (!refusals.isEmpty())
        co_await warn(qtTrId("chat.attachFileError"), refusals.join(u'\n'), this);
}

void PendingAttachments::remove(const AttachmentTag* tag)
{
    // The tag must still have an entry, since the result isn't checked.
    const auto entry = std::ranges::find(m_entries, tag, &Entry::tag);
    // Not deleted directly, because the call can come from the tag's own removalRequested signal.
    entry->tag->deleteLater();
    m_entries.erase(entry);
    setVisible(!m_entries.isEmpty());
    Q_EMIT isReadingChanged();
}

QList<ChatAttachment> PendingAttachments::files() const
{
    QList<ChatAttachment> files;
    for (const Entry& entry : m_entries) {
        if (entry.hasBeenRead)
            files.append(entry.attachment);
    }
    return files;
}

QList<ChatAttachment> PendingAttachments::take()
{
    QList<ChatAttachment> attachments;
    while (!m_entries.isEmpty()) {
        // Copied first, because remove() erases the entry. Unlike files(), this includes entries
        // that haven't been read and have no text yet, so check isReading() before, as
        // Composer::send() does.
        attachments.append(m_entries.first().attachment);
        remove(m_entries.first().tag);
    }
    return attachments;
}

void PendingAttachments::putBack(const QList<ChatAttachment>& attachments)
{
    // The text is already there, so these entries count as read and don't hold up sending.
    for (const ChatAttachment& attachment : attachments)
        add(Entry{.attachment = attachment, .hasBeenRead = true});
}

bool PendingAttachments::isReading() const
{
    // False for an empty row, as all_of() is true without entries.
    return !std::ranges::all_of(m_entries, &Entry::hasBeenRead);
}
