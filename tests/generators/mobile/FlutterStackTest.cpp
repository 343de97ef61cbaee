/*
 * Generates whole Flutter apps in a temporary project, with scripted model replies and shell
 * scripts in place of `flutter` and `dart`, then checks the files, prompts, tool calls and log. A
 * test first changes the request, the replies or the scripts, and then calls generate(). Each
 * reply belongs to a text in the prompt. Replies for retries and error fixes come before the
 * general ones, because such a prompt can contain the class name too. Files stay in the folder
 * between calls in the same test, so a second generate() acts like a later request.
 */
#include "base/FileHash.h"
#include "FlutterJob.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/flutter/DartSummaries.h"
#include "generators/mobile/flutter/FlutterProject.h"

#include <gmock/gmock.h>
#include <QDir>

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {
// GoogleTest creates a new fixture for each test, so changed replies and scripts don't affect the
// next one.
struct FlutterStackTest : testing::Test, FlutterJob
{
    const QString shelf = u"lib/screens/shelf_screen.dart"_s;
};
} // namespace

TEST_F(FlutterStackTest, SendsOneDetailedPromptPerScreen)
{
    // The last part is dropped for --org, since `flutter create` appends the project name to the
    // organization itself.
    request.bundleId = u"org.acme.shelf"_s;
    request.approvedEntities[0].fields[1].label = u"Seiten"_s;
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true);
    EXPECT_EQ(stats.filesCreated, 7);
    EXPECT_EQ(model->prompts.size(), 3) << "two screens and the README";
    // The order matters: the versions are read before anything is created, and the packages must
    // be resolved before the analyzer can check imports.
    EXPECT_EQ(calls(), "flutter --version\ndart --version\n"
                       "flutter create . --project-name book_shelf --org org.acme --platforms=ios,android\n"
                       "flutter pub get\ndart analyze\n");
    // The prompt lists the names that the skeleton declares, so that the model's code can use
    // them. The new label appears as a text for the field, while the field keeps its name in the
    // code.
    EXPECT_THAT(
        promptWith(u"class AddBookScreen "_s),
        AllOf(HasSubstr("\nBook { id: String, title: String, pages: double, author: Author, notes: String? }\n"),
              HasSubstr("\"Seiten\" for Book.pages\n"), HasSubstr("  static List<Author> getAllAuthors()\n"),
              HasSubstr("declares: _title, _pages, _author, _notes, _authorName\n"),
              HasSubstr("declares: _saveBook, _saveAuthor\n")));
    EXPECT_THAT(promptWith(u"class ShelfScreen "_s),
                AllOf(HasSubstr("declares: _bookList, _authorList\n"),
                      HasSubstr("declares: _loadData, _navigateToAddBookScreen\n")));
    // The model wrote Text(book.notes, …), which doesn't compile for a String?, so this shows that
    // replies go through the repairs.
    EXPECT_THAT(text(shelf), HasSubstr("Text(book.notes ?? '',"));
    EXPECT_THAT(text(u"lib/main.dart"_s), AllOf(HasSubstr("home: ShelfScreen(),"), EndsWith("}\n")));
    EXPECT_THAT(log(), Not(HasSubstr("Kept the existing")));
    // `flutter create` wrote a sample test here, which would fit the sample app but not this one.
    EXPECT_FALSE(QDir(folder.path()).exists(u"test"_s));
}

