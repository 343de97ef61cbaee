#include "codegen/headless/HeadlessCodeGenerator.h"
#include "generators/mobile/kotlin/GradleBuild.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/kotlin/KotlinProject.h"
#include "KotlinJob.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {
struct KotlinStackTest : testing::Test, KotlinJob
{
};
} // namespace

TEST_F(KotlinStackTest, GeneratesProjectsWithoutAndroidTools)
{
    // The title needs two kinds of escaping in strings.xml: entities for XML, and a backslash
    // before the apostrophe for Android's resources.
    request.appName = u"Bob's <Shelf>"_s;
    // The expected line about Android Studio isn't in any reply, so it can only come from the
    // generator's own README.
    replies.last().second = u"It keeps your books."_s; // no README
    const GenerationStats stats = generate();
    EXPECT_THAT(text(u"README.md"_s), HasSubstr("- Android Studio opens this folder"));
    EXPECT_EQ(stats.warningMessage, qtTrId("generators.kotlin.noTools"));
    // The value is optional, so this accepts both "not checked" and "failed".
    EXPECT_NE(stats.buildValidated, true);
    EXPECT_EQ(stats.filesCreated, 17 + 7);
    EXPECT_EQ(model->prompts.size(), 3) << "two screens and the README";
    EXPECT_THAT(promptWith(u"fun ShelfScreen("_s), AllOf(HasSubstr("val author: Author? = null,"),
                                                         HasSubstr("declares: isLoading, bookList, authorList\n"),
                                                         HasSubstr("declares: navigateToAddBookScreen\n")));
    EXPECT_THAT(promptWith(u"fun AddBookScreen("_s),
                AllOf(HasSubstr("declares: isLoading\n"), HasSubstr("import org.acme.shelf.models.Author\n"),
                      HasSubstr("- AppService.getAllAuthors() → List<Author>\n")))
        << "this screen needs the authors to choose from";
    EXPECT_THAT(text(sources + u"screens/ShelfScreen.kt"_s),
                HasSubstr("package org.acme.shelf.screens\n\nimport androidx.compose.runtime.Composable\n"));
    EXPECT_THAT(text(u"app/src/main/res/values/strings.xml"_s), HasSubstr(R"(>Bob\'s &lt;Shelf&gt;<)"));
    EXPECT_TRUE(QFileInfo(folder.filePath(u"gradlew"_s)).isExecutable());

    // The second run has to notice the edit. It mentions only files that differ from what it
    // generated, so the untouched colors.xml must not appear in the log.
    writeFile(folder.filePath(sources + u"screens/ShelfScreen.kt"_s), "edited");
    generate();
    EXPECT_THAT(log(), AllOf(HasSubstr("Kept the existing ShelfScreen.kt"), Not(HasSubstr("existing colors.xml"))));
}

TEST_F(KotlinStackTest, ScreensAcceptOnlyNavigationParameters)
{
    // Copies the good reply before the lines below spoil the original. The copy has no package
    // line, and its parameter list ends in a line comment. The generator has to add `onBack`
    // before that comment, because after it the parameter would be commented out.
    const QString wanted = QString(replies[1].second)
                               .remove(u"package org.acme.shelf.screens\n\n"_s)
                               .replace(u"= {})"_s, u"= {} // or not\n)"_s);
    // The body still calls onNavigate, so the generator has to put the parameter back.
    replies[0].second.replace(u"(onNavigate: (String) -> Unit = {})"_s, u"()"_s);
    // Changes both the package line and the import of AppService. Both must come back as
    // org.acme.shelf.
    replies[0].second.replace(u"org.acme.shelf"_s, u"com.example.myapp"_s);
    // `sizes` has a default value, so callers can leave it out. `book` has none, and navigation
    // couldn't supply it, so the retry prompt complains about `book` alone. The comma within
    // Map<String, Int> must not split a parameter in two.
    replies[1].second.replace(u"onNavigate: (String) -> Unit = {}"_s,
                              u"sizes: Map<String, Int> = mapOf(), book: Book"_s);
    // Has to follow the edits above, because it shifts the indexes of the other replies.
    replies.prepend({u"parameter \"book: Book\""_s, wanted});
    EXPECT_EQ(generate().filesFailed, 0);
    EXPECT_THAT(text(sources + u"screens/ShelfScreen.kt"_s),
                AllOf(HasSubstr("package org.acme.shelf.screens\n"), HasSubstr("import org.acme.shelf.AppService\n"),
                      HasSubstr("fun ShelfScreen(onNavigate: (String) -> Unit = {}) {")));
    EXPECT_THAT(
        text(sources + u"screens/AddBookScreen.kt"_s),
        AllOf(HasSubstr("package org.acme.shelf.screens\n"),
              HasSubstr("fun AddBookScreen(onNavigate: (String) -> Unit = {}, onBack: () -> Unit = {} // or not\n)")));
}

