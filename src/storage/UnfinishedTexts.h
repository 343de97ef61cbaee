#pragma once

#include "storage/ChatAttachment.h"
#include "storage/SealedStore.h"

#include <QDateTime>

struct UnfinishedText
{
    enum class Kind {
        request, ///< Quorin is working on it, or was when it quit
        action,  ///< a line about an action that Quorin may not have finished
        unsent,  ///< was in a window's field when Quorin quit
        draft,   ///< is in a window's field, or was when the window closed
    };

    QUuid id = QUuid::createUuid();
    Kind kind = Kind::request;
    QString text;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    /// The files that are attached to the chat's draft, with their contents. The originals may be deleted in the
    /// meantime.
    QList<ChatAttachment> files = {};

    bool isEmpty() const { return text.isEmpty() && files.isEmpty(); }
};

/// What the user has typed for Quorin, until it's answered or they throw it away. It's encrypted on disk, so that they
/// don't lose it if Quorin quits or crashes, even without the clipboard history.
class UnfinishedTexts : public SealedStore<UnfinishedText>
{
public:
    static UnfinishedTexts& shared();

    UnfinishedTexts(const QString& folder, KeychainManager& keychain);

    /// Windows that remember their text, even after a restart.
    enum class Panel { request, instruction, wizard, chat };
    QString draft(Panel panel) const { return draftWithFiles(panel).text; }
    UnfinishedText draftWithFiles(Panel panel) const;
    void setDraft(Panel panel, const QString& text, const QList<ChatAttachment>& files = {});

    /// Keeps a request until the returned pointer and its copies are destroyed.
    std::shared_ptr<const QString> keep(const QString& request);
    /// Keeps these texts, and drops the ones of the same kind from the previous call.
    void replace(UnfinishedText::Kind kind, QStringList texts);
    /// Call this when Quorin quits, before it cancels requests. From now on, `forget` does nothing.
    void keepAll() { m_keepsAll = true; }
    void forget(QUuid id);

    /// The texts from earlier runs of Quorin, except for drafts. Empty until the store is loaded.
    QList<UnfinishedText> leftOver() const;

private:
    void discard(QUuid id);

    QList<QUuid> m_keptIds; ///< everything that this run kept, except for drafts
    bool m_keepsAll = false;
};