TEST_F(FlutterStackTest, FormsIncludeAllEntityFields)
{
    // Without a reply for AddBookScreen, its file keeps the skeleton, which the next check reads.
    replies.removeAt(1);
    EXPECT_EQ(generate().filesFailed, 1);
    // The required author is checked for null before `_author!`, while empty optional notes are
    // stored as null. Saving the book closes the form, but saving an author just selects it, so
    // that the user can go on with the book.
    EXPECT_THAT(text(u"lib/screens/add_book_screen.dart"_s), HasSubstr(R"(
  String _title = '';
  double _pages = 0;
  Author? _author;
  String _notes = '';
  String _authorName = '';

  void _saveBook() {
    if (_author == null) return;
    final newItem = Book(
      title: _title,
      pages: _pages,
      author: _author!,
      notes: _notes.isEmpty ? null : _notes,
    );
    AppService.saveBook(newItem);
    Navigator.maybePop(context);
  }

  /// Saves the new item and selects it.
  void _saveAuthor() {
    final newItem = Author(
      name: _authorName,
    );
    AppService.saveAuthor(newItem);
    setState(() => _author = newItem);
  }

  @override
)"));
}

TEST_F(FlutterStackTest, SelectsNewItemsWithoutClosingForms)
{
    const FieldDefinition title{u"title"_s};
    const FieldDefinition person{u"person"_s, {FieldType::Kind::entity, u"Person"_s}};
    const FieldDefinition city{u"city"_s, {FieldType::Kind::entity, u"City"_s}};
    // A gift needs a person, who in turn needs a city, so the form has to create items at two
    // levels.
    request.approvedEntities = {
        {u"Person"_s, {}, {title, city}}, {u"Gift"_s, {}, {title, person}}, {u"City"_s, {}, {title}}};
    // The screen lists Person first and its German name matches no entity, so openedWith has to
    // tell that the form is for a Gift.
    request.approvedScreens = {{u"HomeScreen"_s, u"Shows all"_s, {u"Gift"_s}, {u"GeschenkScreen"_s}},
                               {.name = u"GeschenkScreen"_s,
                                .purpose = u"Ein Geschenk"_s,
                                .modelsUsed = {u"Person"_s, u"Gift"_s},
                                .uiElements = {u"TextField"_s},
                                .openedWith = u"Gift"_s}};
    // With no replies, the screens keep their skeletons, which are checked here.
    replies.clear();
    generate();
    const std::string form = text(u"lib/screens/geschenk_screen.dart"_s);
    // The city belongs to the new person, not to the gift, so its variable is _personCity. Only
    // saving the gift closes the form.
    EXPECT_THAT(form,
                AllOf(HasSubstr("AppService.saveGift(newItem);\n    Navigator.maybePop(context);"),
                      HasSubstr("AppService.savePerson(newItem);\n    setState(() => _person = newItem);\n  }"),
                      HasSubstr("AppService.saveCity(newItem);\n    setState(() => _personCity = newItem);\n  }")));
}

TEST_F(FlutterStackTest, StoresRecordsUnderTheirOriginalNames)
{
    // Dart identifiers can't have Cyrillic letters, so the class becomes Rashod, but the key in
    // the storage stays as the user wrote it.
    request.approvedEntities = {{u"Расход"_s, {}, {{u"сумма"_s}}}, {u"Book"_s, {}, {{u"title"_s}}}};
    request.approvedScreens = {{u"HomeScreen"_s, {}, {u"Расход"_s, u"Book"_s}}};
    generate();
    EXPECT_THAT(text(u"lib/services/app_service.dart"_s), AllOf(HasSubstr("_stored('Расход').map(Rashod.fromJson)"),
                                                                HasSubstr("_stored('Book').map(Book.fromJson)")));
}

TEST_F(FlutterStackTest, ScreensHandleDeletedItems)
{
    request.approvedScreens = {{u"ShelfScreen"_s, u"See all"_s, {u"Book"_s}, {u"BookDetailScreen"_s}},
                               {u"BookDetailScreen"_s, u"See one"_s, {u"Book"_s}, {u"EditBookScreen"_s}},
                               {u"EditBookScreen"_s, u"Edit"_s, {u"Book"_s}}};
    replies.clear();
    generate();
    // The author is looked up again by its id instead of copied from the item, because it may have
    // been deleted since. Missing notes become an empty text, as the form's variable can't be
    // null.
    EXPECT_THAT(text(u"lib/screens/edit_book_screen.dart"_s),
                HasSubstr("      _author = AppService.getAuthor(item.author.id);\n      _notes = item.notes ?? '';\n"));
    // A detail screen has nothing left to show once its item is gone, so it closes. The list must
    // stay open.
    const char* const leaves = "return Navigator.pop(context);";
    EXPECT_THAT(text(u"lib/screens/book_detail_screen.dart"_s), HasSubstr(leaves));
    EXPECT_THAT(text(shelf), Not(HasSubstr(leaves)));
}

TEST_F(FlutterStackTest, IncludesTheProblemInRetryPrompts)
{
    // The first run leaves the skeleton in the shelf's file, and the second run then returns that
    // text as a reply.
    replies.removeFirst();
    EXPECT_EQ(generate().filesFailed, 1);
    const QString gap =
        u"@override\nWidget build(BuildContext context) {\n  return Text('Books');\n  // TODO: sort\n}"_s;
    // Both screens get a bad first reply. The shelf returns its skeleton with one comment removed,
    // which must still count as unchanged, and its retry gets the gap. The form starts with the
    // gap, and its retry gets a complete screen.
    replies = {{u"It's the unchanged skeleton"_s, gap},
               {u"It contains \"// TODO"_s, screen(u"AddBookScreen"_s)},
               {u"class ShelfScreen "_s, QString::fromStdString(text(shelf)).remove(u"// State variables"_s)},
               {u"class AddBookScreen "_s, gap}};
    generate();
    // The build method was put into the skeleton, so _loadData() is still there although the reply
    // didn't have it.
    EXPECT_THAT(text(shelf),
                AllOf(HasSubstr("_loadData() {"), HasSubstr("Text('Books');"), Not(HasSubstr("Implement"))))
        << "the model didn't return a better version";
    EXPECT_THAT(text(u"lib/screens/add_book_screen.dart"_s), HasSubstr("book.notes"));
}

TEST_F(FlutterStackTest, LaterRequestsReviseExistingScreens)
{
    request.approvedEntities << EntityDefinition{u"Race"_s, u"Races"_s, {{u"place"_s}}};
    generate();
    const std::string before = text(shelf);
    const QString path = folder.filePath(shelf);
    // Records the file's current content as generated. Without a matching hash, it would look like
    // the user's own edit.
    earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    request.earlierRequests = {u"Keep books"_s};
    // The shelf gets no reply this time, so its working version must survive the failed revision.
    replies.removeFirst();
    EXPECT_EQ(generate().filesFailed, 1);
    EXPECT_EQ(text(shelf), before);
    EXPECT_THAT(promptWith(u"People already use lib/screens/shelf_screen.dart"_s), HasSubstr(before));

    // These accesses use the names of Book.pages and Race.place on other objects. They must not
    // count as fields that the screen shows, or they'd be reported as lost below. The hash has to
    // be updated after each such change.
    writeFile(path, QByteArray::fromStdString(before + "// look: styles.pages, rank.place\n"));
    earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    // The general reply drops the notes, and the one prepended next answers the retry that
    // complains about it.
    replies.prepend({u"class ShelfScreen "_s, screen(u"ShelfScreen"_s).replace(u"notes"_s, u"title"_s)});
    replies.prepend({u"It no longer shows notes"_s, screen(u"ShelfScreen"_s)});
    EXPECT_EQ(generate().filesFailed, 0);
    EXPECT_THAT(text(shelf), HasSubstr("book.notes"));

    earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    // Removes the reply with the notes, so each attempt loses them. The screen is then accepted,
    // but the loss is reported under its path.
    replies.removeFirst();
    EXPECT_EQ(generate().lostFields.value(shelf), QStringList{u"Notes"_s}) << "the model insists";
}

TEST_F(FlutterStackTest, LaterRequestsPreserveUnaffectedScreens)
{
    generate();
    writeFile(folder.filePath(shelf), "// edited");
    request.earlierRequests = {u"Keep books"_s};
    // With equal earlier and approved designs, nothing would be affected. The new purpose below
    // then changes just the second screen.
    request.earlierEntities = request.approvedEntities;
    request.earlierScreens = request.approvedScreens;
    request.approvedScreens[1].purpose = u"A form for a book, in blue"_s;
    // The first run also asked for ShelfScreen, and its prompt would be found by the check below.
    model->prompts.clear();
    generate();
    EXPECT_EQ(text(shelf), "// edited");
    EXPECT_EQ(promptWith(u"class ShelfScreen "_s), "");
    EXPECT_NE(promptWith(u"class AddBookScreen "_s), "");

    // Makes the screens equal again, so the new field is the only change. It affects the shelf
    // through the authors that it shows.
    request.earlierScreens = request.approvedScreens;
    request.approvedEntities[1].fields << FieldDefinition{u"phone"_s};
    generate();
    EXPECT_NE(promptWith(u"class ShelfScreen "_s), "") << "this screen shows authors";
    // The user's edit is replaced this time, so it has to be kept in a copy.
    EXPECT_EQ(text(u"lib/screens/shelf_screen.dart.old"_s), "// edited");
}

TEST_F(FlutterStackTest, DetailScreensTakeAnOptionalItem)
{
    request.approvedScreens = {{u"ShelfScreen"_s, u"See all"_s, {u"Book"_s}, {u"BookDetailScreen"_s}},
                               {u"BookDetailScreen"_s, u"See one"_s, {u"Book"_s}}};
    const QString name = u"BookDetailScreen"_s;
    // The field and constructor go in front of the build method, where the shared sample has
    // neither.
    const QString right =
        screen(name).replace(u"  Widget"_s, u"  final Book? item;\n  const BookDetailScreen({this.item});\n  Widget"_s);
    const QString demanding = QString(right).replace(u"this.item"_s, u"required this.item"_s);
    // Each wrong version comes with the reason that the retry prompt must give: one demands an
    // item, the other can't take any.
    const std::pair<QString, QString> cases[] = {{demanding, u"required parameters as in BookDetailScreen({required"_s},
                                                 {screen(name), u"open the screen with BookDetailScreen(item: …)"_s}};
    // Each round starts from these, or the replies of the previous round would still be in the
    // list.
    const auto others = replies;
    for (const auto& [wrong, reason] : cases) {
        replies = QList{std::pair(reason, right), std::pair(u"class BookDetailScreen "_s, wrong)} + others;
        EXPECT_EQ(generate().filesFailed, 0) << log();
        EXPECT_THAT(text(u"lib/screens/book_detail_screen.dart"_s), HasSubstr("({this.item})"));
    }
}

TEST_F(FlutterStackTest, RecognizesFormsByWholeWords)
{
    // "News", "Address", "center" and "Catalog" contain new, add, enter and log, but aren't about
    // entering data. "Record and show" asks for both, so that screen saves an item and then
    // reloads its list.
    request.approvedScreens = {{u"NewsFeedScreen"_s, u"The help center"_s, {u"Book"_s}},
                               {u"AddressBookScreen"_s, u"Friends"_s, {u"Book"_s}},
                               {u"CatalogScreen"_s, u"Shows the catalog"_s, {u"Book"_s}},
                               {u"DiaryScreen"_s, u"Record and show"_s, {u"Book"_s}}};
    generate();
    for (const QString& name : {u"news_feed"_s, u"address_book"_s, u"catalog"_s})
        EXPECT_THAT(text(u"lib/screens/%1_screen.dart"_s.arg(name)),
                    AllOf(HasSubstr("_loadData"), Not(HasSubstr("_save"))));
    EXPECT_THAT(text(u"lib/screens/diary_screen.dart"_s), HasSubstr("AppService.saveBook(newItem);\n    _loadData();"));
}

TEST_F(FlutterStackTest, UsesValidPackageNames)
{
    // A Dart package name has lowercase letters, digits and underscores, can't start with a digit
    // and can't be a keyword like class. A name like path would clash with the package of that
    // name.
    const std::pair<QString, const char*> cases[] = {{u"Bob's List: 2"_s, "bobs_list_2"},
                                                     {u"2048"_s, "app2048"},
                                                     {u"Café"_s, "cafe"},
                                                     {u"Class"_s, "classapp"},
                                                     {u"Path"_s, "pathapp"}};
    for (const auto& [name, package] : cases)
        EXPECT_EQ(DartNames::packageName(name).toStdString(), package);
    request.appName = cases[0].first;
    generate();
    EXPECT_THAT(text(u"pubspec.yaml"_s),
                StartsWith("name: bobs_list_2\ndescription: \"A Flutter application for Bob's List: 2.\"\n"));
    // The apostrophe would end the single-quoted Dart string, so it's escaped here, unlike in the
    // double-quoted YAML above.
    EXPECT_THAT(text(u"lib/main.dart"_s), HasSubstr(R"(title: 'Bob\'s List: 2',)"));
}

TEST_F(FlutterStackTest, PreservesExistingProjectFiles)
{
    // The app needs its own main.dart, so the existing one is moved to a copy. The existing test
    // stays where it is, unlike the sample that `flutter create` writes.
    for (const QString& path : {u"lib/main.dart"_s, u"test/widget_test.dart"_s})
        writeFile(folder.filePath(path), "mine");
    // This error is in a screen that the run didn't generate, so it doesn't count against the
    // result.
    standInForAnalyzer("echo '  error - lib/screens/old_screen.dart:1:1 - Undefined.'; exit 3");
    EXPECT_EQ(generate().buildValidated, true);
    EXPECT_EQ(text(u"lib/main.dart.old"_s), "mine");
    EXPECT_EQ(text(u"test/widget_test.dart"_s), "mine");
}

TEST_F(FlutterStackTest, ReportsSetupFailuresImmediately)
{
    // Shells exit with 127 if they can't find a command.
    standInForFlutter("echo 'flutter: command not found'; exit 127");
    EXPECT_THAT(failure(), HasSubstr("Please install Flutter"));
    // The output has a byte that isn't valid UTF-8 and three million more after it. The message
    // must still begin with the cause and stay short.
    standInForFlutter(R"([ $1 = create ] && { printf 'No space \xff\n'; yes | head -c 3000000; exit 1; })");
    EXPECT_THAT(failure(), AllOf(StartsWith("flutter create failed: No space"), testing::SizeIs(testing::Lt(300))));
    // The tools are checked first, so a setup failure costs no model requests.
    EXPECT_TRUE(model->prompts.isEmpty());
}

TEST_F(FlutterStackTest, DistinguishesHangingFromMissingFlutter)
{
    // The script sleeps far beyond the limit of one second, so the call can only end by its
    // timeout, which must be an error rather than an empty version.
    standInForFlutter("sleep 1000");
    EXPECT_THROW(await(FlutterProject::getFlutterVersion(std::chrono::seconds(1), {})), Error);
}

TEST_F(FlutterStackTest, CancelingStopsHangingTools)
{
    const QString waiting = folder.filePath(u"waiting"_s);
    // The file shows that the tool has started. Canceling earlier could stop the run before
    // there's any process to end.
    standInForFlutter("touch '" + waiting.toUtf8() + "'; sleep 1000");
    std::stop_source stop;
    const auto project = std::make_shared<ProjectDesign>(request);
    Task<> running =
        generateApp(std::make_shared<GenerationRun>(project, model, delegate, stop.get_token()), stacksFor(project));
    // The task already runs before it's awaited, so this can wait for the script first.
    ASSERT_TRUE(waitUntil([&] { return QFile::exists(waiting); }));
    stop.request_stop();
    try {
        await(std::move(running));
        // Without this, a run that ends normally would pass unnoticed.
        ADD_FAILURE() << "the run wasn't canceled";
    } catch (const Error& error) {
        EXPECT_EQ(error.message().toStdString(), "Cancelled by user");
    }
}

TEST_F(FlutterStackTest, DoesNotFailOnAnalyzerWarnings)
{
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"echo \"warning - lib/screens/shelf_screen.dart:3:1 - The field '_error' isn't used.\"; exit 2", true, ""},
        {"echo 'dart: command not found'; exit 127", false, "dart: command not found"},
        {"echo 'error - /cache/other/lib/screens/shelf_screen.dart:3:1 - Wrong.'; exit 3", false,
         "Could not identify file"},
        {"for n in 1 {1..15}; do echo \"  error - lib/main.dart:$n:1 - Wrong.\"; done; exit 3", false,
         "Found 10 error(s)"},
    };
    for (const auto& [analyzer, passes, text] : cases) {
        standInForAnalyzer(analyzer);
        EXPECT_EQ(generate().buildValidated, passes) << analyzer;
        EXPECT_THAT(log(), HasSubstr(text));
    }
    // None of these errors may be sent to the model.
    EXPECT_EQ(promptWith(u"Wrong."_s), "");
}

