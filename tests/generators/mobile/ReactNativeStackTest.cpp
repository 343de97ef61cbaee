/*
 * Runs the React Native generator against canned replies and shell scripts, from the design of the
 * app to the check of the finished project. Each test changes the replies, the request or the
 * scripts, calls generate() or failure(), and inspects the files, prompts and recorded commands.
 * Scripts can be replaced between two runs in the same folder, which is how the tests cover reused
 * projects and computers that are offline. Only the test of canceling starts the generation by
 * hand, because it needs a stop token.
 */
#include "codegen/CodeGenerationError.h"
#include "generators/mobile/reactnative/ReactNativeProject.h"
#include "ReactNativeJob.h"

#include <gmock/gmock.h>
#include <QDir>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {
struct ReactNativeStackTest : testing::Test, ReactNativeJob
{
    const QString home = u"HabitKeeper/src/screens/HomeScreen.tsx"_s;
};
} // namespace

TEST_F(ReactNativeStackTest, CreatesAnAppFromOneSentence)
{
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true);
    EXPECT_EQ(stats.filesCreated, 12);
    EXPECT_EQ(stats.filesFailed, 0);
    EXPECT_EQ(model->prompts.size(), 6) << "shouldn't request a design when there are entities";
    // The line break after "Habit" shows that the unknown model "User" was dropped.
    EXPECT_THAT(promptWith(u"export HomeScreen,"_s),
                AllOf(HasSubstr("MODELS USED: Habit\n"), HasSubstr("  lastDone?: Date;"),
                      HasSubstr("static countAll(): number\n}"), HasSubstr("declares: habitList, setHabitList\n"),
                      HasSubstr("declares: loadData, navigateToStatsScreen\n")));
    EXPECT_THAT(text(u"HabitKeeper/App.tsx"_s),
                HasSubstr("name=\"StatsScreen\" component={views.StatsScreen} options={{ title: 'Stats' }}"));
    // The reply has no export, so a repair must have added it.
    EXPECT_THAT(text(home), HasSubstr("export function HomeScreen"));
    // The name is new, but the test script from the template's package.json has survived.
    EXPECT_THAT(text(u"HabitKeeper/package.json"_s), AllOf(HasSubstr("\"habit-keeper\""), HasSubstr("jest")));
    // The template's App.tsx is replaced without a message, since it isn't the user's work.
    EXPECT_THAT(log(), Not(HasSubstr("Kept the existing")));
    EXPECT_THAT(calls(), HasSubstr("@react-navigation/bottom-tabs"));
}

TEST_F(ReactNativeStackTest, LaterRequestsPreserveStoredEntities)
{
    request.earlierEntities = {{u"Ritual"_s, u"Rituals"_s, {{u"since"_s, {FieldType::Kind::date}}}}};
    // The design now has no entities of its own, so Ritual can only come from the earlier ones.
    replies[0].second = u"Nothing to say."_s;
    generate();
    EXPECT_THAT(promptWith(u"senior software architect"_s),
                AllOf(HasSubstr("\"name\": \"Ritual\""), HasSubstr("\"type\": \"date\"")));
    EXPECT_THAT(text(u"HabitKeeper/src/types/Ritual.ts"_s), HasSubstr("since: Date;"));
    EXPECT_THAT(text(u"HabitKeeper/App.tsx"_s), HasSubstr("RitualListScreen"));
}

TEST_F(ReactNativeStackTest, UsesTheScreenSkeletonAfterTwoInvalidReplies)
{
    // Three of the words that would show that the model repeats the prompt are already in the skeleton.
    const QString purpose = u"Create IMPORTANT and CRITICAL habits"_s;
    request.approvedScreens = {{u"HomeScreen"_s, purpose}, {u"StatsScreen"_s, u"Count"_s}};
    // The reply repeats the purpose in a comment. That must not count as repeating the prompt, so
    // this screen is accepted.
    replies[4].second.replace(u"function"_s, u"// %1\nfunction"_s.arg(purpose));
    // Contains no component, so both attempts fail and StatsScreen is the one failed file. Its
    // skeleton is written without the placeholders meant for the model.
    replies[5].second = u"const onPress = () => setCount(count + 1);"_s;
    EXPECT_EQ(generate().filesFailed, 1);
    EXPECT_THAT(text(home), Not(HasSubstr("__LLM")));
    EXPECT_THAT(text(u"HabitKeeper/src/screens/StatsScreen.tsx"_s),
                AllOf(HasSubstr("StatsScreen()"), Not(HasSubstr("__LLM"))));
    EXPECT_EQ(model->prompts.filter(u"export StatsScreen,"_s).size(), 2);
}

