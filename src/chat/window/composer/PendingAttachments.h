#pragma once

#include "base/Task.h"
#include "storage/ChatAttachment.h"

#include <QWidget>

class AttachmentTag;
class QHBoxLayout;

/// The files for the next question, as a row of tags. Hidden if there are none.
class PendingAttachments : public QWidget
{
    Q_OBJECT

public:
    PendingAttachments();

    /// Reads the files one after another. Tells the user which ones can't be attached.
    void add(const QStringList& paths);
    /// Tells the user that a pasted image can't be attached, either.
    void rejectPicture();
    /// The files that have been read.
    QList<ChatAttachment> files() const;
    /// Returns the files, and empties the row.
    QList<ChatAttachment> take();
    void putBack(const QList<ChatAttachment>& attachments);
    bool isReading() const;

Q_SIGNALS:
    void isReadingChanged();

private:
    struct Entry
    {
        QString path; ///< empty if the file was put back
        ChatAttachment attachment;
        bool hasBeenRead = false;
        AttachmentTag* tag = nullptr;
    };

    /// Returns the tag for the new entry.
    AttachmentTag* add(Entry entry);
    /// Returns the file's name. If another file has the same name, adds as many folders as necessary to distinguish
    /// them.
    QString nameOf(const QString& path) const;
    /// `refusals` are the messages for files that aren't read at all.
    Task<> read(QList<std::pair<QString, AttachmentTag*>> files, QStringList refusals);
    void remove(const AttachmentTag* tag);

    QHBoxLayout* m_layout;
    QList<Entry> m_entries;
};
