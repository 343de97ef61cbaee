/*
 * Runs the whole SwiftUI generation in a temporary project and checks the files, prompts, log and
 * tool calls that result. Most tests change the request or the scripted replies first, then call
 * generate() and read the files. With addXcode(), a shell script plays the compiler and decides
 * which errors the repairs see. A few tests call the build check, the project file update or the
 * install step directly, to reach cases that a full run doesn't isolate.
 */
#include "base/FileHash.h"
#include "generators/mobile/swiftui/XcodeBuild.h"
#include "generators/mobile/swiftui/XcodeProject.h"
#include "SwiftUIJob.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using namespace std::chrono_literals;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {
struct SwiftUIStackTest : testing::Test, SwiftUIJob
{
    // Relative to the job's folder, so it needs folder.filePath() when a test writes the file
    // itself.
    const QString project = u"BookShelf.xcodeproj/project.pbxproj"_s;
};
} // namespace

TEST_F(SwiftUIStackTest, GeneratesProjectsWithoutXcode)
{
    request.appName = u"Book \"Shelf\""_s;
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.warningMessage, qtTrId("generators.swiftUI.noXcode"));
    EXPECT_NE(stats.buildValidated, true);
    EXPECT_EQ(stats.filesCreated, 6 + 6);
    EXPECT_EQ(model->prompts.size(), 3) << "two screens and the README";
    EXPECT_THAT(promptWith(u"struct ShelfView:"_s),
                AllOf(HasSubstr("\nBook { id: UUID, title: String, pages: Double, author: Author, notes: String? }\n"),
                      HasSubstr("AppService {\n  func getAllBooks() -> [Book]\n  func saveBook(_ item: Book)\n"),
                      HasSubstr("SCREEN: ShelfView\n"), HasSubstr("declares: isLoading, isShowingAddBookView\n"),
                      HasSubstr("declares: navigateToAddBookView\n")));
    EXPECT_THAT(promptWith(u"struct AddBookView:"_s), HasSubstr("\nAuthor { id: UUID, name: String }\n"))
        << "this screen needs the authors to choose from";
    // The reply has no import and calls AppService without shared, so both can only come from the
    // repairs.
    EXPECT_THAT(text(u"BookShelf/ShelfView.swift"_s),
                AllOf(StartsWith("import SwiftUI\n"), HasSubstr("AppService.shared.")));
    EXPECT_THAT(text(u"BookShelf/ContentView.swift"_s), HasSubstr("View {\n        ShelfView()\n"))
        << "the other screen is opened from this one";
    // The quotes in the app name are left out of the identifier and the paths, but have to be
    // escaped in the display name.
    EXPECT_THAT(text(project), AllOf(HasSubstr("\"com.example.book-shelf\""), HasSubstr("path = ShelfView.swift;"),
                                     HasSubstr(R"(CFBundleDisplayName = "Book \"Shelf\"";)")));
}

TEST_F(SwiftUIStackTest, OmitsTabsAndAvoidsReservedNames)
{
    request.approvedScreens = {{u"HomeScreen"_s, {}, {u"Task"_s}}};
    // Task holds a Review and Review holds a Task. Swift structs can't contain themselves, not
    // even through an optional, so owner is expected as a UUID. The array subTasks can keep its
    // type because an array stores its elements elsewhere. Appointment isn't part of the cycle and
    // holds the whole task.
    request.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(R"([
        {"name": "Task", "fields": [{"name": "id", "type": "string"}, {"name": "owner", "type": "Review"},
            {"name": "subTasks", "type": "[Task]", "required": false}]},
        {"name": "Review", "fields": [{"name": "last", "type": "Task", "required": false}]},
        {"name": "Person", "fields": [{"name": "id", "type": "string"}, {"name": "nick", "type": "string"}]},
        {"name": "Appointment", "fields": [{"name": "task", "type": "Task"}, {"name": "guest", "type": "Person"}]}])")
                                                              .array());
    generate();
    EXPECT_THAT(text(u"BookShelf/ContentView.swift"_s),
                AllOf(HasSubstr("View {\n        HomeView()\n"), Not(HasSubstr("TabView"))));
    EXPECT_THAT(text(u"BookShelf/Task.swift"_s),
                AllOf(HasSubstr("struct TaskItem:"),
                      HasSubstr("init(id: UUID = UUID(), owner: UUID = UUID(), subTasks: [TaskItem]? = nil)"),
                      HasSubstr("case owner\n        case subTasks = \"sub_tasks\"")));
    EXPECT_THAT(text(u"BookShelf/Appointment.swift"_s), HasSubstr("var task: TaskItem\n"));
    EXPECT_THAT(text(u"BookShelf/AppService.swift"_s), HasSubstr("func saveTask(_ item: TaskItem)"));
}