TEST_F(ReactNativeStackTest, IncludesTheProblemInRetryPrompts)
{
    // Saves a correct screen for the retry before the original is broken. The two prepended
    // replies move the service from index 2 to 4 and HomeScreen from 4 to 6, which explains the
    // indexes below.
    replies.prepend({u"so there is no \"habit\""_s, replies[4].second});
    replies.prepend({u"The app needs \"new Records<Habit>\""_s, service});
    // Navigation opens the screen without a `habit`, so the reply has to be rejected.
    replies[6].second.replace(u"HomeScreen()"_s, u"HomeScreen({ habit }: { habit: Habit })"_s);
    replies[4].second.replace(u"new Records<Habit>('Habit')"_s, u"new Map<string, Habit>()"_s);
    EXPECT_EQ(generate().filesFailed, 0);
    EXPECT_THAT(text(home), HasSubstr("HomeScreen()"));
    EXPECT_THAT(text(u"HabitKeeper/src/services/AppService.ts"_s), HasSubstr("new Records"));
}

TEST_F(ReactNativeStackTest, RepairsServicesButNotTemplates)
{
    // ESLint fails without naming a problem, which must not fail the build. The other check
    // reports errors in App.tsx and AppService.ts until the service contains "mended". Only the
    // service was written by the model, so only its error may reach a prompt.
    standInForNpx("",
                  "[ $1 = eslint ] && exit 1; grep -q mended src/services/AppService.ts && exit\n"
                  "echo 'App.tsx(1,1): error TS1: a'; echo 'src/services/AppService.ts(3,5): error TS2: b'; exit 2");
    replies.prepend({u"error TS2"_s, service + u"\nexport const mended = 1;"_s});
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true);
    EXPECT_EQ(stats.errorsFixed, 1);
    EXPECT_EQ(promptWith(u"error TS1"_s), "");

    // A check that couldn't run lists no source errors, but must not pass as a valid build.
    standInForNpx("", "echo 'npx canceled due to missing packages'; exit 1");
    EXPECT_EQ(generate().buildValidated, false);
}

TEST_F(ReactNativeStackTest, RemovesUnfinishedProjects)
{
    // The project is created elsewhere, and only moved to its final folder when it's complete. So that folder must not
    // exist yet.
    standInForNpx("[ -e \"" + folder.filePath(u"HabitKeeper"_s).toUtf8() + "\" ] && exit 8", "");
    // Plays the remains of an earlier run that was interrupted. The next run has to clear them
    // away.
    writeFile(folder.filePath(u".creating-a1B2c3/HabitKeeper/App.tsx"_s), "half");
    EXPECT_EQ(generate().filesFailed, 0);
    EXPECT_THAT(QDir(folder.path()).entryList({u".creating*"_s}, QDir::AllEntries | QDir::Hidden), testing::IsEmpty());
}

TEST_F(ReactNativeStackTest, PlansOnlySourceFiles)
{
    // Without models and screens, the generator falls back to asking for a list of files.
    replies[0].second = replies[1].second = u"Nothing to say."_s;
    // package.json isn't a source file and is dropped, while the two .js files become .tsx. The
    // service isn't on the list but is written anyway, and before the screen, whose prompt quotes
    // its methods.
    replies << std::pair(u"List the files"_s, u"package.json\nApp.js\nsrc/screens/HomeScreen.js"_s)
            << std::pair(u"designing the data layer"_s, u"A habit has a title."_s)
            << std::pair(u"File: src/screens/HomeScreen.tsx"_s, screen(u"HomeScreen"_s))
            << std::pair(u"File: src/services/AppService.ts"_s, service);
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.filesCreated, 2);
    EXPECT_EQ(stats.filesFailed, 1) << "the model refused to write App.tsx";
    EXPECT_THAT(log(), HasSubstr("The design doesn't list any screens"));
    EXPECT_THAT(promptWith(u"File: src/screens"_s),
                AllOf(HasSubstr("GENERATING: HomeScreen.tsx"), HasSubstr("A habit has a title."),
                      HasSubstr("static countAll()")));
    // App.tsx comes after the screens, so its prompt can show how to use them.
    EXPECT_THAT(promptWith(u"File: App.tsx"_s), HasSubstr("\nHomeScreen()\n"));
}

