#pragma once

#include "base/Task.h"
#include "chat/ChatAttachment.h"

#include <QWidget>

class AttachmentTag;
class QHBoxLayout;

/// The files that go with the next question, in a row of tags. It is hidden while there are none.
class PendingAttachments : public QWidget
{
    Q_OBJECT

public:
    explicit PendingAttachments(QWidget* parent = nullptr);

    /// Reads the files one after the other and tells the user of those that can't go with a question.
    void add(const QStringList& paths);
    /// Tells that one that was pasted can't go with a question either.
    void refusePicture();
    /// Empties the row.
    QList<ChatAttachment> take();
    void putBack(const QList<ChatAttachment>& attachments);
    bool isReading() const;

Q_SIGNALS:
    void isReadingChanged();

private:
    struct Entry
    {
        QString path; ///< empty if it was put back
        ChatAttachment attachment;
        bool isRead = false;
        AttachmentTag* tag = nullptr;
    };

    /// Returns its new tag.
    AttachmentTag* add(Entry entry);
    /// A file's name, and if another one has that, as many folders before it as tell them apart.
    QString nameOf(const QString& path) const;
    /// `refusals` tell of the files that aren't read at all.
    Task<> read(QList<std::pair<QString, AttachmentTag*>> files, QStringList refusals);
    void remove(const AttachmentTag* tag);

    QHBoxLayout* m_layout;
    QList<Entry> m_entries;
};
