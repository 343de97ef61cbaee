/*
 * Checks how a JSON job becomes a CodeGenerationRequest and how mistakes in it are reported.
 * Besides inline jobs, the tests read the example jobs and the settings table in the
 * documentation, so code, examples and documentation have to change together. Those files are
 * opened by relative paths, which only works if the tests run in the folder that contains
 * `examples` and `docs`.
 */
#include "codegen/headless/GenerationJob.h"

#include "base/Files.h"
#include "base/Json.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(GenerationJobTest, ReadsEveryField)
{
    // `linux` is listed twice but expected once, and the plural `Guests` is derived, as the job
    // doesn't state it.
    const QJsonObject job = Json::parseObject(R"({
        "testId": "hello", "appName": "Hello", "problemSolving": "Greets.", "appType": "script",
        "scriptLanguage": "python", "targetOperatingSystems": ["linux", "macOS", "linux"],
        "entities": [{"name": "Guest", "fields": [{"name": "email", "type": "string"}]}],
        "screens": [{"name": "HomeScreen", "purpose": "Greets", "modelsUsed": ["Guest"]}]})");
    EXPECT_EQ(GenerationJob::testId(job), u"hello"_s);
    const CodeGenerationRequest expected{
        .appName = u"Hello"_s,
        .problemSolving = u"Greets."_s,
        .appType = AppType::script,
        .scriptLanguage = ScriptLanguage::python,
        .targetOperatingSystems = {TargetOS::linux, TargetOS::macOS},
        .approvedEntities = {{u"Guest"_s, u"Guests"_s, {{u"email"_s}}}},
        .approvedScreens = {{.name = u"HomeScreen"_s, .purpose = u"Greets"_s, .modelsUsed = {u"Guest"_s}}}};
    EXPECT_EQ(GenerationJob::request(job), expected);
}

TEST(GenerationJobTest, ShowsNamesAsTheyAreWritten)
{
    // Names with special characters or a capital later in the phrase get a label in which only the
    // first letter is raised: `n.º` becomes `N.º`. The four spellings of "unit price" get none.
    const std::pair<QString, QString> labels[] = {{u"Größe (cm)"_s, u"Größe (cm)"_s},
                                                  {u"n.º"_s, u"N.º"_s},
                                                  {u"letzte Reparatur"_s, u"Letzte Reparatur"_s},
                                                  {u"unit price"_s, {}},
                                                  {u"unitPrice"_s, {}},
                                                  {u"unit_price"_s, {}},
                                                  {u"unit-price"_s, {}}};
    for (const auto& [name, label] : labels) {
        const QJsonObject field{{u"name"_s, name}, {u"type"_s, u"number"_s}};
        const QJsonObject entity{{u"name"_s, u"Shirt"_s}, {u"fields"_s, QJsonArray{field}}};
        const auto request = GenerationJob::request({{u"appName"_s, u"Shop"_s}, {u"entities"_s, QJsonArray{entity}}});
        EXPECT_EQ(request.approvedEntities.first().fields.first().label, label) << name.toStdString();
    }
}

TEST(GenerationJobTest, ReadsEveryExampleJob)
{
    // A missing folder yields an empty list, not an error. The count after the loop is what makes
    // the test fail then.
    const QFileInfoList examples = QDir(u"examples"_s).entryInfoList({u"*.json"_s});
    int scripts = 0;
    for (const QFileInfo& example : examples) {
        const QJsonObject job = Json::parseObject(readFile(example.filePath()));
        EXPECT_NE(GenerationJob::testId(job), QString());
        const CodeGenerationRequest request = GenerationJob::request(job);
        if (request.appType != AppType::script)
            continue;
        ++scripts;
        // Uses the enum value as an index, so `optionNames` must be in the order of the enum. The
        // example has to be named after its language.
        EXPECT_EQ(optionNames<ScriptLanguage>[int(request.scriptLanguage)].name, example.baseName());
    }
    // Together with the file names, this demands an example for each script language, so adding a
    // language means adding a job.
    EXPECT_EQ(scripts, std::ssize(optionNames<ScriptLanguage>));
}