TEST_F(ReactNativeStackTest, ChoosesTheNewestCompatibleRelease)
{
    // Quotes, spaces and `$(...)` in the path must reach the tools as plain text. A shell that
    // interpreted them would look for another folder.
    request.outputPath = folder.filePath(u"a \"b\" $(touch c)"_s);
    // Node.js 18 only fits 0.80.3. Version 20.20.2 also fits 0.86.3 through ^20.19.4, and 22.13.0
    // just reaches the minimum of 0.87.1.
    const std::pair<QByteArray, const char*> cases[] = {
        {"v18.20.8", "0.80.3"}, {"v20.20.2", "0.86.3"}, {"v22.13.0", "0.87.1"}};
    for (const auto& [node, release] : cases) {
        standIn(u"node"_s, "echo " + node);
        EXPECT_EQ(generate().buildValidated, true);
        EXPECT_THAT(calls(),
                    HasSubstr("init HabitKeeper --title Habit Keeper --version " + std::string(release) + "\n"));
        // Otherwise the next pass would reuse the project and not run init.
        QDir(request.outputPath).removeRecursively();
    }
    standIn(u"node"_s, "echo v16.4.0");
    EXPECT_THAT(failure(), HasSubstr("but this computer has v16.4.0"));
}

TEST_F(ReactNativeStackTest, ReportsSetupFailuresImmediately)
{
    // The tool reports success but creates no project, so the exit code alone isn't enough. Its
    // output becomes the error message.
    standInForNpx("echo 'Replace its content?'; exit 0", "");
    EXPECT_THAT(failure(), HasSubstr("Replace its content?"));
    standInForNpx("echo 'npm error code ECONNREFUSED'; exit 1", "");
    EXPECT_THAT(failure(), HasSubstr("registry couldn't be reached"));
    // Fails after writing package.json. The incomplete project must not end up in the final
    // folder, where a later run could take it for a finished one.
    standInForNpx("mkdir $3; echo {} >$3/package.json; echo ENOSPC; exit 1", "");
    EXPECT_THAT(failure(), HasSubstr("ENOSPC"));
    EXPECT_FALSE(QDir(folder.path()).exists(u"HabitKeeper"_s));

    // A folder without package.json isn't a project to reuse, and its content must stay as it is.
    writeFile(folder.filePath(u"HabitKeeper/.notes"_s), "mine");
    EXPECT_THAT(failure(), HasSubstr("/HabitKeeper already exists"));
    EXPECT_EQ(text(u"HabitKeeper/.notes"_s), "mine");

    standIn(u"node"_s, "exit 127");
    EXPECT_THAT(failure(), HasSubstr("Please install Node.js"));
    // Node.js is still missing here, so this message shows that the ID is checked first.
    request.bundleId = u"org.acme\"; evil"_s;
    EXPECT_THAT(failure(), HasSubstr("org.acme\"; evil"));
    // All of these failures come before the first request to the model.
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST_F(ReactNativeStackTest, ReusesProjectsWithoutLosingEdits)
{
    request.bundleId = u"org.acme.habits"_s;
    generate();
    EXPECT_THAT(calls(), HasSubstr("--package-name org.acme.habits"));
    writeFile(folder.filePath(home), "edited");
    // Creating a project would now fail, so the second run succeeds only if it reuses the existing
    // one. npm fails as it would without a network.
    standInForNpx("exit 1", "");
    standIn(u"npm"_s, "echo 'npm error code ENOTFOUND'; exit 1");
    const GenerationStats stats = generate();
    // The new version takes the file's place, and the edited one is kept beside it.
    EXPECT_EQ(text(u"HabitKeeper/src/screens/HomeScreen.tsx.old"_s), "edited");
    EXPECT_EQ(stats.buildValidated, std::nullopt) << "can't check anything without the packages";
    EXPECT_TRUE(stats.warningMessage);
}

TEST_F(ReactNativeStackTest, UsesValidProjectNames)
{
    // Each case gives a title, the project's name and the last part of the bundle ID. Other
    // scripts are written in Latin letters, a leading digit or a keyword such as "new" gets "App"
    // added, and a title without any usable characters falls back to a default.
    const std::tuple<QString, const char*, const char*> cases[] = {
        {u"My Cool-App 2"_s, "MyCoolApp2", "my_cool_app_2"},
        {u"Café"_s, "Cafe", "cafe"},
        {u"2048"_s, "App2048", "app2048"},
        {u"New"_s, "NewApp", "newapp"},
        {u"日記"_s, "Riji", "ri_ji"},
        {u"手入れ"_s, "Shourure", "shou_rure"},
        {u"Ежедневник Pro"_s, "EzednevnikPro", "ezednevnik_pro"},
        {u"!"_s, "MyApp", "app"}};
    for (const auto& [name, project, package] : cases) {
        CodeGenerationRequest named{.appName = name};
        named.generateBundleId();
        EXPECT_EQ(ReactNativeProject::sanitizeAppName(name).toStdString(), project);
        EXPECT_EQ(named.bundleId.toStdString(), named.bundleOrg().toStdString() + '.' + package);
    }
    // Here the output folder already has an app, so its ID is used instead of one made from the
    // title.
    writeFile(folder.filePath(u"app/build.gradle.kts"_s), "    applicationId = \"com.example.app\"\n");
    CodeGenerationRequest there{.appName = u"日記"_s, .outputPath = folder.path()};
    there.generateBundleId();
    EXPECT_EQ(there.bundleId, u"com.example.app"_s) << "the existing app's records belong to this ID";
}

TEST_F(ReactNativeStackTest, SupportsAnyAppTitle)
{
    request.appName = u"Knit & Purl's"_s;
    generate();
    EXPECT_THAT(calls(), HasSubstr("--title Knit &amp; Purl's --version"))
        << "should escape the title for the iPhone's property list";
    // Android's file needs the apostrophe escaped as well, but the ampersand must not be escaped
    // twice.
    EXPECT_THAT(text(u"KnitPurls/android/app/src/main/res/values/strings.xml"_s), HasSubstr(R"(>Knit &amp; Purl\'s<)"));
}

TEST_F(ReactNativeStackTest, AppsUseTheLightThemeInDarkMode)
{
    const QString styles = u"HabitKeeper/android/app/src/main/res/values/styles.xml"_s;
    const QString settings = u"HabitKeeper/ios/HabitKeeper/Info.plist"_s;
    // Creates both files with the template's content: an Android theme that follows dark mode, and
    // a property list without a setting for it.
    standInForNpx(
        "mkdir -p $3/android/app/src/main/res/values $3/ios/$3\n"
        "echo 'parent=\"Theme.AppCompat.DayNight.NoActionBar\"' >$3/android/app/src/main/res/values/styles.xml\n"
        "printf '<plist version=\"1.0\">\\n<dict>\\n\\t<key>A</key>' >$3/ios/$3/Info.plist",
        "");
    // The second pass reuses the project, and must not add the setting again.
    for (int order = 0; order < 2; ++order) {
        generate();
        EXPECT_EQ(text(styles), "parent=\"Theme.AppCompat.Light.NoActionBar\"\n");
        EXPECT_EQ(text(settings), "<plist version=\"1.0\">\n<dict>\n\t<key>UIUserInterfaceStyle</key>\n"
                                  "\t<string>Light</string>\n\t<key>A</key>");
    }
}

TEST_F(ReactNativeStackTest, CancelingStopsHangingTools)
{
    const QString waiting = folder.filePath(u"waiting"_s);
    standIn(u"npm"_s, "touch '" + waiting.toUtf8() + "'; sleep 1000");
    std::stop_source stop;
    const auto project = std::make_shared<ProjectDesign>(request);
    const auto run = std::make_shared<GenerationRun>(project, model, delegate, stop.get_token());
    Task<> running = generateApp(run, stacksFor(project));
    // Waits until npm is really running. Stopping earlier would only test a run that hasn't
    // started any tool.
    ASSERT_TRUE(waitUntil([&] { return QFile::exists(waiting); }));
    stop.request_stop();
    // The script sleeps for 1000 seconds, so this returns soon only if the stop request also ends
    // the process.
    EXPECT_THROW(await(std::move(running)), CodeGenerationError);
    // A canceled check says nothing about the project, so it's neither valid nor failed.
    EXPECT_EQ(run->stats.buildValidated, std::nullopt);
}
