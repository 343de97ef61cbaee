/*
 * Checks how the store of custom commands survives restarts, damaged files and a full disk, and
 * how commands are exchanged as packages. Changes are saved in the background, so the tests call
 * flush or reopen before they look at the file. The built-in commands are added at startup,
 * steered by flags in the settings, and must respect what the user has changed or deleted.
 * Imported packages are checked strictly, as they come from elsewhere.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "commands/Commands.h"
#include "support/FullDisk.h"

#include <gmock/gmock.h>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

class CustomCommandManagerTest : public testing::Test, protected Commands
{
protected:
    // Does what the program does at startup. The last flush makes sure that added commands are in
    // the file when a test reads or damages it.
    void startUp()
    {
        reopen();
        store->prepareBuiltInCommands();
        await(store->flush());
    }

    // Gives Summarize an action that the migration would replace, so the tests can tell whether it
    // ran.
    void setSummarizeToPaste()
    {
        CustomVoiceCommand summarize = store->command(CustomVoiceCommand::summarizeId).value();
        summarize.actionType = CommandActionType::paste;
        store->updateCommand(summarize);
    }

    const QString packagePath = folder.filePath(u"mine.quorcommands"_s);
    // Several values differ from those of a new command, to show which ones an import keeps. The
    // phrase contains a comma, which mustn't split it.
    const QByteArray package = R"({"version": 7, "author": "", "description": "", "exportedAt": "2026-01-02T03:04:05Z",
        "commands": [{"id": "aaaaaaaa-0000-4000-8000-000000000001", "name": "Notes", "triggerPhrases": ["a, b"],
        "promptTemplate": "P", "actionType": "copyToClipboard", "requiresSelectedText": false, "targetApps": [],
        "isEnabled": false, "isBuiltIn": true, "createdAt": "2020-01-01T00:00:00Z", "updatedAt": "2021-01-01T00:00:00Z"}]})";
};

TEST_F(CustomCommandManagerTest, AddsBuiltInCommandsOnlyOnce)
{
    startUp();
    EXPECT_EQ(names().join(u','), u"Summarize,Bullet List,Make Shorter,Professionalize,Proofread,Explain Simply,"
                                  "Make Professional,Make Concise,Fix Grammar,Make Friendly"_s);
    setSummarizeToPaste();
    // The later one goes first, because a deletion moves up those behind it.
    store->deleteCommand(at(9).id);
    store->deleteCommand(at(1).id);
    const QStringList chosen = names();
    startUp();
    EXPECT_EQ(names(), chosen);
    EXPECT_EQ(at(0).actionType, CommandActionType::paste);

    // An empty list is treated differently from a shortened one: the next start brings back six
    // commands.
    while (!names().isEmpty())
        store->deleteCommand(at(0).id);
    startUp();
    EXPECT_EQ(names().size(), 6);
}

TEST_F(CustomCommandManagerTest, MigratesOldListsWithoutDuplicates)
{
    startUp();
    setSummarizeToPaste();
    const QStringList before = names();
    // Pretends that no migration has run yet. Running them again mustn't add a second copy of a
    // command, but does change the action of Summarize.
    for (const QString& flag :
         {u"hasLoadedStarterCommands"_s, u"hasMigratedSummarizeToShowInChat"_s, u"hasLoadedRewriteCommands"_s})
        settings.setValue(flag, false);
    startUp();
    EXPECT_EQ(names(), before);
    EXPECT_EQ(at(0).actionType, CommandActionType::showInChat);
}

TEST_F(CustomCommandManagerTest, BacksUpUnreadableFiles)
{
    const QByteArray damaged = R"([{"name": "Years of work"})";
    writeFile(path, damaged);
    startUp();
    // The "?" needs at least one more character, so this finds the copy, but not the file itself.
    const QFileInfoList kept = QDir(folder.path()).entryInfoList({u"custom-commands.json?*"_s});
    ASSERT_EQ(kept.size(), 1);
    EXPECT_EQ(readFile(kept.first().filePath()), damaged);
    reopen();
    EXPECT_EQ(names().size(), 10);
}

TEST_F(CustomCommandManagerTest, SkipsOnlyUnreadableCommands)
{
    startUp();
    // A number as its name makes one command unreadable, and leaves the file valid JSON.
    const QByteArray damaged = readFile(path).replace("\"Bullet List\"", "7");
    const auto kept = [this] { return readFileIfPresent(setAsidePath(path)); };
    writeFile(path, damaged);
    {
        // The damaged file can't be set aside on a full disk. It must then stay as it is, since
        // saving the other nine would destroy the tenth.
        const FullDisk full;
        startUp();
        EXPECT_EQ(store->state(), StoreState::notSaving);
        EXPECT_EQ(readFile(path), damaged);
    }
    startUp();
    EXPECT_EQ(names().size(), 9);
    EXPECT_EQ(kept(), damaged);
    reopen();
    EXPECT_EQ(names().size(), 9);
    // The loss is remembered across restarts until the user accepts it.
    EXPECT_EQ(store->state(), StoreState::incomplete);
    store->discardMissing();
    EXPECT_EQ(store->state(), StoreState::fine);
}

TEST_F(CustomCommandManagerTest, RetriesSavingAfterAFullDisk)
{
    startUp();
    const QByteArray before = readFile(path);
    {
        const FullDisk full;
        store->addCommand({.name = u"Mine"_s});
        await(store->flush());
    }
    EXPECT_EQ(store->state(), StoreState::notSaving);
    EXPECT_EQ(readFile(path), before);
    // This flushes once more before it reads, so the command that didn't fit earlier is saved now.
    reopen();
    EXPECT_EQ(names().last(), u"Mine"_s);
}

TEST_F(CustomCommandManagerTest, ReordersCommands)
{
    for (const QChar name : u"ABCD"_s)
        store->addCommand({.name = name});
    // Each move starts from the order before it. The target is the gap counted before the removal:
    // 0 to 4 turns ABCD into BCDA, and 1 to 2 changes nothing. Positions out of range, such as
    // from 4 or to 5, are ignored.
    const std::tuple<int, int, QString> moves[] = {{0, 4, u"BCDA"_s}, {3, 0, u"ABCD"_s}, {1, 2, u"ABCD"_s},
                                                   {4, 0, u"ABCD"_s}, {0, 5, u"ABCD"_s}, {0, 2, u"BACD"_s}};
    for (const auto& [from, to, order] : moves) {
        store->reorderCommand(from, to);
        reopen();
        EXPECT_EQ(names().join(u""), order) << from << " to " << to;
    }
}

TEST_F(CustomCommandManagerTest, ImportsOnlyNewCommands)
{
    writeFile(packagePath, package);
    CommandExportPackage read = readImportPackage(packagePath);
    const CustomVoiceCommand notes = read.commands.first();
    read.commands << notes << CustomVoiceCommand{.name = u"TRANSLATE"_s};
    store->addCommand({.name = u"Translate"_s});
    // Names are compared regardless of case with those already stored, so TRANSLATE is skipped.
    // The two equal entries of the package are both added, and only the second import finds them
    // present.
    EXPECT_EQ(store->importCommands(read), 2);
    EXPECT_EQ(store->importCommands(read), 0);

    reopen();
    // Both entries had the same id, so at least one got a new one.
    EXPECT_NE(at(1).id, at(2).id);
    // The import counts as the creation, and the claim to be built in isn't adopted.
    EXPECT_GT(at(1).createdAt, notes.updatedAt);
    EXPECT_FALSE(at(1).isBuiltIn || at(1).isEnabled || at(1).requiresSelectedText);
    EXPECT_EQ(at(1).triggerPhrases, QStringList{u"a, b"_s});
    EXPECT_EQ(at(1).actionType, CommandActionType::copyToClipboard);
    EXPECT_EQ(at(1).targetApps, QStringList());
}

TEST_F(CustomCommandManagerTest, ExportsAllButSendsEditorsOnlyEnabledCommands)
{
    writeFile(packagePath, package);
    store->addCommand(readImportPackage(packagePath).commands.first());
    store->addCommand({.name = u"Enabled"_s});
    writeExportPackage(store->exportAllCommands(), packagePath);
    const QString text = QString::fromUtf8(readFile(packagePath));
    QStringList keys;
    for (const auto& match : QRegularExpression(uR"re(\n +"(\w+)":)re"_s).globalMatch(text))
        keys << match.captured(1);
    const QString first = u"actionType createdAt id isBuiltIn isEnabled name promptTemplate requiresSelectedText"_s;
    // The keys are sorted. The second command has no targetApps at all, which differs from the
    // empty list of the first.
    EXPECT_EQ(keys.join(u' '), u"author commands %1 targetApps triggerPhrases updatedAt %1 triggerPhrases updatedAt "
                               "description exportedAt version"_s.arg(first));
    EXPECT_TRUE(text.contains(u"\"AAAAAAAA-0000-4000-8000-000000000001\"") &&
                text.contains(u"\"2020-01-01T00:00:00Z\""));

    // An editor gets a single line, without the disabled command.
    EXPECT_FALSE(store->packageForEditor().contains('\n'));
    EXPECT_EQ(Json::parseObject(store->packageForEditor())[u"commands"].toArray(), QJsonArray{at(1).toJson()});
}

TEST_F(CustomCommandManagerTest, RejectsInvalidPackages)
{
    // Each pair spoils one thing in a valid package: its end, a required key, a type, the id or
    // the time zone. The last stays valid JSON, but grows by 17 MiB of spaces and is too large.
    const std::pair<QByteArray, QByteArray> faults[] = {
        {"}]}", ""},
        {"\"description\"", "\"about\""},
        {"\"commands\"", "\"list\""},
        {"copyToClipboard", "runInShell"},
        {"\"isEnabled\": false", "\"isEnabled\": 0"},
        {"[\"a, b\"]", "[1]"},
        {"aaaaaaaa-", "x"},
        {"2020-01-01T00:00:00Z", "2020-01-01T00:00:00+01:00"},
        {"}]}", "}]}" + QByteArray(17 << 20, ' ')},
    };
    for (const auto& [right, wrong] : faults) {
        writeFile(packagePath, QByteArray(package).replace(right, wrong));
        try {
            readImportPackage(packagePath);
            ADD_FAILURE() << wrong.left(40).constData();
        } catch (const JsonError& error) {
            ADD_FAILURE() << "no message for the user: " << error.what();
        } catch (const Error&) {
        }
    }
    // This file never ends, so reading has to stop at a limit.
    EXPECT_THROW(readImportPackage(u"/dev/zero"_s), Error);
}
