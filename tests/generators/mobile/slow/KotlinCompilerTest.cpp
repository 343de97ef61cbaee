#include "base/process/Process.h"
#include "generators/mobile/ComposeRepairCases.h"
#include "generators/mobile/kotlin/repair/ComposeRepairs.h"
#include "generators/mobile/KotlinJob.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using testing::HasSubstr;

namespace {
/// Compiles these folders against stand-ins for Android and Compose, and gives the errors.
QStringList compileErrors(const QStringList& folders)
{
    const QString kotlin = u"tests/generators/mobile/slow/kotlin"_s;
    const QString compiler = NpmPackages(kotlin).modules() + u"/kotlin-compiler"_s;
    const QTemporaryDir classes;
    const ProcessResult java = await(
        runProcess({u"java"_s, QStringList{u"-XX:TieredStopAtLevel=1"_s, u"-cp"_s, compiler + u"/lib/*"_s,
                                           u"org.jetbrains.kotlin.cli.jvm.K2JVMCompiler"_s, u"-kotlin-home"_s, compiler,
                                           u"-nowarn"_s, u"-d"_s, classes.path(), kotlin + u"/compose"_s} +
                                   folders},
                   {.joinsErrors = true}));
    const QString output = QString::fromUtf8(java.output);
    const QStringList errors = output.split(u'\n').filter(u": error:"_s);
    return java.succeeded() || !errors.isEmpty() ? errors : QStringList{output};
}

void setEntities(KotlinJob& job, const QByteArray& entities)
{
    job.request.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(entities).array());
}
} // namespace

TEST(KotlinCompilerTest, AppsCompileWhateverTheJobCallsThings)
{
    KotlinJob completed;
    EXPECT_EQ(completed.generate().filesFailed, 0);

    KotlinJob odd;
    odd.replies.clear();
    odd.request.bundleId = u"in.my-shop.object"_s;
    setEntities(odd, R"([
        {"name": "Card", "fields": [{"name": "ID", "type": "number"}, {"name": "class", "type": "boolean"},
            {"name": "owner", "type": "Größe"}, {"name": "all", "type": "[Card]", "required": false}]},
        {"name": "Größe", "fields": [{"name": "when", "type": "date"}]},
        {"name": "List", "fields": [{"name": "a", "type": "string"}]}])");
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
    EXPECT_THAT(odd.text(u"app/src/main/kotlin/inapp/my_shop/objectapp/screens/CatalogScreen.kt"_s),
                HasSubstr("cardModelList = AppService.getAllCardModels()"));

    KotlinJob single;
    single.request.bundleId = u"single"_s;
    single.request.approvedEntities.clear();
    single.request.approvedScreens = {{u"Home"_s, {}}};
    single.generate();

    const QString sources = u"app/src/main/kotlin"_s;
    EXPECT_EQ(compileErrors(
                  {completed.folder.filePath(sources), odd.folder.filePath(sources), single.folder.filePath(sources)})
                  .join(u'\n')
                  .toStdString(),
              "");
}

TEST(KotlinCompilerTest, EveryMistakeIsOneAndItsRepairCompiles)
{
    using namespace ComposeRepairCases;
    KotlinJob job;
    job.replies.clear();
    setEntities(job, entities);
    job.generate();

    const auto size = int(std::size(all));
    for (int number = 0; number < size; ++number) {
        const QString again = QString::fromStdString(screen(all[number].before, size + number));
        writeFile(job.folder.filePath(u"app/before/%1.kt"_s.arg(number)), screen(all[number].before, number).c_str());
        writeFile(job.folder.filePath(u"app/after/%1.kt"_s.arg(number)),
                  runRepairPasses(composeRepairs(), {again, Syntax::kotlin}, {*job.design, {}}).toUtf8());
    }
    const QStringList errors = compileErrors(
        {job.folder.filePath(u"app/src"_s), job.folder.filePath(u"app/before"_s), job.folder.filePath(u"app/after"_s)});
    for (int number = 0; number < size; ++number) {
        EXPECT_EQ(errors.filter(u"/before/%1.kt:"_s.arg(number)).isEmpty(), all[number].before == all[number].after)
            << all[number].before;
    }
    EXPECT_EQ(errors.filter(u"/before/"_s).size(), errors.size()) << errors.join(u'\n').toStdString();
    RecordProperty("errorsBeforeRepairs", int(errors.size()));
}

TEST(KotlinCompilerTest, TheWrapperMakesItsJarAndGoesForItsDistribution)
{
    const QTemporaryDir folder(QDir::tempPath() + u"/my app XXXXXX"_s);
    {
        KotlinJob job;
        job.request.outputPath = folder.path();
        job.generate();
    }
    const QByteArray script = readFile(folder.filePath(u"gradlew"_s));
    // No server answers there, wherever the suite runs.
    const QString properties = folder.filePath(u"gradle/wrapper/gradle-wrapper.properties"_s);
    writeFile(properties, readFile(properties).replace("services.gradle.org", "127.0.0.1:1"));
    // The second shell finds the jar that the first has made.
    for (const QString& shell : {u"bash"_s, u"dash"_s}) {
        const ProcessResult wrapper = await(runProcess(
            {shell, {u"gradlew"_s, u"help"_s}, folder.path(), {{u"GRADLE_USER_HOME"_s, folder.filePath(u"home"_s)}}},
            {.joinsErrors = true}));
        EXPECT_THAT(wrapper.output.toStdString(), testing::ContainsRegex("Downloading .*/gradle-8.7-bin.zip"));
    }
    EXPECT_EQ(readFile(folder.filePath(u"gradlew"_s)), script);
}