TEST_F(SwiftUIStackTest, DetailScreensTakeAnOptionalItem)
{
    request.approvedScreens = {{u"HomeScreen"_s, {}, {u"Book"_s}, {u"BookDetailScreen"_s}},
                               {u"BookDetailScreen"_s, {}, {u"Book"_s}},
                               {u"AuthorsScreen"_s, {}, {u"Author"_s}}};
    // Puts a member in front of body, the place where a model would declare a property.
    const auto screen = [](const QString& name, const QString& member) {
        return view(name).replace(u"View {\n    var body"_s, u"View {\n    %1\n    var body"_s.arg(member));
    };
    // The home screen calls BookDetailView() without an argument, so a required book property
    // can't work. That reply is rejected, and the next prompt names the property and gets the
    // first reply here. The members of the other two views need no argument either: an init with a
    // default value and an environment value.
    replies = {{u"property \"book\""_s, screen(u"BookDetailView"_s, u"@State private var text: String? // of the note\n"
                                                                    u"    private var columns = 2"_s)},
               {u"struct BookDetailView:"_s, screen(u"BookDetailView"_s, u"let book: Book"_s)},
               {u"struct HomeView:"_s,
                screen(u"HomeView"_s, u"let next = BookDetailView()\n    init(title: String = \"\") { }"_s)},
               {u"struct AuthorsView:"_s, screen(u"AuthorsView"_s, u"@Environment(\\.dismiss) private var dismiss"_s)},
               {u"Generate a README"_s, u"# Book Shelf"_s}};
    EXPECT_EQ(generate().filesFailed, 0);
    // Three screens, the README and one more attempt for the detail screen.
    EXPECT_EQ(model->prompts.size(), 5);
    EXPECT_THAT(text(u"BookShelf/BookDetailView.swift"_s),
                AllOf(HasSubstr("View {\n    var item: Book?\n    @State private var"),
                      HasSubstr("\n    private let columns = 2\n")));
    // No screen links to AuthorsView, so it gets a tab of its own after the first one.
    EXPECT_THAT(text(u"BookShelf/ContentView.swift"_s), HasSubstr("}\n\n            AuthorsView()\n"));
}

TEST_F(SwiftUIStackTest, RepairsXcodeBuildErrors)
{
    // The script fails with 3 unless the project lists the view. Then it turns each match of grep,
    // such as "path:3:   List", into "path:3:1: error: ...". It exits with 0 even after printing
    // errors, so the repairs have to start from the output and not from the exit code.
    addXcode(R"sh(grep -q ShelfView BookShelf.xcodeproj/project.pbxproj || exit 3
        grep -Hn foregroundColor "$PWD"/BookShelf/* 2>/dev/null | sed "s/: .*/:1: error: 'foregroundColor' was deprecated/"
        grep -Hn wrong "$PWD"/BookShelf/* 2>/dev/null | sed "s/: .*/:1: error: cannot find 'wrong'/"; exit 0)sh");
    // Copies the correct view as the reply to the error before the next line breaks the original,
    // which has moved to index 1. In the other order, the repair would bring the mistake back.
    replies.prepend({u"cannot find 'wrong'"_s, replies.first().second});
    replies[1].second.replace(u"book.title"_s, u"wrong"_s);
    EXPECT_EQ(generate().buildValidated, true) << log();
    // AddBookView only has the deprecated modifier, which needs no model. ShelfView also has the
    // unknown name, and only a new reply can fix that.
    EXPECT_THAT(log(), AllOf(HasSubstr("Fixed (deterministic): BookShelf/AddBookView.swift"),
                             HasSubstr("Fixed: BookShelf/ShelfView.swift")));
    EXPECT_THAT(calls(),
                HasSubstr("xcodebuild -project BookShelf.xcodeproj -scheme BookShelf -destination generic/platform=iOS "
                          "Simulator -configuration Debug build ONLY_ACTIVE_ARCH=YES CODE_SIGNING_ALLOWED=NO\n"));
}