TEST(GenerationJobTest, MatchesTheDocumentedFields)
{
    // The app name is always supplied, so an exception can only come from the field being tested.
    const auto request = [](const QString& field, const QJsonValue& value) {
        return GenerationJob::request({{u"appName"_s, u"Hello"_s}, {field, value}});
    };
    // Gets the valid names from the error that an unknown value causes. The text after "options
    // are" or "fields are" is the list, and `chopped` removes the full stop. If nothing is thrown,
    // the result is empty and the comparison fails.
    const auto optionsOf = [&](const QString& field, const QJsonValue& unknown) -> QString {
        try {
            request(field, unknown);
            return {};
        } catch (const GenerationJobError& error) {
            return error.message().section(QRegularExpression(u"(options|fields) are "_s), 1).chopped(1);
        }
    };
    static const QRegularExpression code(u"`([^`]+)`"_s);
    const auto codesIn = [](const QString& cell) {
        QStringList codes;
        for (const auto& match : code.globalMatch(cell))
            codes << match.captured(1);
        return codes;
    };
    QStringList documented;
    const QString page = QString::fromUtf8(readFile(u"docs/generation.md"_s));
    // Takes the text between the "All settings" heading and the next heading of that level. Only
    // rows whose first cell starts with a code are settings, which skips the table's header.
    for (const QString& line : page.section(u"\n## All settings\n"_s, 1).section(u"\n## "_s, 0, 0).split(u'\n')) {
        if (!line.startsWith(u"| `"_s))
            continue;
        // The row starts with a bar, so `cells[0]` is empty: names are in 1, values in 2 and
        // defaults in 3.
        const QStringList cells = line.split(u'|');
        const QString values = codesIn(cells[2]).join(u", "_s);
        const QStringList defaults = codesIn(cells[3]);
        for (const QString& field : codesIn(cells[1])) {
            SCOPED_TRACE(field.toStdString());
            documented << field;
            const bool isFlag = values == u"true, false";
            const bool isList = cells[2].contains(u"list"_s);
            // Order counts too: the documented values must be listed exactly as the error message
            // lists them. Flags are left out, as they have no named options.
            if (!values.isEmpty() && !isFlag)
                EXPECT_EQ(optionsOf(field, isList ? QJsonValue(QJsonArray{u"?"_s}) : u"?"_s), values);
            // Stating a documented default must give the same request as leaving the field out.
            // The request with only a `testId` serves as that baseline.
            for (const QString& name : defaults)
                EXPECT_EQ(request(field, isFlag ? QJsonValue(name == u"true") : name), request(u"testId"_s, {}));
        }
    }
    // Works in both directions: a field that isn't documented fails, and so does a documented one
    // that the job doesn't know.
    EXPECT_THAT(documented, testing::UnorderedElementsAreArray(optionsOf(u"unknown"_s, {}).split(u", "_s)));
}

TEST(GenerationJobTest, IdentifiesInvalidInput)
{
    const struct
    {
        // Raw JSON that is spliced into a job object. The error message must contain `blamed`, so
        // that the user can find the mistake.
        QByteArray fields;
        const char* blamed;
    } cases[] = {
        {R"("appname": "Hello")", "appname"},
        {R"("scriptLanguage": "Python")", "scriptLanguage has no option \"Python\""},
        {R"("targetOperatingSystems": ["beos"])", "beos"},
        {R"("targetOperatingSystems": "linux")", "targetOperatingSystems"},
        {R"("includeSwagger": "no")", "includeSwagger"},
        {R"("problemSolving": 5)", "problemSolving"},
        {R"("appName": " -./")", "appName"},
        {R"("entities": [{"name": "Guest"}])", "entities"},
        {R"("entities": [{"name": "Guest", "fields": [{"name": "age", "type": "nubmer"}]}])", "nubmer"},
        {R"("entities": [{"name": "Guest", "fields": [{"name": "friends", "type": "[Gest]"}]}])", "[Gest]"},
        {R"("entities": [{"name": "Guest", "fields": [{"name": "a", "type": "date", "required": "no"}]}])", "required"},
        {R"("entities": [{"name": "Guest", "fields": [{"name": "a", "type": "date", "size": 5}]}])", "size"},
        {R"("screens": ["HomeScreen"])", "screens"},
        {R"("screens": [{"name": "HomeScreen", "colour": "red"}])", "colour"},
    };
    for (const auto& [fields, blamed] : cases) {
        // The case that tests the app name brings its own, so the usual one is left out to avoid a
        // duplicate key. `appname` doesn't match this check and gets the valid name as well, which
        // leaves the misspelled key as the only mistake.
        const QByteArray start = fields.startsWith(R"("appName")") ? "{" : R"({"appName": "Hello", )";
        try {
            GenerationJob::request(Json::parseObject(start + fields + "}"));
            ADD_FAILURE() << fields.constData();
        } catch (const GenerationJobError& error) {
            EXPECT_THAT(error.what(), HasSubstr(blamed));
        }
    }
    for (const QString& id : {u""_s, u".."_s, u"a/b"_s, u".git"_s})
        EXPECT_THROW(GenerationJob::testId({{u"testId"_s, id}}), GenerationJobError) << id.toStdString();
}
