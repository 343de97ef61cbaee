/*
 * Reads a job, given as a JSON object, into a `CodeGenerationRequest`. Tables of the type `Fields`
 * pair each key with a reader, and `record` goes through an object and lets the matching reader
 * store the value, down to the fields of entities. Unknown keys and values of the wrong type throw
 * a GenerationJobError instead of being skipped. Entities are read after everything else, because
 * they depend on whether the app has logins. `testId` and `settings` work on the same object,
 * independently of `request`.
 */
#include "codegen/headless/GenerationJob.h"

#include "codegen/design/entities/EntityDraft.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <functional>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
// The check has to come first, because `toString` turns a number or null into an empty string
// without any error.
QString text(const QString& field, const QJsonValue& value)
{
    if (!value.isString())
        throw GenerationJobError(qtTrId("codeGen.job.noText").arg(field));
    return value.toString();
}

bool flag(const QString& field, const QJsonValue& value)
{
    if (!value.isBool())
        throw GenerationJobError(qtTrId("codeGen.job.noFlag").arg(field));
    return value.toBool();
}

QJsonArray list(const QString& field, const QJsonValue& value)
{
    if (!value.isArray())
        throw GenerationJobError(qtTrId("codeGen.job.noList").arg(field));
    return value.toArray();
}

QStringList texts(const QString& field, const QJsonValue& value)
{
    QStringList texts;
    for (const QJsonValue& element : list(field, value))
        texts << text(field, element);
    return texts;
}

template <typename Option> Option option(const QString& field, const QJsonValue& value)
{
    const QString name = text(field, value);
    if (const std::optional<Option> option = optionFrom<Option>(name))
        return *option;
    QStringList known;
    for (const OptionNames& names : optionNames<Option>)
        known << names.name.toString();
    throw GenerationJobError(qtTrId("codeGen.job.unknownOption").arg(field, name, known.join(u", ")));
}

// A system that's listed twice is kept once, at its first position. An unknown one is still an
// error.
QList<TargetOS> systems(const QString& field, const QJsonValue& value)
{
    QList<TargetOS> systems;
    for (const QJsonValue& element : list(field, value)) {
        const auto system = option<TargetOS>(field, element);
        if (!systems.contains(system))
            systems << system;
    }
    return systems;
}

/// Only sets the path. `HeadlessCodeGenerator` unpacks the archive.
SpringInitializerConfig archive(const QString& field, const QJsonValue& value)
{
    return {.zipPath = text(field, value)};
}

/// The fields that an object can have, and how to read them. A wrong value throws a GenerationJobError.
template <typename Record>
using Fields = QList<std::pair<QString, std::function<void(Record&, const QString& field, const QJsonValue&)>>>;

/// Makes a reader for `Fields` that stores the value in `member`.
template <typename Record, typename Value> auto into(Value Record::* member, auto read)
{
    // Copies the member pointer and the reader, because the lambda outlives this call in a static
    // table. The value is read before it's stored, so the member stays as it was if the reader
    // throws.
    return [=](Record& record, const QString& field, const QJsonValue& value) { record.*member = read(field, value); };
}

// Keys that the object lacks leave their members at the defaults of `Record`, and nothing here
// notices them. Callers have to check the fields that they need.
template <typename Record> Record record(const QJsonObject& object, const Fields<Record>& fields)
{
    Record record;
    for (auto value = object.begin(); value != object.end(); ++value) {
        const auto field = std::ranges::find(fields, value.key(), [](const auto& field) { return field.first; });
        if (field == fields.end()) {
            QStringList known;
            for (const auto& field : fields)
                known << field.first;
            throw GenerationJobError(qtTrId("codeGen.job.unknownField").arg(value.key(), known.join(u", ")));
        }
        field->second(record, value.key(), value.value());
    }
    return record;
}

template <typename Record>
QList<Record> records(const QString& field, const QJsonValue& value, const Fields<Record>& fields)
{
    QList<Record> records;
    // An element that isn't an object becomes an empty one, and so a record without a name, which
    // `drafts` and `screens` reject.
    for (const QJsonValue& element : list(field, value))
        records << record(element.toObject(), fields);
    return records;
}