TEST_F(FlutterStackTest, FixesKnownErrorsWithoutTheModel)
{
    replies[0].second = screen(u"ShelfScreen"_s, u"import 'lib/models/book.dart';"_s);
    // The other error is about types and needs the model, whose reply is marked so that the script
    // can recognize it.
    replies.prepend({u"DATETIME TYPE MISMATCH"_s, screen(u"AddBookScreen"_s, u"// mended"_s)});
    // The script reads the files, so each error disappears once its file is really fixed. The two
    // messages also differ in their separators and in relative and absolute paths, and both forms
    // must be understood.
    standInForAnalyzer(R"(
        grep -q "'lib/" lib/screens/shelf_screen.dart &&
            echo "error • Target of URI doesn't exist: 'lib/models/book.dart' • lib/screens/shelf_screen.dart:2:8"
        grep -q mended lib/screens/add_book_screen.dart ||
            echo "error - $PWD/lib/screens/add_book_screen.dart:4:1 - 'String' can't be assigned to 'DateTime'.")");
    const GenerationStats stats = generate();
    EXPECT_EQ(stats.buildValidated, true) << log();
    EXPECT_EQ(stats.errorsFixed, 2);
    EXPECT_THAT(text(shelf), HasSubstr("import '../models/book.dart';"));
    // The import was fixed by rule, so the model never saw it.
    EXPECT_EQ(promptWith(u"Target of URI"_s), "");
}