TEST_F(KotlinStackTest, BacksUpResourcesUnderIgnoredNames)
{
    // Each new name changes strings.xml, so the second and third runs each have an older version
    // to back up.
    for (const QString& name : {u"First"_s, u"Second"_s, u"Third"_s}) {
        request.appName = name;
        generate();
    }
    const QString values = u"app/src/main/res/values/"_s;
    // A backup that ended in .xml would show up here, and Android would read it as a resource file
    // that defines the same strings again.
    EXPECT_EQ(QDir(folder.filePath(values)).entryList({u"*.xml"_s}).join(u' ').toStdString(),
              "colors.xml strings.xml themes.xml");
    EXPECT_THAT(text(values + u"strings.xml~"_s), HasSubstr(">First<"));
    EXPECT_THAT(text(values + u"strings 2.xml~"_s), HasSubstr(">Second<"));
    EXPECT_THAT(text(values + u"strings.xml"_s), HasSubstr(">Third<"));
}

TEST_F(KotlinStackTest, LaterRequestsRemoveUnusedScreens)
{
    // Hides the member of the same name. The testId is the same each time, so every call updates
    // the app in the folder "a" rather than creating another one.
    const auto request = [&](const QStringList& screens) {
        QByteArray list;
        for (const QString& name : screens)
            list += (list.isEmpty() ? "" : ",") + (uR"({"name": "%1Screen"})"_s.arg(name)).toUtf8();
        const QByteArray job =
            R"({"testId": "a", "appName": "Shelf", "appType": "mobileApp", "mobileFramework": "kotlin",
            "bundleId": "org.acme.shelf", "entities": [{"name": "Book", "fields": [{"name": "title", "type": "string"}]}],
            "screens": [)" +
            list + "]}";
        await(HeadlessCodeGenerator::run(job, folder.path(), model, [&](auto design) {
            return Stacks{std::make_shared<KotlinStack>(design, machine.path())};
        }));
    };
    const QDir app(folder.filePath(u"a/"_s + sources));
    request({u"Home"_s, u"Stats"_s, u"Sort"_s});
    // Before the second request, SortScreen.kt is generated but edited, StatsScreen.kt is
    // generated and unchanged, and Mine.kt is unknown to the generator. So the first is renamed to
    // SortScreen.kt~, the second is deleted and the third is left alone.
    writeFile(app.filePath(u"screens/SortScreen.kt"_s), "edited");
    writeFile(app.filePath(u"screens/Mine.kt"_s), "");
    const QString icon = folder.filePath(u"a/app/src/main/res/mipmap-anydpi-v26/ic_launcher.xml"_s);
    writeFile(icon, "my icon");
    request({u"Home"_s});
    // With a single screen there is nothing to navigate to, so the navigation file goes too. The
    // files that stay leave no backups beside them.
    EXPECT_EQ(app.entryList(QDir::Files).join(u' ').toStdString(), "AppService.kt MainActivity.kt");
    EXPECT_FALSE(app.exists(u"navigation/AppNavigation.kt"_s));

    // If the user puts the file back, it's never removed again.
    writeFile(app.filePath(u"screens/SortScreen.kt"_s), "mine");
    request({u"Home"_s});
    EXPECT_EQ(QDir(app.filePath(u"screens"_s)).entryList(QDir::Files).join(u'|').toStdString(),
              "HomeScreen.kt|Mine.kt|SortScreen.kt|SortScreen.kt~");
    // The user's icon stays in place. A replaced icon would have left a backup in the folder,
    // which the next check rules out.
    EXPECT_EQ(readFile(icon), "my icon");
    EXPECT_EQ(QFileInfo(icon).dir().entryList(QDir::Files).join(u' ').toStdString(),
              "ic_launcher.xml ic_launcher_round.xml");
}

