/*
 * Reads the update manifest, picks release notes in the user's language and compares version
 * numbers. `fromJson` is strict: a missing required text or a value of the wrong type throws an
 * `invalidResponse` error instead of giving a partly filled result. Optional members may be
 * missing or null.
 */
#include "updates/UpdateInfo.h"

#include "platform/Desktop.h"
#include "updates/UpdateError.h"

#include <QJsonDocument>
#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {

void require(bool isValid)
{
    if (!isValid)
        throw UpdateError(UpdateError::Kind::invalidResponse);
}

bool isAbsent(const QJsonValue& value)
{
    return value.isUndefined() || value.isNull();
}

QString text(const QJsonValue& value)
{
    require(value.isString());
    return value.toString();
}

std::optional<QString> optionalText(const QJsonValue& value)
{
    return isAbsent(value) ? std::nullopt : std::optional(text(value));
}

// A missing object gives an empty map, but a single value that isn't text rejects the whole
// manifest.
QMap<QString, QString> textsByLanguage(const QJsonValue& value)
{
    require(isAbsent(value) || value.isObject());
    const QJsonObject members = value.toObject();
    QMap<QString, QString> texts;
    for (auto member = members.begin(); member != members.end(); ++member)
        texts.insert(member.key(), text(member.value()));
    return texts;
}

// Pieces that aren't whole numbers are left out: "1.x.3" gives 1 and 3.
QList<qint64> numbersOf(const QString& version)
{
    QList<qint64> numbers;
    for (const QStringView piece : version.tokenize(u'.')) {
        bool isNumber = false;
        const qint64 number = piece.toLongLong(&isNumber);
        // `toLongLong` ignores spaces around a number, so the comparison is what rejects a piece
        // such as " 4".
        if (isNumber && piece == piece.trimmed())
            numbers << number;
    }
    return numbers;
}

} // namespace

UpdateInfo UpdateInfo::fromJson(const QByteArray& json)
{
    // Malformed JSON gives an empty object, so it fails at the first required member.
    const QJsonObject members = QJsonDocument::fromJson(json).object();
    return {.latest = text(members[u"latest"]),
            .downloadURL = text(members[u"downloadURL"]),
            .releaseNotes = optionalText(members[u"releaseNotes"]).value_or(QString()),
            .localizedReleaseNotes = textsByLanguage(members[u"localizedReleaseNotes"]),
            .minimumVersion = optionalText(members[u"minimumVersion"]),
            .releaseDate = optionalText(members[u"releaseDate"]).value_or(QString()),
            .signature = optionalText(members[u"signature"])};
}

QString UpdateInfo::resolvedReleaseNotes() const
{
    if (localizedReleaseNotes.isEmpty())
        return releaseNotes;
    // Each preferred language is tried in full, then without its region, then with any other
    // region, before the next one gets its turn. English comes last. For "fr-CA", that means
    // "fr-CA", "fr", and then a key such as "fr-FR".
    for (const QString& preferred : Desktop::shared().preferredLanguages() + QStringList{u"en"_s}) {
        const QString language = preferred.section(u'-', 0, 0);
        for (const QString& key : {preferred, language}) {
            if (localizedReleaseNotes.contains(key))
                return localizedReleaseNotes[key];
        }
        // For example, a user in Switzerland gets the German notes for Germany.
        for (const auto& [key, notes] : localizedReleaseNotes.asKeyValueRange()) {
            if (key.section(u'-', 0, 0) == language)
                return notes;
        }
    }
    // The map isn't empty here, and it's sorted, so this is the language whose key comes first in
    // the alphabet.
    return localizedReleaseNotes.first();
}

// The first number that differs decides. `value` returns 0 past the end of a list, so 2.4 equals
// 2.4.0 and is older than 2.4.1.
std::strong_ordering compareVersions(const QString& one, const QString& other)
{
    const QList<qint64> numbers = numbersOf(one);
    const QList<qint64> otherNumbers = numbersOf(other);
    for (qsizetype i = 0; i < std::max(numbers.size(), otherNumbers.size()); ++i) {
        if (numbers.value(i) != otherNumbers.value(i))
            return numbers.value(i) <=> otherNumbers.value(i);
    }
    return std::strong_ordering::equal;
}
