/*
 * Compiles generated Kotlin apps with the real compiler and runs some of their code on the JVM,
 * without an Android SDK. compileErrors is the base of the tests: it compiles an app together with
 * small replacements for Android and Compose. outputOf builds on it, adds a main function to an
 * app, and returns what it prints, so that tests can compare the behaviour of AppService with
 * expected text. The last test needs no Kotlin compiler, as it runs the Gradle wrapper's script in
 * two shells.
 */
#include "base/process/Process.h"
#include "generators/HardNames.h"
#include "generators/mobile/ComposeRepairCases.h"
#include "generators/mobile/kotlin/repair/ComposeRepairs.h"
#include "generators/mobile/KotlinJob.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using testing::HasSubstr;

namespace {
// The path is relative, so the tests have to run in the root folder of the repository.
const QString compilerPackage = u"tests/generators/mobile/slow/kotlin"_s;
const QString gson = u"/usr/share/java/gson.jar"_s;

/// Compiles these files and folders with stand-ins for Android and Compose, and returns the errors.
QStringList compileErrors(const QStringList& sources, const QTemporaryDir& classes = {})
{
    const QString compiler = NpmPackages(compilerPackage).modules() + u"/kotlin-compiler"_s;
    // The first -cp is the class path of the compiler itself, the second that of the compiled
    // code. Stopping at the first compilation tier shortens a run that ends before full
    // optimization would pay off. By default, the classes go to a temporary folder that disappears
    // after the call.
    const ProcessResult java =
        await(runProcess({u"java"_s, QStringList{u"-XX:TieredStopAtLevel=1"_s, u"-cp"_s, compiler + u"/lib/*"_s,
                                                 u"org.jetbrains.kotlin.cli.jvm.K2JVMCompiler"_s, u"-kotlin-home"_s,
                                                 compiler, u"-nowarn"_s, u"-cp"_s, gson, u"-d"_s, classes.path(),
                                                 compilerPackage + u"/compose"_s} +
                                         sources},
                         {.mergesErrors = true}));
    const QString output = QString::fromUtf8(java.output);
    const QStringList errors = output.split(u'\n').filter(u": error:"_s);
    // If the compiler fails without a line that contains ": error:", for example because Java
    // can't start it, its whole output is returned. Otherwise, an empty list would look like
    // success.
    return java.succeeded() || !errors.isEmpty() ? errors : QStringList{output};
}

/// What these statements print if they follow the sources of an app.
std::string outputOf(const KotlinJob& job, const QByteArray& statements)
{
    // This folder has to outlive the compilation, because the second Java process loads the
    // classes from it.
    const QTemporaryDir classes;
    // Kotlin derives the class of top-level functions from the name of the file, so main.kt
    // becomes the MainKt that is started below.
    const QString main = job.folder.filePath(u"main.kt"_s);
    writeFile(main,
              "import org.acme.shelf.AppService\nimport org.acme.shelf.models.*\nfun main() {\n" + statements + "}");
    // A failed expectation doesn't stop the function, so the output of Java follows the compiler's
    // errors in the log.
    EXPECT_EQ(compileErrors({job.folder.filePath(u"app/src/main/kotlin"_s), main}, classes).join(u'\n').toStdString(),
              "");
    const QString library = NpmPackages(compilerPackage).modules() + u"/kotlin-compiler/lib/kotlin-stdlib.jar"_s;
    const QString path = QStringList{classes.path(), gson, library}.join(u':');
    return await(runProcess({u"java"_s, {u"-cp"_s, path, u"MainKt"_s}}, {.mergesErrors = true})).output.toStdString();
}

// Replaces the entities of the job, so it must be called before generate().
void setEntities(KotlinJob& job, const QByteArray& entities)
{
    job.request.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(entities).array());
}
} // namespace