TEST_F(FlutterStackTest, RestoresBracesBeforeAskingTheModel)
{
    generate();
    const QString path = folder.filePath(shelf); // from an earlier run, and unaffected by this one
    // Cuts off the last brace and its newline, so the class isn't closed.
    writeFile(path, readFile(path).chopped(2));
    earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    request.earlierRequests = {u"Keep books"_s};
    request.earlierEntities = request.approvedEntities;
    request.earlierScreens = request.approvedScreens;
    request.approvedScreens[1].purpose = u"A form for a book, in blue"_s;
    // The model's answer is no code, so it must not replace the file with the restored brace.
    replies.prepend({u"Expected to find"_s, u"I can't."_s});
    // The marker file lets the first check fail and later ones pass.
    standInForAnalyzer(R"(
        [ -e checked ] && exit
        touch checked
        echo "error - lib/screens/shelf_screen.dart:5:1 - Expected to find '}'.")");
    // Restoring the brace isn't counted as a fixed error.
    EXPECT_EQ(generate().errorsFixed, 0);
    EXPECT_THAT(text(shelf), testing::EndsWith("}\n"));
    EXPECT_THAT(log(), HasSubstr("Applied syntax fixes to lib/screens/shelf_screen.dart, attempting LLM fix"));
    EXPECT_NE(promptWith(u"Expected to find"_s), "");
}

