/*
 * Keeps typed texts in an encrypted store, as drafts or as texts that are pending. A draft has a
 * fixed id for its panel, so `setDraft` overwrites it. Other texts get a random id, which `keep`
 * and `replace` also add to `m_keptIds`. That list separates this run's texts from those
 * `leftOver` returns. Removal goes through `discard`, and `forget` stops removing anything after
 * `keepAll`.
 */
#include "storage/UnfinishedTexts.h"

#include "base/AppPaths.h"
#include "base/EnumTable.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
using Kind = UnfinishedText::Kind;

// These names are written to disk, so changing one affects records that are already saved.
constexpr auto kindNames = enumTable<Kind, QStringView>({
    {Kind::request, u"request"},
    {Kind::action, u"action"},
    {Kind::unsent, u"unsent"},
    {Kind::draft, u"draft"},
});

QJsonArray toJson(const QList<ChatAttachment>& files)
{
    QJsonArray list;
    // The names are bound by position, so they must follow the order of ChatAttachment's fields,
    // as must the values in `filesFrom`.
    for (const auto& [name, content, isCut] : files)
        list.append(QJsonObject{{u"name"_s, name}, {u"content"_s, content}, {u"isCut"_s, isCut}});
    return list;
}

QList<ChatAttachment> filesFrom(const QList<JsonReader>& list)
{
    QList<ChatAttachment> files;
    for (const JsonReader& read : list)
        files.append({read.text(u"name"), read.text(u"content"), read.flag(u"isCut")});
    return files;
}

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
            QJsonObject content{{u"kind"_s, kindNames[int(text.kind)].toString()}, {u"text"_s, text.text}};
            // The key is left out if there are no files, so `fromRow` checks for it before reading
            // the list.
            if (!text.files.isEmpty())
                content.insert(u"files"_s, toJson(text.files));
            return SealedRow{text.id, {text.createdAt}, content};
        },
    .fromRow =
        [](const SealedRow& row) {
            const JsonReader read(row.content);
            return UnfinishedText{row.id, read.enumValue<Kind>(u"kind", kindNames), read.text(u"text"), row.dates[0],
                                  read.has(u"files") ? filesFrom(read.objects(u"files")) : QList<ChatAttachment>()};
        },
};

/// Always the same, so that a draft takes the place of the previous one, even if that hasn't been read yet.
QUuid idOf(UnfinishedTexts::Panel panel)
{
    // The same name gives the same UUID on each run. It contains the panel's number, such as
    // "draft 3" for `chat`, so reordering Panel would give saved drafts to other windows.
    return QUuid::createUuidV5(QUuid(), u"draft %1"_s.arg(int(panel)));
}
} // namespace

UnfinishedTexts& UnfinishedTexts::shared()
{
    // Never deleted, so that pointers from `keep` can still call `forget` while the program exits.
    static auto* const instance = new UnfinishedTexts(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

UnfinishedTexts::UnfinishedTexts(const QString& folder, KeychainManager& keychain)
    : SealedStore(format, folder, keychain)
{
}

UnfinishedText UnfinishedTexts::draftWithFiles(Panel panel) const
{
    return find(idOf(panel)).value_or(UnfinishedText());
}

void UnfinishedTexts::setDraft(Panel panel, const QString& text, const QList<ChatAttachment>& files)
{
    // Without a saved draft this is an empty text, so setting an empty draft then changes nothing
    // and returns early.
    const UnfinishedText saved = draftWithFiles(panel);
    if (text == saved.text && files == saved.files)
        return;
    const UnfinishedText draft{.id = idOf(panel), .kind = Kind::draft, .text = text, .files = files};
    if (draft.isEmpty())
        discard(draft.id);
    else
        saveSoon(draft);
}

std::shared_ptr<const QString> UnfinishedTexts::keep(const QString& request)
{
    const UnfinishedText kept{.text = request};
    m_keptIds.append(kept.id);
    saveSoon(kept);
    // The deleter runs once the last copy of the pointer is gone. It captures the id by value,
    // since `kept` is gone by then.
    return {new QString(request), [this, id = kept.id](const QString* text) {
                delete text;
                forget(id);
            }};
}

void UnfinishedTexts::replace(Kind kind, QStringList texts)
{
    for (const UnfinishedText& text : records()) {
        // Each record that stays uses up one equal text, so what remains in `texts` is new. With
        // "a" and "b" kept, a call with "b" and "c" discards "a", leaves "b" alone and saves "c"
        // below. Records from earlier runs aren't in `m_keptIds`, so they neither change nor use
        // up a text.
        if (text.kind == kind && m_keptIds.contains(text.id) && !texts.removeOne(text.text)) {
            m_keptIds.removeOne(text.id);
            discard(text.id);
        }
    }
    for (const QString& text : std::as_const(texts)) {
        const UnfinishedText kept{.kind = kind, .text = text};
        m_keptIds.append(kept.id);
        save(kept);
    }
}

void UnfinishedTexts::forget(QUuid id)
{
    // Requests that are canceled while quitting release their pointers, which leads here. Their
    // records have to stay for `leftOver` in the next run.
    if (m_keepsAll)
        return;
    m_keptIds.removeOne(id);
    discard(id);
}

// The replacement has the same id, so it overwrites the record, and it's a draft, so `leftOver`
// skips it.
void UnfinishedTexts::discard(QUuid id)
{
    // If the disk is full, an empty text takes the place of this one. It's written once there's space again.
    if (!remove(id))
        saveSoon({.id = id, .kind = Kind::draft, .text = {}});
}

QList<UnfinishedText> UnfinishedTexts::leftOver() const
{
    QList<UnfinishedText> texts = isLoaded() ? records() : QList<UnfinishedText>();
    // Drafts aren't in `m_keptIds`, so they have to be recognized by their kind.
    texts.removeIf(
        [this](const UnfinishedText& text) { return text.kind == Kind::draft || m_keptIds.contains(text.id); });
    return texts;
}
