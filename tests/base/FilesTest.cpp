/*
 * Exercises the file helpers on real files: reading, replacing, streaming, confining paths to a
 * folder, moving, numbering, trashing and setting aside. The fixture gives each test a temporary
 * folder of its own, and failure() turns a thrown FileError into its kind, so that a test can
 * compare it. Disk errors come from FullDisk objects, whose scope decides which writes fail. Moves
 * between file systems use a second temporary folder below /dev/shm.
 */
#include "base/Files.h"
#include "support/FullDisk.h"

#include <gmock/gmock.h>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>
#include <thread>

using namespace Qt::StringLiterals;

class FilesTest : public testing::Test
{
protected:
    QString path(const QString& name) const { return m_folder.filePath(name); }

    // Returns nothing if the function ends normally. Exceptions other than FileError pass through
    // and fail the test.
    template <typename Function> static std::optional<FileError::Kind> failure(Function function)
    {
        try {
            function();
        } catch (const FileError& error) {
            return error.kind;
        }
        return {};
    }

private:
    QTemporaryDir m_folder;
};

TEST_F(FilesTest, ReplacesFileContentsAtomically)
{
    // Neither new nor new/folder exists yet, so the first write has to create both.
    const QString file = path(u"new/folder/key"_s);
    writeFile(file, "old", ownerOnly);
    QFile::link(file, path(u"link"_s));
    // Keeps the old file open during the second write. It can still read "old" afterwards only if
    // the write puts a new file in place instead of changing the existing one.
    QFile reader(file);
    ASSERT_TRUE(reader.open(QFile::ReadOnly));

    // Writing through the link must replace its target, not the link. The target also has to stay
    // closed to others, although this call passes no permissions.
    writeFile(path(u"link"_s), "new");
    EXPECT_EQ(reader.readAll(), "old");
    EXPECT_EQ(readFile(file), "new");
    EXPECT_TRUE(QFileInfo(path(u"link"_s)).isSymLink());
    const auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    EXPECT_FALSE(QFileInfo(file).permissions() & others);
}