TEST_F(FlutterStackTest, AddsPackagesThatCanBeDownloaded)
{
    // Just two of these can be added. The first import is a comment, flutter_localizations is part
    // of the SDK, book_shelf is the app itself, a:b isn't a valid name, and cupertino_icons
    // already has a version.
    QString imports = u"// import 'package:unused/a.dart';\n"_s;
    for (const QString& name : u"flutter_svg icons flutter_localizations book_shelf a:b cupertino_icons"_s.split(u' '))
        imports += u"import 'package:%1/a.dart';\n"_s.arg(name);
    replies[0].second = screen(u"ShelfScreen"_s, imports);
    standInForAnalyzer(R"(grep -q flutter_svg pubspec.yaml ||
        echo "error - lib/screens/shelf_screen.dart:3:8 - Target of URI doesn't exist: 'package:flutter_svg/a.dart'.")");
    EXPECT_EQ(generate().buildValidated, true);
    EXPECT_THAT(text(u"pubspec.yaml"_s),
                HasSubstr("    sdk: flutter\n  icons: any\n  flutter_svg: any\n  cupertino_icons: ^"));
    EXPECT_THAT(log(), HasSubstr("✓ Added packages to pubspec.yaml: flutter_svg, icons\n"));

    // Now the download fails, so the added packages must be removed again, and the model is asked
    // to do without them.
    standInForFlutter("[ $1 = pub ] && exit 65");
    EXPECT_EQ(generate().buildValidated, false);
    EXPECT_THAT(text(u"pubspec.yaml"_s), Not(HasSubstr("any")));
    EXPECT_THAT(promptWith(u"MISSING PACKAGE"_s), HasSubstr("flutter_svg"));
}

