/*
 * Stores texts the user may still need, in a database that outlasts the app's run. A panel's draft
 * has a fixed ID and is overwritten, while other texts get their own records, whose IDs are in
 * `m_current` as long as they're in use. Records that are neither drafts nor in that list are what
 * `leftOver` returns.
 */
#include "dictation/typed/UnfinishedTexts.h"

#include "base/AppPaths.h"
#include "base/EnumTable.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
using Kind = UnfinishedText::Kind;

// These names are written into the records and looked up when they're read, so renaming one would
// leave existing records with an unknown kind.
constexpr auto kindNames = enumTable<Kind, QStringView>({
    {Kind::request, u"request"},
    {Kind::action, u"action"},
    {Kind::unsent, u"unsent"},
    {Kind::draft, u"draft"},
});

const SealedStoreFormat<UnfinishedText> format{
    .table = {.file = u"unfinished.db"_s,
              .table = u"unfinished_texts"_s,
              .dates = {u"created_at"_s},
              .keychainKeyName = u"UnfinishedTextsEncryptionKey"_s,
              .encryptFailureLabel = u"[Quorin] Unfinished text encryption failed"_s,
              .decryptFailureLabel = u"[Quorin] Unfinished text decryption failed"_s,
              .databaseName = u"unfinished texts"_s,
              .recordName = u"unfinished text"_s},
    .toRow =
        [](const UnfinishedText& text) {
            return SealedRow{
                text.id, {text.createdAt}, {{u"kind"_s, kindNames[int(text.kind)].toString()}, {u"text"_s, text.text}}};
        },
    .fromRow =
        [](const SealedRow& row) {
            const JsonReader read(row.content);
            return UnfinishedText{row.id, read.term<Kind>(u"kind", kindNames), read.text(u"text"), row.dates[0]};
        },
};

/// Always the same, so that a draft takes the place of the panel's previous one, even if that hasn't been read yet.
QUuid idOf(UnfinishedTexts::Panel panel)
{
    // The ID is a hash of the panel's number, such as "draft 0", so renumbering the panels would
    // give one the draft of another.
    return QUuid::createUuidV5(QUuid(), u"draft %1"_s.arg(int(panel)));
}
} // namespace

UnfinishedTexts& UnfinishedTexts::shared()
{
    static auto* const instance = new UnfinishedTexts(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

UnfinishedTexts::UnfinishedTexts(const QString& folder, KeychainManager& keychain)
    : SealedStore(format, folder, keychain)
{
}

QString UnfinishedTexts::draft(Panel panel) const
{
    const std::optional<UnfinishedText> draft = find(idOf(panel));
    return draft ? draft->text : QString();
}

void UnfinishedTexts::setDraft(Panel panel, const QString& text)
{
    // `DraftField::resume` gets here too, with the draft it has just read, and that needn't be
    // saved again.
    if (text == draft(panel))
        return;
    if (text.isEmpty())
        remove(idOf(panel));
    else
        saveSoon({idOf(panel), UnfinishedText::Kind::draft, text});
}

// The record lives as long as the returned pointer: when its last copy goes, the deleter frees the
// string and forgets the record. If the app ends before that, the record stays. The deleter uses
// `this`, so the store must outlive the pointer.
std::shared_ptr<const QString> UnfinishedTexts::keep(const QString& request)
{
    const UnfinishedText kept{.text = request};
    m_current.append(kept.id);
    saveSoon(kept);
    return {new QString(request), [this, id = kept.id](const QString* text) {
                delete text;
                forget(id);
            }};
}

// Makes this run's records of one kind match the list, and leaves those of earlier runs alone.
// Duplicates count: with "a", "a" and "b" stored, the list "a", "c" uses up one "a," removes the
// other and "b," and saves "c."
void UnfinishedTexts::replace(Kind kind, QStringList texts)
{
    for (const UnfinishedText& text : records()) {
        if (text.kind == kind && m_current.contains(text.id) && !texts.removeOne(text.text)) {
            m_current.removeOne(text.id);
            remove(text.id);
        }
    }
    for (const QString& text : std::as_const(texts)) {
        const UnfinishedText kept{.kind = kind, .text = text};
        m_current.append(kept.id);
        save(kept);
    }
}

void UnfinishedTexts::forget(QUuid id)
{
    // The ID stays in `m_current` as well, so `leftOver` doesn't return the text during this run.
    if (m_keepsAll)
        return;
    m_current.removeOne(id);
    remove(id);
}

QList<UnfinishedText> UnfinishedTexts::leftOver() const
{
    QList<UnfinishedText> texts = isLoaded() ? records() : QList<UnfinishedText>();
    texts.removeIf([this](const UnfinishedText& text) {
        return text.kind == UnfinishedText::Kind::draft || m_current.contains(text.id);
    });
    return texts;
}