TEST(KotlinCompilerTest, CompilesAppsWithUnusualNames)
{
    KotlinJob completed;
    // The helpers also include a class Card, although show() calls the composable Card with a
    // block. The compiler has to tell the two apart.
    for (qsizetype screen = 0; screen < 2; ++screen) // both have helpers with the same names
        completed.replies[screen].second.replace(
            u"@Composable\n"_s, u"enum class Filter { ALL }\nfun label(filter: Filter) = \"${Filter.ALL} $filter\"\n"
                                "val first = label(Filter.ALL)\nclass Card(val title: String)\n"
                                "fun show(card: Card) = Card { Text(Card(card.title).title) }\n\n@Composable\n"_s);
    EXPECT_EQ(completed.generate().filesFailed, 0);

    KotlinJob odd;
    odd.replies.clear();
    // "in" and "object" are keywords of Kotlin, and a package can't contain a hyphen. The path
    // checked below shows the result: inapp.my_shop.objectapp.
    odd.request.bundleId = u"in.my-shop.object"_s;
    // Card and List are also names in Compose and Kotlin, "class" and "when" are keywords, and
    // Card contains a list of itself.
    setEntities(odd, R"([
        {"name": "Card", "fields": [{"name": "ID", "type": "number"}, {"name": "class", "type": "boolean"},
            {"name": "owner", "type": "Größe"}, {"name": "all", "type": "[Card]", "required": false}]},
        {"name": "Größe", "fields": [{"name": "when", "type": "date"}]},
        {"name": "List", "fields": [{"name": "a", "type": "string"}]}])");
    // These entities have no fields, and names like Class, Collection, and Number already exist in
    // Kotlin or Java.
    for (const QString& name : {u"Empty"_s, u"Class"_s, u"Collection"_s, u"Number"_s})
        odd.request.approvedEntities << EntityDefinition{name, {}, {}};
    odd.request.approvedScreens = {
        {u"CatalogScreen"_s,
         u"All /* of */ them\n*/"_s,
         {u"Card"_s, u"Größe"_s, u"List"_s, u"Empty"_s, u"Class"_s, u"Collection"_s, u"Number"_s},
         {u"Text"_s, u"CardDetail"_s}},
        {u"CardDetail"_s, {}, {u"Card"_s}},
        {u"Text"_s, {}, {}, {}, {u"/*"_s}}};
    odd.generate();
    // The entity Card becomes CardModel in the code, which keeps it apart from the composable.
    EXPECT_THAT(odd.text(u"app/src/main/kotlin/inapp/my_shop/objectapp/screens/CatalogScreen.kt"_s),
                HasSubstr("cardModelList = AppService.getAllCardModels()"));

    // The smallest app has no entities, a single screen, and a bundle identifier without a dot.
    KotlinJob single;
    single.request.bundleId = u"single"_s;
    single.request.approvedEntities.clear();
    single.request.approvedScreens = {{u"Home"_s, {}}};
    single.generate();

    KotlinJob foreign;
    foreign.request.bundleId = u"foreign"_s;
    HardNames::giveTo(foreign.request);
    foreign.generate();
    // The class gets a Latin name, but the key of the stored records keeps the entity's original
    // name.
    EXPECT_THAT(foreign.text(u"app/src/main/kotlin/com/example/foreign/AppService.kt"_s),
                HasSubstr("stored(\"ข้าว\", KhawModel::class.java)"));

    const QString sources = u"app/src/main/kotlin"_s;
    // One run compiles the four apps together to start the compiler only once. This works because
    // their bundle identifiers, and thus their packages, differ.
    EXPECT_EQ(compileErrors({completed.folder.filePath(sources), odd.folder.filePath(sources),
                             single.folder.filePath(sources), foreign.folder.filePath(sources)})
                  .join(u'\n')
                  .toStdString(),
              "");
}

TEST(KotlinCompilerTest, ReadsOldRecordsAndUpdatesNestedCopies)
{
    KotlinJob job;
    job.replies.clear();
    // Trips are nested in days, days in other days, and days in costs, so one trip has copies at
    // several depths.
    setEntities(job, R"([
        {"name": "Trip", "fields": [{"name": "name", "type": "string"}, {"name": "start", "type": "date"}]},
        {"name": "Day", "fields": [{"name": "trip", "type": "Trip"}, {"name": "next", "type": "Day"}]},
        {"name": "Cost", "fields": [{"name": "price", "type": "number"}, {"name": "days", "type": "[Day]"},
                                    {"name": "note", "type": "string"}]}])");
    job.request.approvedScreens = {{u"HomeScreen"_s, {}, {u"Trip"_s, u"Day"_s, u"Cost"_s}}};
    job.generate();
    // The stored trips have no start. The first line of output shows that each saved copy of a
    // trip got one, the second that it's today. After the trip is renamed, the third line covers
    // the day and the cost's day, each with the trip of its next day. The fourth shows that r2 and
    // the price stay as they were. The last finds the unknown field "removed" in the single text
    // whose key contains "Cost until", so the old record isn't lost.
    EXPECT_EQ(outputOf(job, R"(
    val rome = """{"id": "r", "name": "Rome"}"""
    val day = """{"id": "d", "trip": $rome, "next": {"id": "n", "trip": $rome}}"""
    val device = android.content.Context(mutableMapOf(
        "Trip" to """[$rome, {"id": "r2", "name": "Rome"}]""",
        "Day" to "[$day]", "Cost" to """[{"price": 12.0, "days": [$day], "removed": "much"}]"""))
    AppService.load(device)
    println(device.texts.filterKeys { "until" !in it }.values.all { it.split("start").size == it.split("Rome").size })
    val (first, second) = AppService.getAllTrips()
    println(listOf(first, second).all { AppService.isToday(it.start) })
    val renamed = first.copy(name = "Roma")
    AppService.updateTrip(renamed)
    val copies = AppService.getAllDays() + AppService.getAllCosts().first().days
    println(copies.map { it.trip == renamed && it.next?.trip == renamed })
    println(AppService.getAllTrips().map { it.name } + AppService.getAllCosts().first().price)
    println(device.texts.filterKeys { "Cost until" in it }.values.single().contains("much"))
)"),
              "true\ntrue\n[true, true]\n[Roma, Rome, 12.0]\ntrue\n");
}