TEST_F(FlutterStackTest, PlansOnlySourceFiles)
{
    request.approvedScreens.clear();
    // With no approved screens, the model has to plan the files. The first answer has no usable
    // structure, so it's asked for a plain list. There, the path without lib/ is moved into it,
    // and the JSON file is ignored.
    replies = {{u"SCREEN STRUCTURE"_s, u"Nothing to say."_s},
               {u"List the Dart files"_s, u"screens/book_screen.dart\nlib/models/Book.dart\nandroid/build.json"_s},
               {u"File: lib/screens/"_s,
                screen(u"BookScreen"_s)
                    .replace(u"  Widget"_s,
                             u"  final Book book;\n  const BookScreen({super.key, required this.book});\n  Widget"_s)},
               {u"File: lib/main.dart"_s, u"import 'package:flutter/material.dart';\nvoid main() {}"_s},
               replies.last()};
    EXPECT_EQ(generate().filesCreated, 4) << log();
    // The main file comes after the screen, so its prompt can show the constructor that the screen
    // really has. The key is left out, as callers needn't pass it.
    EXPECT_THAT(promptWith(u"File: lib/main.dart"_s),
                AllOf(HasSubstr("\nBookScreen({required Book book})\n"), HasSubstr("TARGET: Flutter 3.24.3\n"),
                      HasSubstr("Use NAMED parameters")));
}

TEST_F(FlutterStackTest, SummarizesEveryCallableServiceMethod)
{
    // Private members and the commented method can't be called from screens, so they're left out.
    // Positional parameters are reduced to their types, where the comma in Map<String, int> must
    // not split one. Named parameters keep their names, which callers have to write.
    const QString service = uR"(class AppService {
  static final List<int> _all = List.of([]);
  static int _next() => 1;
  // static void gone() {}
  static int? sum(Map<String, int> counts, int start) => 0;
  static Future<void> save({required String id}) async {}
})"_s;
    EXPECT_EQ(
        DartSummaries::extractServiceInterface({service, Syntax::dart}, u"AppService"_s).toStdString(),
        "AppService {\n  static int? sum(Map<String, int>, int)\n  static Future<void> save({required String id})\n}");
}