TEST_F(KotlinStackTest, RetriesScreensThatFailedToChange)
{
    // `home` fills in both the app's problem and the purpose of HomeScreen, while `stats` changes
    // only StatsScreen. That way a request can change one screen and leave the other's description
    // as it was.
    const auto request = [&](const QString& home, const QString& stats) {
        const QString job = uR"({"testId": "a", "appName": "Shelf", "appType": "mobileApp", "mobileFramework": "kotlin",
            "bundleId": "org.acme.shelf", "entities": [{"name": "Book", "fields": [{"name": "title", "type": "string"}]}],
            "problemSolving": "%1", "screens": [{"name": "HomeScreen", "purpose": "%1", "navigatesTo": ["StatsScreen"]},
                                                {"name": "StatsScreen", "purpose": "%2"}]})"_s.arg(home, stats);
        // Otherwise promptWith() could find a prompt of an earlier request.
        model->prompts.clear();
        await(HeadlessCodeGenerator::run(job.toUtf8(), folder.path(), model, [&](auto design) {
            return Stacks{std::make_shared<KotlinStack>(design, machine.path())};
        }));
    };
    const QString path = u"a/"_s + sources + u"screens/StatsScreen.kt"_s;
    // None of the replies match these two screens, so the model fails whenever it's asked for
    // them.
    request(u"See all"_s, u"Count all"_s);
    writeFile(folder.filePath(path), "// edited");
    request(u"See all"_s, u"Count all by year"_s);
    EXPECT_NE(promptWith(u"fun StatsScreen("_s), "");
    EXPECT_EQ(text(path), "// edited") << "the model refuses to change this file";
    // The purpose of StatsScreen is the same as in the previous request. It must still be
    // requested again, because that change never reached the file.
    request(u"See all in blue"_s, u"Count all by year"_s);
    EXPECT_THAT(promptWith(u"fun StatsScreen("_s), HasSubstr("\n// edited\n")) << "the new version needs the edits";
}

TEST_F(KotlinStackTest, RepairsGradleBuildErrors)
{
    // Exit codes 2 and 3 tell wrong arguments from a missing SDK. After that, the build fails for
    // as long as a source file contains "val wrong". The reported path is percent-encoded and
    // starts with a folder that isn't the project's, but the generator must still recognize the
    // file.
    addTools(R"([ "$3 $4 $5" = 'org.gradle.wrapper.GradleWrapperMain compileDebugKotlin --no-daemon' ] || exit 2
        [ -d "$ANDROID_HOME/platform-tools" ] || exit 3
        file=$(grep -rl 'val wrong' app/src) || exit 0
        echo "e: file:///my%20app/app/$file:3:7 Unresolved reference: foo"; echo 'BUILD FAILED in 9s'; exit 1)");
    // Saves the correct screen as the answer to the repair prompt. The next line then breaks the
    // original, which has moved to index 1.
    replies.prepend({u"Unresolved reference: foo"_s, replies.first().second});
    replies[1].second.replace(u"val query"_s, u"val wrong = foo; val query"_s);
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 1);
    EXPECT_THAT(log(), Not(HasSubstr("Could not identify")));
    EXPECT_THAT(text(u"gradle.properties"_s), Not(HasSubstr("java-17")))
        << "the project must also build on other computers";
    EXPECT_THAT(text(u"app/build.gradle.kts"_s), HasSubstr("\"1.5.14\""));
}

TEST_F(KotlinStackTest, SkipsCompilationWithoutAJDK)
{
    // Removing usr takes away the JDK but leaves the SDK in opt. If the build started anyway, it
    // would fail and give a different result.
    addTools("exit 1");
    QDir(machine.filePath(u"usr"_s)).removeRecursively();
    EXPECT_EQ(generate().warningMessage, qtTrId("generators.kotlin.noJdk"));
}

TEST_F(KotlinStackTest, ExplainsBuildFailuresWithoutSourceErrors)
{
    // Replaces the project's wrapper with a script and validates the folder directly, so no app
    // needs to be generated.
    const auto errors = [&](const QByteArray& script, std::chrono::seconds limit = 300s) {
        writeFile(folder.filePath(u"gradlew"_s), "#!/bin/sh\n" + script);
        const BuildResult result = await(GradleBuild::runBuildValidation(folder.path(), {}, limit, {}));
        EXPECT_EQ(result.outcome, BuildResult::Outcome::failed);
        return result.errorLines().join(u'|').toStdString();
    };
    EXPECT_EQ(errors("exit 4"), "Gradle build failed with exit code 4");
    // Keeps the lines that explain the failure, and drops blank lines, the "What went wrong"
    // heading and the "Try" section.
    EXPECT_EQ(errors(R"(printf 'FAILURE: x\n\n* What went wrong:\nNo licence\n\n* Try:\nBUILD FAILED\n'; exit 1)"),
              "FAILURE: x|No licence|BUILD FAILED");
    // The background child holds a lock on the file "held" for up to 600 seconds, while `wait`
    // keeps the script itself alive past the limit of one second.
    EXPECT_EQ(errors("flock held sleep 600 & wait", 1s), "Gradle build timed out after 1 seconds");
    // flock waits until the lock is free. If the timeout had stopped only the script, its child
    // would still hold the lock and this command would run into its own limit.
    EXPECT_TRUE(await(runProcess({u"flock"_s, {u"held"_s, u"true"_s}, folder.path()}, {.limit = 20s})).succeeded())
        << "a child process is still running";
}

