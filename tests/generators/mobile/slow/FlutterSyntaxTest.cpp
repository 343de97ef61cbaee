/*
 * Generates Flutter apps from difficult requests and checks the resulting Dart without a Flutter
 * SDK. Two kinds of checks complement each other: syntaxErrors parses the files, and
 * expectAgreement compares them with regular expressions to find mistakes that a parser accepts,
 * such as a missing import. The skeletonsOf functions generate an app without replies from a model
 * and return its files by path, which both checks take as input. The last test parses the expected
 * results of the repair cases instead of a generated app.
 */
#include "generators/HardNames.h"
#include "generators/mobile/FlutterJob.h"
#include "generators/mobile/FlutterRepairCases.h"
#include "Grammars.h"

#include <gmock/gmock.h>
#include <QDirIterator>

namespace {
using Sources = QMap<QString, QString>;

// Each match becomes a list with the whole match at index 0 and the groups after it, so callers
// read the first group as [1].
QList<QStringList> all(const QString& pattern, const QString& text)
{
    QList<QStringList> found;
    // With this option, ^ and $ match at each line, which the patterns below need because they
    // describe single lines of a file.
    const QRegularExpression expression(pattern, QRegularExpression::MultilineOption);
    for (const QRegularExpressionMatch& match : expression.globalMatch(text))
        found << match.capturedTexts();
    return found;
}

/// The types of a class's variables by their names.
QMap<QString, QString> variablesOf(const QString& text)
{
    QMap<QString, QString> types;
    // Exactly two spaces of indentation select the members of a class and skip the local
    // variables, which are deeper. "  final String? title;" gives the type "String?" and the name
    // "title".
    for (const QStringList& variable : all(uR"(^  (?:static )?(?:final )?([\w<>?]+) (\w+)(;| = ))"_s, text)) {
        EXPECT_FALSE(types.contains(variable[2])) << "declared twice: " << variable[2].toStdString();
        types[variable[2]] = variable[1];
    }
    return types;
}

/// Expects no errors that the analyzer would report: imports of missing files, types that aren't imported, and calls
/// with the wrong arguments.
void expectAgreement(const Sources& sources)
{
    Sources fileOfClass;
    // Each file must have a class that starts a line, since first() on an empty list isn't
    // allowed. Only the first class of a file is recorded.
    for (const QString& path : sources.keys())
        fileOfClass[all(uR"(^class (\w+))"_s, sources[path]).first()[1]] = path;
    // The sizes differ if two files declare the same class. This has to precede the lookups with
    // [] below, because they add an entry for an unknown class.
    EXPECT_EQ(fileOfClass.size(), sources.size());
    const QString service = sources[fileOfClass[u"AppService"_s]];

    for (const auto& [path, text] : sources.asKeyValueRange()) {
        SCOPED_TRACE(text.toStdString());
        QStringList visible = {path};
        // The pattern excludes colons, so it skips "package:" and "dart:" imports. An import of
        // '../models/note.dart' in lib/screens is resolved to lib/models/note.dart, as the keys of
        // the sources are clean paths.
        for (const QStringList& import : all(uR"(^import '([^:']+)';)"_s, text)) {
            visible << QDir::cleanPath(QFileInfo(path).path() + u'/' + import[1]);
            EXPECT_TRUE(sources.contains(visible.last())) << import[0].toStdString();
        }
        const QMap<QString, QString> variables = variablesOf(text);
        // Splitting into words also checks the arguments of generic types: "List<Note>?" gives
        // List and Note.
        for (const QStringList& type : all(uR"(\w+)"_s, variables.values().join(u' '))) {
            EXPECT_TRUE(u"String double int bool DateTime List Widget"_s.split(u' ').contains(type[0]) ||
                        visible.contains(fileOfClass.value(type[0])))
                << type[0].toStdString();
        }
        // The match includes the opening parenthesis, and the search adds a space before it. A
        // call of getAll( therefore isn't satisfied by a method called getAllNotes(.
        for (const QStringList& call : all(uR"(^ +[^/\n]*AppService\.(\w+\())"_s, text))
            EXPECT_TRUE(service.contains(u' ' + call[1])) << call[0].toStdString();
        // This finds a lookup by a field two lines below the head of a get method. The field after
        // "item." must exist in the class whose name follows "get".
        for (const QStringList& search : all(uR"(get(\w+)\(.*\n.*\n.*item\.(\w+) ==)"_s, text))
            EXPECT_TRUE(variablesOf(sources[fileOfClass[search[1]]]).contains(search[2])) << search[0].toStdString();

        // An item that a form creates must pass each required parameter of its model, and each
        // argument must have the type of the field.
        for (const QStringList& item : all(uR"(newItem = (\w+)\(([^;]*)\);)"_s, text)) {
            const QString model = sources[fileOfClass[item[1]]];
            for (const QStringList& field : all(uR"(required this\.(\w+))"_s, model))
                EXPECT_TRUE(item[2].contains(u' ' + field[1] + u':')) << field[0].toStdString();
            // The groups are the parameter, its value, and an optional "!" that asserts that the
            // value isn't null.
            for (const QStringList& argument : all(uR"((\w+): (.*?)(!?),$)"_s, item[2])) {
                // A value that isn't a variable of this class counts as a String, or as an int if
                // it ends with "Epoch".
                QString given = variables.value(argument[2], argument[2].endsWith(u"Epoch") ? u"int"_s : u"String"_s);
                // The "!" removes the "?" from the type: "_date!" with a variable of type
                // "DateTime?" gives "DateTime". Without it, nothing is chopped and a nullable
                // variable only fits a nullable field.
                given.chop(argument[3].size());
                EXPECT_THAT(variablesOf(model).value(argument[1]), testing::AnyOf(given, QString(given + u'?')))
                    << argument[0].toStdString();
            }
        }
    }
}

/// The files of an app whose model refuses to complete the skeletons.
Sources skeletonsOf(FlutterJob& job)
{
    job.replies.clear();
    job.generate();
    Sources sources;
    for (QDirIterator files(job.folder.filePath(u"lib"_s), QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        const QString path = files.next();
        sources[path] = QString::fromUtf8(readFile(path));
    }
    return sources;
}

Sources skeletonsOf(const QByteArray& entities, const QByteArray& screens)
{
    FlutterJob job;
    // The literal is raw, so the \n in the app's name reaches the JSON parser as an escape and
    // becomes a line break. The quote and the $ are special in Dart strings.
    job.request = GenerationJob::request(Json::parseObject(
        R"({"appName": "Bob's $1\nCafé", "appType": "mobileApp", "mobileFramework": "flutter", "entities": [)" +
        entities + R"(], "screens": [)" + screens + "]}"));
    // The assignment above replaced the whole request, so the output path has to be set again.
    job.request.outputPath = job.folder.path();
    // A job can't contain an entity without fields or a list of an unknown type.
    if (!entities.isEmpty()) {
        // The list has no entity name, and the test expects it to become a List<String>.
        job.request.approvedEntities << EntityDefinition{u"Empty"_s, {}, {}};
        job.request.approvedEntities.first().fields << FieldDefinition{u"tags"_s, {FieldType::Kind::entityList}};
    }
    return skeletonsOf(job);
}
} // namespace

TEST(FlutterSyntaxTest, GeneratesValidCodeDespiteUnusualNames)
{
    const QByteArray entities = R"(
        {"name": "Note", "fields": [{"name": "title", "type": "string"}, {"name": "isLoading", "type": "boolean"},
            {"name": "class", "type": "number"}, {"name": "parent", "type": "Note", "required": false},
            {"name": "Card", "type": "Card"}, {"name": "sizes", "type": "[Größe]"},
            {"name": "noteList", "type": "date"}, {"name": "toString", "type": "string"}]},
        {"name": "Card", "fields": [{"name": "ID", "type": "number"}, {"name": "title", "type": "string"}]},
        {"name": "Größe", "fields": [{"name": "id", "type": "string"}, {"name": "日付", "type": "date"}]})";
    const QByteArray several = R"(
        {"name": "my home", "purpose": "All */ of\nthem", "modelsUsed": ["Note", "Größe"], "navigatesTo": ["Form"]},
        {"name": "Form", "purpose": "Enter", "modelsUsed": ["Note", "Card", "Größe", "Empty"], "navigatesTo": ["MyApp"]},
        {"name": "MyApp"}, {"name": "日記", "purpose": "Add and list", "modelsUsed": ["Note"]})";
    // The numbers are the expected files: four models with Empty, four screens, and two others
    // make 10. One screen instead of four makes 7, and an app without models has 3.
    const std::tuple<QByteArray, QByteArray, int> apps[] = {
        {entities, several, 10}, {entities, R"({"name": "Home"})", 7}, {"", R"({"name": "Home"})", 3}};
    QStringList texts;
    for (const auto& [models, screens, files] : apps) {
        const Sources sources = skeletonsOf(models, screens);
        EXPECT_EQ(sources.size(), files);
        expectAgreement(sources);
        // Code that decodes JSON must appear exactly if the app has entities.
        EXPECT_EQ(sources.values().filter(u"jsonDecode"_s).isEmpty(), models.isEmpty());
        texts << sources.values();
    }
    EXPECT_THAT(texts.join(u'\n').toStdString(), testing::AllOf(testing::HasSubstr("title: _cardModelTitle,"),
                                                                testing::HasSubstr("List<String> tags;")));
    // Parsing the texts of all apps together starts Node only once.
    EXPECT_EQ(syntaxErrors(u"dart"_s, texts), "");
}

TEST(FlutterSyntaxTest, SupportsNamesInEveryAlphabet)
{
    FlutterJob job;
    HardNames::giveTo(job.request);
    const Sources sources = skeletonsOf(job);
    expectAgreement(sources);
    EXPECT_EQ(syntaxErrors(u"dart"_s, sources.values()), "");
    // The names in the request aren't Latin, but files and fields get Latin names, while the
    // visible text keeps the original characters.
    EXPECT_THAT(job.text(u"lib/models/rashod.dart"_s), testing::HasSubstr("  final double summa;"));
    EXPECT_THAT(job.text(u"lib/screens/o_dian_screen.dart"_s), testing::HasSubstr("const Text('お店')"));
}

TEST(FlutterSyntaxTest, RepairsProduceValidCode)
{
    // Only the texts after the repairs are parsed. Whether the repairs produce them isn't checked
    // here.
    QStringList texts;
    for (const RepairCase& text : FlutterRepairCases::ofChain)
        texts << QString::fromStdString(text.after);
    for (const FlutterRepairCases::Fix& fix : FlutterRepairCases::ofErrors)
        texts << QString::fromStdString(fix.text.after);
    EXPECT_EQ(syntaxErrors(u"dart"_s, texts), "");
}
