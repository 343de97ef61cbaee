/*
 * Runs a copy of the fetch-speech script in a temporary folder and checks its results, messages
 * and requests. SetUp() writes a file list whose small packages come from a local folder through
 * npm, while the multilingual model comes from a scripted HTTP server. Two routes lead through the
 * script: fetchInto() fills a given folder, and fetchModel() downloads the model alone. The tests
 * damage or remove sources between runs to see what the script keeps and what it rejects.
 */
#include "base/Files.h"
#include "base/process/Process.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <gtest/gtest.h>
#include <QCryptographicHash>
#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

/// Runs the script with its own list: a model on a scripted hub, and a package that npm finds in a folder.
class FetchSpeechTest : public testing::Test
{
protected:
    void SetUp() override
    {
        QFile::copy(u"scripts/fetch-speech"_s, root.filePath(u"fetch-speech"_s));
        QDir(root.path()).mkdir(u"bin"_s);
        QFile::link(u"/bin/true"_s, root.filePath(u"bin/sleep"_s)); // so that nobody waits before another attempt
        writeFile(root.filePath(u"package/package.json"_s), R"({"name": "parts", "version": "1.0.0"})");
        writeFile(root.filePath(u"package/dist/part"_s), "part");
        QString list;
        // Each name gets a section with the same one-file package. Both processor types are
        // listed, so the list suits either kind of machine.
        for (const QString& name : {u"engine-x86_64"_s, u"engine-aarch64"_s, u"detector"_s, u"english"_s})
            list +=
                u"[%1]\nnpm %2\nfile part %3 dist/part\n"_s.arg(name, root.filePath(u"package"_s), checksumOf("part"));
        list += u"[multilingual]\naddress %1\nfile model %2 weights\n"_s.arg(hub.url(), checksumOf("0123456789"));
        writeFile(root.filePath(u"speech/files.txt"_s), list.toUtf8());
    }

    // Gives the SHA-256 as 64 lowercase hexadecimal digits, as the list needs it.
    static QString checksumOf(const QByteArray& content)
    {
        return QString::fromLatin1(QCryptographicHash::hash(content, QCryptographicHash::Sha256).toHex());
    }

    Task<ProcessResult> fetch(const QStringList& arguments) const
    {
        // The changed environment keeps the user's cache and data folders out of the test. The
        // test's own bin folder comes first in PATH, so its "sleep" is found before the real one,
        // and no_proxy lets requests reach the local server directly.
        return runProcess(
            {u"env"_s, QStringList{u"XDG_CACHE_HOME="_s + root.filePath(u"cache"_s), u"XDG_DATA_HOME="_s + root.path(),
                                   u"PATH=%1/bin:%2"_s.arg(root.path(), qEnvironmentVariable("PATH")), u"no_proxy=*"_s,
                                   root.filePath(u"fetch-speech"_s)} +
                           arguments});
    }

    ProcessResult fetchInto(const QString& folder) const { return await(fetch({u"--into"_s, root.filePath(folder)})); }

    /// Fetches the model with the engine next to the script, as in an installation.
    ProcessResult fetchModel() const
    {
        // With these parts in place, the model is all that's left to fetch.
        for (const QString& name : {u"engine-x86_64"_s, u"engine-aarch64"_s, u"detector"_s})
            writeFile(root.filePath(u"speech/%1/part"_s.arg(name)), "part");
        return await(fetch({u"multilingual"_s}));
    }

    QTemporaryDir root;
    HttpServer hub;
    // Has to be declared after root, because members are initialized in this order. The path
    // follows from XDG_DATA_HOME, which fetch() sets to root.
    const QString model = root.filePath(u"Quorin/speech/multilingual/model"_s);
};

TEST_F(FetchSpeechTest, RepairsFilesFromTheCache)
{
    const QStringList arguments{u"--into"_s, root.filePath(u"one"_s)};
    Task<ProcessResult> atTheSameTime = fetch(arguments);
    EXPECT_TRUE(await(fetch(arguments)).succeeded());
    EXPECT_TRUE(await(std::move(atTheSameTime)).succeeded());

    // From here on, the cache is the only source. One folder has a file that was cut short to
    // "pa", and the other doesn't exist yet.
    QDir(root.filePath(u"package"_s)).removeRecursively();
    writeFile(root.filePath(u"one/english/part"_s), "pa");
    for (const QString& clone : {u"one"_s, u"other"_s}) {
        const ProcessResult result = fetchInto(clone);
        EXPECT_TRUE(result.succeeded());
        EXPECT_EQ((result.output + result.errors).toStdString(), "");
        EXPECT_EQ(readFile(root.filePath(clone + u"/english/part"_s)), "part");
    }
}

TEST_F(FetchSpeechTest, ExplainsBadPackages)
{
    // The list still has the checksum of "part", so npm delivers the package but its content
    // doesn't match.
    writeFile(root.filePath(u"package/dist/part"_s), "changed");
    const ProcessResult changed = fetchInto(u"one"_s);
    EXPECT_FALSE(changed.succeeded());
    EXPECT_EQ(changed.errors.count('\n'), 1) << changed.errors.toStdString();
    QDir(root.filePath(u"package"_s)).removeRecursively();
    const ProcessResult missing = fetchInto(u"one"_s);
    EXPECT_FALSE(missing.succeeded());
    EXPECT_EQ(missing.errors.count(" code ENOENT"), 1) << missing.errors.toStdString();
    EXPECT_FALSE(QDirIterator(root.filePath(u"one"_s), QDir::Files, QDirIterator::Subdirectories).hasNext());
}

TEST_F(FetchSpeechTest, ResumesInterruptedDownloads)
{
    // Five answers for two runs. The first run gets 4 of 10 bytes and then two broken connections,
    // and gives up. The second gets another broken connection and then bytes 4 to 9, which
    // complete the 4 bytes kept from the first run.
    hub.on("/weights").sendRaw("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\n0123").breakOff();
    for (int failure = 0; failure < 3; ++failure)
        hub.on("/weights").breakOff();
    hub.on("/weights")
        .sendRaw("HTTP/1.1 206 Partial\r\nContent-Range: bytes 4-9/10\r\nContent-Length: 6\r\n\r\n456789");
    EXPECT_FALSE(fetchModel().succeeded()) << "has tried three times";
    EXPECT_FALSE(QFile::exists(model));
    const ProcessResult result = fetchModel();
    EXPECT_TRUE(result.succeeded()) << "has tried twice";
    EXPECT_TRUE(result.errors.contains("100.0%"));
    EXPECT_EQ(readFile(model), "0123456789");
    EXPECT_TRUE(fetchModel().succeeded());
    // The third run found the finished model and asked for nothing, so it's still 3 + 2 requests.
    EXPECT_EQ(hub.requests().size(), 5);
}

TEST_F(FetchSpeechTest, RejectsAWrongChecksum)
{
    // The first run has to stop at the wrong content: another attempt would get the right answer
    // and succeed. The second run mustn't reuse anything of the rejected download.
    hub.answer("/weights", "something else");
    hub.answer("/weights", "0123456789");
    EXPECT_FALSE(fetchModel().succeeded());
    EXPECT_FALSE(QFile::exists(model));
    EXPECT_TRUE(fetchModel().succeeded());
}