TEST_F(SwiftUIStackTest, ExplainsEveryBuildFailure)
{
    const auto errors = [&](const QByteArray& script, std::chrono::seconds limit = 300s) {
        addXcode(script);
        const BuildResult result = await(XcodeBuild::runBuildValidation(folder.path(), u"A"_s, limit, {}));
        EXPECT_EQ(result.outcome, BuildResult::Outcome::failed);
        return result.errorLines().join(u'|').toStdString();
    };
    EXPECT_EQ(errors("exit 65"), "xcodebuild failed with exit code 65");
    EXPECT_EQ(errors("sleep 600", 1s), "Build timed out after 1 seconds");
    // The errors come after 50 MB of other output, and the extra echo ends its last, partial line.
    // The loop prints 16 errors, with the first one twice. That leaves 15 different ones, of which
    // the first ten are kept.
    EXPECT_THAT(
        errors("yes $(seq 200) | head -c 50000000; echo; for n in 1 $(seq 15); do echo A.swift:$n: error: x; done"),
        AllOf(StartsWith("A.swift:1: error: x|A.swift:2:"), EndsWith("|A.swift:10: error: x")));
}

TEST_F(SwiftUIStackTest, BacksUpOrUpdatesEditedXcodeProjects)
{
    writeFile(folder.filePath(project), "mine");
    generate();
    EXPECT_EQ(text(u"BookShelf.xcodeproj/project.pbxproj.old"_s), "mine");

    // Tabs stand for a project file that was saved with another indentation, which the update has
    // to accept.
    QString edited = QString::fromStdString(text(project)).replace(u"    "_s, u"\t"_s);
    EXPECT_EQ(XcodeProject::withSources(edited, u"BookShelf"_s, {u"New.swift"_s}).value().count(u"New.swift"), 6);
    // This removes the section from the edited text itself, so it has to come after the successful
    // update. Without a place for the sources there is no result, rather than a project that is
    // only partly updated.
    EXPECT_FALSE(XcodeProject::withSources(edited.remove(u"PBXSourcesBuildPhase"_s), u"BookShelf"_s, {u"New.swift"_s}));
}

TEST_F(SwiftUIStackTest, WarnsAboutMissingProjectFiles)
{
    const auto design = std::make_shared<ProjectDesign>(request);
    const std::shared_ptr<Stack> stack = stacksFor(design).first();
    stack->setLog([&](const QString& line, GenerationLogStyle) { delegate->log << line; });
    // Nothing was generated before this, so the install step finds no project in the folder.
    await(stack->install({stack, folder.path()}, {}));
    EXPECT_THAT(log(), EndsWith("you may need to add files manually"));
}

TEST_F(SwiftUIStackTest, RegistersPlannedFilesWithTheirFolders)
{
    // Without approved screens, the files come from a list that the model is asked for.
    request.approvedScreens.clear();
    replies = {
        {u"List the Swift files"_s,
         u"BookShelf/Views/Row.swift\nBookShelf/Models/Book.swift\nBookShelf/BookShelfApp.swift\nContentView.swift"_s},
        {u"Row.swift"_s, view(u"Row"_s)}};
    generate();
    EXPECT_THAT(log(), HasSubstr("Files to create (11)"));
    // The path is relative to the app's folder but keeps the subfolder, or Xcode wouldn't find the
    // file.
    EXPECT_THAT(text(project), HasSubstr("path = Views/Row.swift;"));
}

TEST_F(SwiftUIStackTest, LaterRequestsPreserveUnmentionedEditedFiles)
{
    const QString row = u"BookShelf/Views/Row.swift"_s, old = u"BookShelf/Views/Old.swift"_s;
    request.approvedScreens.clear();
    request.earlierRequests = {u"Keep books"_s};
    request.earlierFileList = {row, old};
    writeFile(folder.filePath(row), "wrong // mine");
    writeFile(folder.filePath(old), "");
    // The recorded hash shows that the old file is unchanged since it was generated, so it can be
    // deleted when the reply lists it as removed. It has to be taken after the file is written.
    // Row.swift gets no hash and therefore counts as edited by the user.
    earlierFileHashes[folder.filePath(old)] = fileHash(folder.filePath(old), 0);
    // Each build reports an error in the edited file. A reply for Row.swift is available, but the
    // file has to keep its text, so the build stays failed.
    addXcode("echo \"$PWD/BookShelf/Views/Row.swift:1: error: cannot find 'wrong'\"; exit 65");
    replies = {{u"List the Swift files"_s, u"BookShelf/Views/New.swift\n\n**Removed:**\n- "_s + old},
               {u"New.swift"_s, view(u"New"_s)},
               {u"Row.swift"_s, view(u"Row"_s)}};
    EXPECT_EQ(generate().buildValidated, false);
    EXPECT_EQ(text(row), "wrong // mine");
    EXPECT_THAT(text(project), AllOf(HasSubstr("path = Views/Row.swift;"), HasSubstr("path = Views/New.swift;")));
    EXPECT_FALSE(QFile::exists(folder.filePath(old)));
}