/// Without a label, people would see "Size cm" for "Size (cm)", and "Letzte reparatur" for "letzte Reparatur".
void keepWording(auto& draft)
{
    // "E-Mail" is compared as "EMail", so a hyphen that the identifier lacks doesn't count as a
    // difference.
    const QString letters = QString(draft.name).remove(u'-');
    const bool hasSeveralWords = draft.name.contains(u' ');
    // A label from the job is kept. Otherwise, the name itself becomes the label, and only its
    // first letter may change: "letzte Reparatur" gives "Letzte Reparatur".
    if (draft.label.isEmpty() && (hasSeveralWords || !Identifier::isSame(Identifier::from(draft.name), letters)))
        draft.label = draft.name.left(1).toUpper() + draft.name.mid(1);
}

/// Mistakes in a model's reply are corrected. In a job file, that would silently change the data, so they're errors.
QList<EntityDraft> drafts(const QString& field, const QJsonValue& value)
{
    using Field = EntityDraft::Field;
    static const Fields<Field> fieldReaders = {{u"name"_s, into(&Field::name, text)},
                                               {u"type"_s, into(&Field::type, text)},
                                               {u"required"_s, into(&Field::isRequired, flag)},
                                               {u"label"_s, into(&Field::label, text)}};
    static const auto fields = [](const QString& field, const QJsonValue& value) {
        return records(field, value, fieldReaders);
    };
    static const Fields<EntityDraft> entityReaders = {{u"name"_s, into(&EntityDraft::name, text)},
                                                      {u"pluralName"_s, into(&EntityDraft::pluralName, text)},
                                                      {u"fields"_s, into(&EntityDraft::fields, fields)},
                                                      {u"label"_s, into(&EntityDraft::label, text)}};
    QList<EntityDraft> drafts = records(field, value, entityReaders);
    for (EntityDraft& draft : drafts) {
        const bool lacksWord = std::ranges::any_of(
            draft.fields, [](const Field& field) { return field.name.isEmpty() || field.type.isEmpty(); });
        // The plural name, the labels and `required` may be missing, but an entity needs a name
        // and at least one field, and each field needs a name and a type.
        if (draft.name.isEmpty() || draft.fields.isEmpty() || lacksWord)
            throw GenerationJobError(qtTrId("codeGen.job.badEntity"));
        keepWording(draft);
        std::ranges::for_each(draft.fields, [](Field& draftField) { keepWording(draftField); });
    }
    return drafts;
}

QList<EntityDefinition> entities(const QString& field, const QJsonValue& value, bool withLogins)
{
    const QList<EntityDraft> entityDrafts = drafts(field, value);
    // All names are collected before any type is checked, so a field can refer to an entity
    // further down the list. With logins, the built-in user is a valid type, too.
    QStringList names = withLogins ? QStringList(EntityDefinition::authUser().name) : QStringList();
    for (const EntityDraft& draft : entityDrafts)
        names << Identifier::typeFrom(draft.name);
    for (const EntityDraft& draft : entityDrafts) {
        for (const EntityDraft::Field& field : draft.fields) {
            // Square brackets are left out of the check, so "[Book]" is looked up as "Book".
            if (!FieldType::parse(QString(field.type).remove(u'[').remove(u']'), names))
                throw GenerationJobError(qtTrId("codeGen.job.badType").arg(draft.name, field.name, field.type));
        }
    }
    return EntityDraft::finalize(entityDrafts, withLogins, {});
}

QList<ScreenDefinition> screens(const QString& field, const QJsonValue& value)
{
    using Screen = ScreenDefinition;
    static const Fields<Screen> fields = {{u"name"_s, into(&Screen::name, text)},
                                          {u"purpose"_s, into(&Screen::purpose, text)},
                                          {u"modelsUsed"_s, into(&Screen::modelsUsed, texts)},
                                          {u"navigatesTo"_s, into(&Screen::navigatesTo, texts)},
                                          {u"uiElements"_s, into(&Screen::uiElements, texts)},
                                          {u"openedWith"_s, into(&Screen::openedWith, text)},
                                          {u"title"_s, into(&Screen::title, text)}};
    const QList<Screen> screens = records(field, value, fields);
    if (std::ranges::any_of(screens, &QString::isEmpty, &Screen::name))
        throw GenerationJobError(qtTrId("codeGen.job.badScreen"));
    return screens;
}
} // namespace

