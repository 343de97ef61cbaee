#include "chat/window/composer/AttachmentReader.h"

#include "base/Files.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QPainter>
#include <QPdfWriter>
#include <QTemporaryDir>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace {
class AttachmentReaderTest : public testing::Test
{
protected:
    QString textOf(const QString& name) const { return await(AttachmentReader::read(folder.filePath(name))).content; }
    QString textOf(const QString& name, const QByteArray& bytes) const
    {
        writeFile(folder.filePath(name), bytes);
        return textOf(name);
    }

    const QTemporaryDir folder;
};
} // namespace

TEST_F(AttachmentReaderTest, theEncodingIsFoundByItsMarkOrItsBytes)
{
    const struct
    {
        const char* name;
        QByteArray bytes;
        QString text;
    } cases[] = {
        {"utf8.txt", "caf\xC3\xA9", u"café"_s},
        {"marked.md", "\xEF\xBB\xBFhi", u"hi"_s},
        {"utf16.TXT", QByteArray("\xFF\xFEh\0i\0", 6), u"hi"_s},
        {"latin1.csv", "caf\xE9 noir", u"café noir"_s},
        {"ends-like-utf8.csv", "caf\xE9", u"café"_s},
    };
    for (const auto& [name, bytes, text] : cases)
        EXPECT_EQ(textOf(QString::fromLatin1(name), bytes), text) << name;
}

TEST_F(AttachmentReaderTest, onlyWhatAQuestionCanTakeIsKept)
{
    EXPECT_EQ(textOf(u"fits.txt"_s, QByteArray(50'000, 'x')).size(), 50'000);

    // The limit lies inside a character, and so does the end of what is read.
    const QString cut = textOf(u"long.txt"_s, "x" + QByteArray("\xC3\xA9").repeated(200'000));
    EXPECT_TRUE(cut.endsWith(u"éé\n\n[... content truncated at 50KB limit ...]"_s));
    EXPECT_EQ(cut.count(u'é'), 24'999);

    QFile huge(folder.filePath(u"huge.txt"_s));
    ASSERT_TRUE(huge.open(QIODevice::WriteOnly) && huge.write("text\n") && huge.resize(qint64(8) << 30));
    EXPECT_THROW(textOf(u"huge.txt"_s), AttachmentReader::Refused); // the rest is zeros
}

TEST_F(AttachmentReaderTest, whatHasNoTextIsRefusedByName)
{
    writeFile(folder.filePath(u"photo.png"_s), "text");
    writeFile(folder.filePath(u"binary.txt"_s), QByteArray("a\0b", 3));
    writeFile(folder.filePath(u"blank.txt"_s), " \n");
    writeFile(folder.filePath(u"broken.pdf"_s), "text");
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"folder.txt"_s));
    ASSERT_EQ(mkfifo(QFile::encodeName(folder.filePath(u"pipe.txt"_s)), 0600), 0);
    for (const QString& name : {u"photo.png"_s, u"binary.txt"_s, u"blank.txt"_s, u"broken.pdf"_s, u"folder.txt"_s,
                                u"pipe.txt"_s, u"deleted.txt"_s, u"deleted.pdf"_s}) {
        try {
            textOf(name);
            ADD_FAILURE() << name.toStdString();
        } catch (const AttachmentReader::Refused& refusal) {
            EXPECT_TRUE(refusal.message().contains(name)) << refusal.what();
        }
    }
}

TEST_F(AttachmentReaderTest, thePagesOfAPdfArePartedByAnEmptyLine)
{
    {
        QPdfWriter pdf(folder.filePath(u"two pages.pdf"_s));
        QPainter painter(&pdf);
        painter.drawText(500, 500, u"one"_s);
        pdf.newPage();
        painter.drawText(500, 500, u"two"_s);
    }
    EXPECT_EQ(textOf(u"two pages.pdf"_s), u"one\n\ntwo"_s);
}