TEST(KotlinCompilerTest, PreservesNumbersInEveryLocale)
{
    KotlinJob job;
    job.generate();
    // Numbers must survive a round trip through text in both locales. "1,250" is 1250 in the USA
    // but 1.25 in Germany, and "1.250" is the reverse. "1,5" and "0,125" can't contain a thousands
    // separator, so they are decimals in both. Text with a unit gives null, and a date without a
    // time starts at midnight.
    EXPECT_EQ(outputOf(job, R"(
    for (country in listOf("en-US", "de-DE")) {
        java.util.Locale.setDefault(java.util.Locale.forLanguageTag(country))
        println(listOf(1250.0, 1250.5, 1.255, 0.125, 1e9, null).all { AppService.toNumber(AppService.toText(it)) == it })
        println(listOf("1,250", "1.250", "1,5", "1.5", "0,125", "12 pieces").map { AppService.toNumber(it) })
    }
    println(listOf("2026-12-31", "2026-12-31T08:15").map { AppService.toDateTime(it) })
)"),
              "true\n[1250.0, 1.25, 1.5, 1.5, 0.125, null]\ntrue\n[1.25, 1250.0, 1.5, 1.5, 0.125, null]\n"
              "[2026-12-31T00:00, 2026-12-31T08:15]\n");
}

TEST(KotlinCompilerTest, RepairsEveryCompilerError)
{
    using namespace ComposeRepairCases;
    KotlinJob job;
    job.replies.clear();
    setEntities(job, entities);
    job.generate();

    const auto size = int(std::size(all));
    for (int number = 0; number < size; ++number) {
        // Both versions of a case are compiled together, so the repaired one gets a number that no
        // other screen has. With 30 cases, the case 4 uses the numbers 4 and 34.
        const QString again = QString::fromStdString(screen(all[number].before, size + number));
        writeFile(job.folder.filePath(u"app/before/%1.kt"_s.arg(number)), screen(all[number].before, number).c_str());
        writeFile(job.folder.filePath(u"app/after/%1.kt"_s.arg(number)),
                  runRepairPasses(composeRepairs(), {again, Syntax::kotlin}, {*job.design, {}}).toUtf8());
    }
    // The app itself is compiled too, because the cases can use its models and services.
    const QStringList errors = compileErrors(
        {job.folder.filePath(u"app/src"_s), job.folder.filePath(u"app/before"_s), job.folder.filePath(u"app/after"_s)});
    for (int number = 0; number < size; ++number) {
        // A case that the repairs should change must fail to compile before them, and one that
        // they should leave alone must compile. The slash and the colon in the filter keep case 1
        // apart from case 11.
        EXPECT_EQ(errors.filter(u"/before/%1.kt:"_s.arg(number)).isEmpty(), all[number].before == all[number].after)
            << all[number].before;
    }
    // If all errors are in the first folder, there are none in the repaired screens or the app.
    // This also fails if the compiler crashes with an output that doesn't name the folder.
    EXPECT_EQ(errors.filter(u"/before/"_s).size(), errors.size()) << errors.join(u'\n').toStdString();
    RecordProperty("errorsBeforeRepairs", int(errors.size()));
}

TEST(KotlinCompilerTest, CreatesAWorkingGradleWrapper)
{
    // The space in the path shows whether the script quotes its paths.
    const QTemporaryDir folder(QDir::tempPath() + u"/my app XXXXXX"_s);
    {
        // The job ends with this block, but the project stays because its folder belongs to the
        // test.
        KotlinJob job;
        job.request.outputPath = folder.path();
        job.generate();
    }
    const QByteArray script = readFile(folder.filePath(u"gradlew"_s));
    // There's no server at this address, wherever the suite runs.
    const QString properties = folder.filePath(u"gradle/wrapper/gradle-wrapper.properties"_s);
    writeFile(properties, readFile(properties).replace("services.gradle.org", "127.0.0.1:1"));
    // The second shell finds the jar that the first one has created.
    for (const QString& shell : {u"bash"_s, u"dash"_s}) {
        // A Gradle home inside the temporary folder prevents the wrapper from finding a
        // distribution that the user already has, which would skip the download.
        const ProcessResult wrapper = await(runProcess(
            {shell, {u"gradlew"_s, u"help"_s}, folder.path(), {{u"GRADLE_USER_HOME"_s, folder.filePath(u"home"_s)}}},
            {.mergesErrors = true}));
        // The download is expected to fail, so the exit code isn't checked. The message alone
        // proves that the script has started the wrapper's jar with the right properties.
        EXPECT_THAT(wrapper.output.toStdString(), testing::ContainsRegex("Downloading .*/gradle-8.7-bin.zip"));
    }
    // Running the script mustn't change it, although it creates the jar.
    EXPECT_EQ(readFile(folder.filePath(u"gradlew"_s)), script);
}