TEST_F(FilesTest, PreservesTheOldFileWhenWritingFails)
{
    const QString file = path(u"file"_s);
    // Ignores the results of its 1000 writes, so writeFileStreamed() itself has to notice that one
    // failed.
    const auto streamedReply = [](QIODevice& device) {
        for (int i = 0; i < 1000; ++i)
            device.write(QByteArray(100, 'x'));
    };
    const std::function<void()> writes[] = {
        [&] { writeFile(file, QByteArray(100, 'x')); }, // stays in the buffer until the file is closed
        [&] { writeFile(file, QByteArray(100'000, 'x')); },
        [&] { writeFileStreamed(file, streamedReply); },
    };
    writeFile(file, "old");
    for (const auto& write : writes) {
        // Made anew for each write and gone before the next one. The limit of 50 is below even the
        // smallest content, which has 100 bytes.
        const FullDisk disk(50);
        EXPECT_EQ(failure(write), FileError::Kind::failed);
    }
    // The disk is full for only a part of the writing, because the inner scope ends before "end"
    // is written. Even if that last write succeeds, the earlier data is missing, so the first
    // error must still count.
    const auto withFreedSpace = [&](QIODevice& device) {
        {
            const FullDisk disk;
            streamedReply(device);
        }
        device.write("end");
    };
    EXPECT_EQ(failure([&] { writeFileStreamed(file, withFreedSpace); }), FileError::Kind::failed);
    EXPECT_THROW(writeFileStreamed(file, [](QIODevice&) { throw Error(u"given up"_s); }), Error);
    EXPECT_EQ(readFile(file), "old");
    // Five attempts have failed by now, and none may leave a file next to the original. Hidden
    // files aren't listed here.
    EXPECT_EQ(QDir(path({})).entryList(QDir::Files), QStringList{u"file"_s});

    writeFileStreamed(file, streamedReply);
    EXPECT_EQ(readFile(file), QByteArray(100'000, 'x'));
}

TEST_F(FilesTest, ReportsAnUnwritableFolder)
{
    // The proc file system doesn't let programs create files, not even as root.
    EXPECT_EQ(failure([] { writeFile(u"/proc/quorin"_s, "text"); }), FileError::Kind::failed);
}

TEST_F(FilesTest, DistinguishesMissingFromUnreadableFiles)
{
    writeFile(path(u"file"_s), {});
    EXPECT_EQ(failure([&] { readFile(path(u"none"_s)); }), FileError::Kind::notFound);
    // The first path is the temporary folder itself. The second leads through a regular file,
    // which the system reports differently from a missing one. The third can be opened, but
    // reading fails because nothing is mapped at address 0.
    for (const QString& unreadable : {path({}), path(u"file/below"_s), u"/proc/self/mem"_s})
        EXPECT_EQ(failure([&] { readFile(unreadable); }), FileError::Kind::failed) << unreadable.toStdString();
    EXPECT_EQ(failure([&] { writeFile(path(u"file/below"_s), {}); }), FileError::Kind::failed);
}

TEST_F(FilesTest, RejectsPathsOutsideTheFolder)
{
    const QString root = path(u"root"_s);
    QDir().mkpath(root + u"/src"_s);
    // The name begins with that of the root, so comparing only the start of the paths would
    // wrongly accept ../root-2/a.
    QDir().mkpath(path(u"root-2"_s));
    // The link up leads out of the root, dangling points to a missing target outside, and code
    // stays inside.
    QFile::link(path({}), root + u"/up"_s);
    QFile::link(path(u"not there yet"_s), root + u"/dangling"_s);
    QFile::link(root + u"/src"_s, root + u"/code"_s);

    // Links that stay inside are kept as given: code/new/a.js doesn't become src/new/a.js. Dots
    // are resolved in the text, so up/../a.js is a.js in the root, although following up first
    // would lead outside.
    const std::pair<QString, QString> inside[] = {
        {u"src/a.js"_s, u"/src/a.js"_s}, {u"new/../src//a.js"_s, u"/src/a.js"_s},
        {u"up/../a.js"_s, u"/a.js"_s},   {u"code/new/a.js"_s, u"/code/new/a.js"_s},
        {root + u"/a.js"_s, u"/a.js"_s},
    };
    for (const auto& [given, expected] : inside)
        EXPECT_EQ(insideFolder(root, given), root + expected) << given.toStdString();
    // src/.. is the root itself, which doesn't count as inside. A dangling link must be refused
    // too, since writing to it would create its target outside. A null character would cut the
    // path short in system calls.
    for (const QString& given : {u""_s, u"src/.."_s, u"../root-2/a"_s, u"src/../../a"_s, u"/etc/passwd"_s, u"up/a"_s,
                                 u"up/new/a"_s, u"dangling"_s, u"dangling/a"_s, u"a\0b"_s})
        EXPECT_EQ(insideFolder(root, given), std::nullopt) << given.toStdString();
    EXPECT_EQ(insideFolder(path(u"new"_s), u"a/b"_s), path(u"new/a/b"_s));
}

TEST_F(FilesTest, MovesFilesWithoutReplacingOthers)
{
    // Usually a file system of its own, where a rename isn't possible and the file has to be
    // copied and then removed.
    const QTemporaryDir otherFileSystem(u"/dev/shm/XXXXXX"_s);
    // Lies far in the past, so a copy that doesn't take over the time would show the current one.
    const auto modified = QDateTime::fromSecsSinceEpoch(1'000'000'000);
    for (const QString& folder : {path(u"new"_s), otherFileSystem.path()}) {
        const QString from = path(u"from"_s);
        const QString to = folder + u"/to"_s;
        writeFile(from, "mine", ownerOnly);
        QFile file(from);
        ASSERT_TRUE(file.open(QFile::ReadWrite) && file.setFileTime(modified, QFile::FileModificationTime));
        file.close();

        moveFile(from, to);
        EXPECT_FALSE(QFile::exists(from));
        EXPECT_EQ(readFile(to), "mine");
        EXPECT_EQ(QFileInfo(to).lastModified(), modified);
        EXPECT_FALSE(QFileInfo(to).permissions() & QFile::ReadOther);

        // The target exists now, so this move must fail and leave both files as they were.
        writeFile(from, "second");
        EXPECT_EQ(failure([&] { moveFile(from, to); }), FileError::Kind::exists);
        EXPECT_EQ(readFile(from), "second");
        EXPECT_EQ(readFile(to), "mine");
    }
    EXPECT_EQ(failure([&] { moveFile(path(u"none"_s), path(u"to"_s)); }), FileError::Kind::notFound);
}

TEST_F(FilesTest, ExplainsWhyAMoveFailed)
{
    const QTemporaryDir otherFileSystem(u"/dev/shm/XXXXXX"_s);
    const QString from = path(u"from"_s);
    const QByteArray content(100'000, 'x');
    writeFile(from, content);
    QString message;
    try {
        // Has room for half of the content, so the copy breaks off midway. The limit is lifted
        // before the checks below.
        const FullDisk disk(50'000);
        moveFile(from, otherFileSystem.filePath(u"to"_s));
    } catch (const FileError& error) {
        message = error.message();
    }
    EXPECT_EQ(message, u"from: "_s + qt_error_string(EFBIG));
    EXPECT_EQ(readFile(from), content);
    EXPECT_TRUE(QDir(otherFileSystem.path()).isEmpty());
}

TEST_F(FilesTest, LeavesFilesInPlaceIfMovingFails)
{
    const QTemporaryDir otherFileSystem(u"/dev/shm/XXXXXX"_s);
    writeFile(path(u"from"_s), QByteArray(100'000, 'a'));
    // This limit stays in force until the test ends, which is fine because the checks only read.
    const FullDisk full(1000);
    EXPECT_THAT([&] { moveFile(path(u"from"_s), otherFileSystem.filePath(u"to"_s)); },
                testing::ThrowsMessage<FileError>(testing::HasSubstr(qt_error_string(EFBIG).toStdString())));
    EXPECT_EQ(readFile(path(u"from"_s)).size(), 100'000);
    EXPECT_TRUE(QDir(otherFileSystem.path()).isEmpty());
}

TEST_F(FilesTest, AddsANumberToDuplicateFileNames)
{
    // The number goes before the last suffix, so a.tar.gz becomes a.tar 2.gz. The dot that starts
    // .env doesn't begin a suffix.
    const std::pair<QString, QString> names[] = {
        {u"a.tar.gz"_s, u"a.tar 2.gz"_s}, {u"README"_s, u"README 2"_s}, {u".env"_s, u".env 2"_s}};
    for (const auto& [taken, next] : names) {
        EXPECT_EQ(freePath(path(taken)), path(taken));
        // A link without a target must count as taken, although QFile::exists() follows links and
        // would find nothing.
        QFile::link(path(u"gone"_s), path(taken));
        EXPECT_EQ(freePath(path(taken)), path(next));
    }
    // README is still taken by the link from above. Each round uses up the name it was offered, so
    // the next one gets the next number, up to README-99. After that, there's no free path.
    for (int number = 2; number <= 99; ++number) {
        EXPECT_EQ(freePath(path(u"README"_s), u'-'), path(u"README-%1"_s.arg(number)));
        writeFile(path(u"README-%1"_s.arg(number)), {});
    }
    EXPECT_EQ(freePath(path(u"README"_s), u'-'), std::nullopt);
}

TEST_F(FilesTest, ChoosesUniqueNamesDuringConcurrentMoves)
{
    {
        // A jthread joins when it's destroyed, so all moves are done at the end of this block,
        // before the files are counted.
        std::vector<std::jthread> movers;
        // 99 files use up all the names there are: a.png and a-2.png to a-99.png.
        for (int number = 0; number < 99; ++number)
            writeFile(path(QString::number(number)), QByteArray::number(number));
        for (int number = 0; number < 99; ++number)
            movers.emplace_back(
                [=, this] { moveToFreePath(path(QString::number(number)), path(u"to/a.png"_s), u'-'); });
    }
    EXPECT_EQ(QDir(path(u"to"_s)).entryList(QDir::Files).size(), 99);
    // No name is free any more, but a file that already has one of them may keep it.
    EXPECT_EQ(moveToFreePath(path(u"to/a-7.png"_s), path(u"to/a.png"_s), u'-'), path(u"to/a-7.png"_s));

    writeFile(path(u"last"_s), {});
    EXPECT_EQ(failure([&] { moveToFreePath(path(u"last"_s), path(u"to/a.png"_s), u'-'); }), FileError::Kind::exists);
    EXPECT_EQ(failure([&] { moveToFreePath(path(u"none"_s), path(u"new/a.png"_s)); }), FileError::Kind::notFound);
    // A failed move mustn't leave a new, empty target folder behind.
    EXPECT_FALSE(QFileInfo::exists(path(u"new"_s)));
}

TEST_F(FilesTest, CreatesTheTrashFolderWhenNeeded)
{
    writeFile(QDir::home().filePath(u"old.txt"_s), "old");
    moveToTrash(QDir::home().filePath(u"old.txt"_s));
    EXPECT_FALSE(QDir::home().exists(u"old.txt"_s));
    // The file is expected under its own name, so the trash mustn't contain an old.txt before the
    // test.
    EXPECT_EQ(readFile(QDir::home().filePath(u".local/share/Trash/files/old.txt"_s)), "old");
    EXPECT_EQ(failure([&] { moveToTrash(path(u"none"_s)); }), FileError::Kind::notFound);
}

TEST_F(FilesTest, BacksUpEveryDamagedFile)
{
    // In the second round, a.json.damaged is taken. The new copy becomes a.json 2.damaged, and the
    // first one isn't overwritten.
    for (const char* content : {"first", "second"}) {
        writeFile(path(u"a.json"_s), content);
        setAside(path(u"a.json"_s));
        EXPECT_FALSE(QFile::exists(path(u"a.json"_s)));
    }
    EXPECT_EQ(readFile(path(u"a.json.damaged"_s)), "first");
    EXPECT_EQ(readFile(path(u"a.json 2.damaged"_s)), "second");
}