TEST_F(KotlinStackTest, FindsToolsInOrderOfPreference)
{
    // Has no javac, so it must never be chosen.
    writeFile(machine.filePath(u"usr/lib/jvm/java-17-jre/bin/java"_s), "");
    // Goes from the least to the most preferred. Earlier homes stay in place, so each pass shows
    // that the new one wins: Java 17 over 25, Android Studio's own over both, and opt over
    // usr/local.
    for (const QString& home : {u"usr/lib/jvm/java-25"_s, u"usr/lib/jvm/java-17-x"_s, u"usr/local/android-studio/jbr"_s,
                                u"opt/android-studio/jbr"_s}) {
        addJdk(home);
        EXPECT_EQ(AndroidTools::findJavaHome(machine.path()), machine.filePath(home));
    }
    qputenv("ANDROID_HOME", folder.path().toUtf8());
    EXPECT_EQ(AndroidTools::findAndroidSdk(machine.path()), u"") << "an empty folder isn't an SDK";
    // In the first pass ANDROID_HOME still names a folder without platform-tools, so the SDK in
    // usr/lib is found. In the second pass that folder has become an SDK, and the variable takes
    // precedence.
    for (const QString& sdk : {machine.filePath(u"usr/lib/android-sdk"_s), folder.path()}) {
        QDir().mkpath(sdk + u"/platform-tools"_s);
        EXPECT_EQ(AndroidTools::findAndroidSdk(machine.path()), sdk);
    }
}

TEST_F(KotlinStackTest, ChoosesCompatibleVersionsAndValidPackages)
{
    // The versions are those of Gradle, the Android plugin, Kotlin and the Compose compiler. The
    // first result ends in a space because its last item is empty: from Kotlin 2.0 on, a Gradle
    // plugin takes the place of a separate compiler version.
    const std::pair<const char*, const char*> cases[] = {{"9.1.0", "9.1.0 8.7.2 2.0.21 "},
                                                         {"8.10.2", "8.10.2 8.5.2 1.9.24 1.5.14"}};
    const auto versions = [](const char* installed) {
        const auto [gradle, agp, kotlin, compose] = KotlinProject::getCompatibleVersions(QString::fromUtf8(installed));
        return QStringList{gradle, agp, kotlin, compose}.join(u' ').toStdString();
    };
    for (const auto& [installed, expected] : cases)
        EXPECT_EQ(versions(installed), expected);
    // Versions that are too old, too new or unreadable all get the same default set. 8.6.1 is just
    // below 8.7, the oldest Gradle that the Android plugin 8.5 accepts.
    for (const char* unknown : {"4.4.1", "8.6.1", "8", "8.x", "10.0", "abc", ""})
        EXPECT_EQ(versions(unknown), "8.7 8.5.2 1.9.24 1.5.14") << unknown;
    EXPECT_THAT(KotlinProject::files({}, {}, {u"9.1.0"_s})[u"app/build.gradle.kts"_s].toStdString(),
                AllOf(HasSubstr("plugin.compose"), Not(HasSubstr("composeOptions"))));

    // Keywords and parts that start with a digit aren't valid in a package name, so "in" becomes
    // "inapp" and "2048" becomes "app2048". A hyphen becomes an underscore.
    EXPECT_EQ(KotlinNames::packageName(u"in.my-shop.2048.new"_s), u"inapp.my_shop.app2048.newapp");
    request.bundleId = u"org.\"acme"_s;
    EXPECT_NE(failure(), "");
}

TEST_F(KotlinStackTest, MovesPlannedFilesIntoThePackage)
{
    // Without approved screens, the model is asked for a list of files. Its com/x path has to move
    // to org/acme/shelf.
    request.approvedScreens.clear();
    replies.prepend({u"List the Kotlin files"_s,
                     u"app/src/main/java/com/x/screens/Home.kt\nMainActivity.kt\nmodels/book.kt\nbuild.gradle.kts"_s});
    generate();
    EXPECT_THAT(log(), AllOf(HasSubstr("Files to create (23)"), HasSubstr("org/acme/shelf/screens/Home.kt")));
    EXPECT_THAT(text(sources + u"MainActivity.kt"_s), HasSubstr("class MainActivity : ComponentActivity()"))
        << "the model didn't write this file";
}