// An id that's missing or isn't text becomes an empty string and is refused like one. Without a
// slash or a dot at the start, the id is a single segment of a path, and can't be "." or "..".
QString GenerationJob::testId(const QJsonObject& job)
{
    const QString id = job["testId"_L1].toString();
    if (id.isEmpty() || id.startsWith(u'.') || id.contains(u'/') || id.contains(QChar::Null))
        throw GenerationJobError(qtTrId("codeGen.job.badTestId"));
    return id;
}

// Works on its own copy, so the caller's job keeps the fields that are removed here. Values aren't
// checked, which is left to `request`.
QJsonObject GenerationJob::settings(QJsonObject job)
{
    for (const char* field : {"testId", "problemSolving", "entities", "screens", "adminPassword"})
        job.remove(QLatin1StringView(field));
    // A relative path is resolved against the current folder, so it still leads to the archive if
    // the settings are used from another one. Unlike `operator[]`, `find` doesn't add the key to a
    // job that lacks it.
    if (const auto archive = job.find("springInitializerConfig"_L1); archive != job.end())
        *archive = QFileInfo(archive->toString()).absoluteFilePath();
    return job;
}

CodeGenerationRequest GenerationJob::request(const QJsonObject& job)
{
    using Request = CodeGenerationRequest;
    static const Fields<Request> fields = {
        {u"testId"_s, [](Request&, const QString&, const QJsonValue&) {}}, // read by the function `testId`
        {u"appName"_s, into(&Request::appName, text)},
        {u"problemSolving"_s, into(&Request::problemSolving, text)},
        {u"competitors"_s, into(&Request::competitors, text)},
        {u"appType"_s, into(&Request::appType, option<AppType>)},
        {u"mobileFramework"_s, into(&Request::mobileFramework, option<MobileFramework>)},
        {u"bundleId"_s, into(&Request::bundleId, text)},
        {u"webFramework"_s, into(&Request::webFramework, option<WebFramework>)},
        {u"webTemplate"_s, into(&Request::webTemplate, option<WebTemplate>)},
        {u"backendFramework"_s, into(&Request::backendFramework, option<BackendFramework>)},
        {u"javaBuildTool"_s, into(&Request::javaBuildTool, option<JavaBuildTool>)},
        {u"springInitializerConfig"_s, into(&Request::springInitializerConfig, archive)},
        {u"databaseType"_s, into(&Request::databaseType, option<DatabaseType>)},
        {u"includeSwagger"_s, into(&Request::includeSwagger, flag)},
        {u"includeAuth"_s, into(&Request::includeAuth, flag)},
        {u"adminEmail"_s, into(&Request::adminEmail, text)},
        {u"adminUsername"_s, into(&Request::adminUsername, text)},
        {u"adminPassword"_s, into(&Request::adminPassword, text)},
        {u"includeDashboard"_s, into(&Request::includeDashboard, flag)},
        {u"scriptLanguage"_s, into(&Request::scriptLanguage, option<ScriptLanguage>)},
        {u"targetOperatingSystems"_s, into(&Request::targetOperatingSystems, systems)},
        {u"entities"_s,
         [](Request&, const QString&, const QJsonValue&) {}}, // read last, because it depends on `includeAuth`
        {u"screens"_s, into(&Request::approvedScreens, screens)}};
    // The keys of a QJsonObject are sorted, so `entities` comes before `includeAuth` here,
    // whatever their order in the job. That's why the entities have to wait until this call is
    // done.
    Request request = record(job, fields);
    // Mobile apps and scripts get no logins, even if the job asks for them. This must happen
    // before the entities are read, or the built-in user would be accepted as a type there.
    request.includeAuth &= request.appType != AppType::mobileApp && request.appType != AppType::script;
    if (job.contains("entities"_L1)) // with logins, a field's type can be the built-in user
        request.approvedEntities = entities(u"entities"_s, job["entities"_L1], request.includeAuth);
    // One letter or digit is enough, so "!?" and a missing name are refused. UCS-4 keeps a letter
    // that takes two UTF-16 units in one piece, as its halves wouldn't count as letters.
    if (std::ranges::none_of(request.appName.toUcs4(),
                             [](uint character) { return QChar::isLetterOrNumber(character); }))
        throw GenerationJobError(qtTrId("codeGen.job.badAppName").arg(request.appName));
    return request;
}
