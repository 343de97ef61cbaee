/*
 * Checks how an attachment on disk becomes plain text, and which files are refused. Each test
 * writes its input into a temporary folder, then calls AttachmentReader::read through textOf,
 * which waits for the result and lets a Refused exception reach the test. Text files go through
 * decoding and a size limit, while PDFs are drawn on the spot with QPdfWriter so that the expected
 * layout is known.
 */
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

TEST_F(AttachmentReaderTest, DetectsTextEncodings)
{
    // The byte E9 is é in Latin-1 but starts a three-byte sequence in UTF-8, so both csv files
    // must fall back, even where the text ends before the sequence could be completed. The UTF-16
    // bytes need an explicit length because the literal contains zeros.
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
        {"server.log", "started", u"started"_s},
        {"Makefile", "all:", u"all:"_s},
        {"notes", "no extension", u"no extension"_s},
    };
    for (const auto& [name, bytes, text] : cases)
        EXPECT_EQ(textOf(QString::fromLatin1(name), bytes), text) << name;
}

TEST_F(AttachmentReaderTest, TruncatesLongFiles)
{
    // Exactly at the limit, nothing is cut and no notice is added.
    EXPECT_EQ(textOf(u"fits.txt"_s, QByteArray(50'000, 'x')).size(), 50'000);

    // The limit is in the middle of a character, and so is the end of the part that is read.
    const QString cut = textOf(u"long.txt"_s, "x" + QByteArray("\xC3\xA9").repeated(200'000));
    EXPECT_TRUE(cut.endsWith(u"éé\n\n[... content truncated at 50KB limit ...]"_s));
    // The x takes one byte and 24,999 two-byte letters take 49,998, which makes 49,999. The next
    // letter would straddle byte 50,000, so it is dropped whole.
    EXPECT_EQ(cut.count(u'é'), 24'999);

    // The cast keeps 8 << 30, which is 8 GiB, from overflowing an int.
    QFile huge(folder.filePath(u"huge.txt"_s));
    ASSERT_TRUE(huge.open(QIODevice::WriteOnly) && huge.write("text\n") && huge.resize(qint64(8) << 30));
    EXPECT_THROW(textOf(u"huge.txt"_s), AttachmentReader::Refused); // the rest of the file is zeros
}

TEST_F(AttachmentReaderTest, RejectsFilesWithoutText)
{
    // The content is harmless text, so only the name can lead to the refusal.
    writeFile(folder.filePath(u"photo.png"_s), "text");
    writeFile(folder.filePath(u"binary.txt"_s), QByteArray("a\0b", 3));
    writeFile(folder.filePath(u"blank.txt"_s), " \n");
    writeFile(folder.filePath(u"broken.pdf"_s), "text");
    ASSERT_TRUE(QDir(folder.path()).mkdir(u"folder.txt"_s));
    // Opening a pipe for reading normally blocks until somebody opens it for writing, so a plain
    // open would hang the test here.
    ASSERT_EQ(mkfifo(QFile::encodeName(folder.filePath(u"pipe.txt"_s)), 0600), 0);
    // The literal is split because E would otherwise count as another hex digit of \x7F.
    writeFile(folder.filePath(u"program"_s), QByteArray("\x7F"
                                                        "ELF\2\1\0\0",
                                                        8));
    // The two deleted files are never created, so they cover a file that is gone before it is
    // read.
    for (const QString& name : {u"photo.png"_s, u"binary.txt"_s, u"program"_s, u"blank.txt"_s, u"broken.pdf"_s,
                                u"folder.txt"_s, u"pipe.txt"_s, u"deleted.txt"_s, u"deleted.pdf"_s}) {
        try {
            textOf(name);
            ADD_FAILURE() << name.toStdString();
        } catch (const AttachmentReader::Refused& refusal) {
            EXPECT_TRUE(refusal.message().contains(name)) << refusal.what();
        }
    }
}

TEST_F(AttachmentReaderTest, SuggestsPDFForOfficeFiles)
{
    // Returns the text if reading succeeds against expectation, which then fails the check of the
    // ending. The bytes are the same for every name, so the differing advice can only come from
    // the name.
    const auto refusal = [&](const QString& name) {
        try {
            return textOf(name, "PK\3\4");
        } catch (const AttachmentReader::Refused& refusal) {
            return refusal.message();
        }
    };
    for (const QString& name : {u"letter.docx"_s, u"letter.odt"_s, u"old.doc"_s, u"sums.xlsx"_s, u"talk.pptx"_s})
        EXPECT_TRUE(refusal(name).endsWith(u"Save it as a PDF first."_s)) << refusal(name).toStdString();
    for (const QString& name : {u"photo.jpg"_s, u"song.mp3"_s, u"all.zip"_s})
        EXPECT_TRUE(refusal(name).endsWith(u"isn't a text or PDF file."_s)) << refusal(name).toStdString();
}

TEST_F(AttachmentReaderTest, SeparatesPDFPages)
{
    {
        // The inner scope destroys the painter and then the writer, which completes the PDF before
        // it is read.
        QPdfWriter pdf(folder.filePath(u"two pages.pdf"_s));
        QPainter painter(&pdf);
        painter.drawText(500, 500, u"one"_s);
        pdf.newPage();
        painter.drawText(500, 500, u"two"_s);
    }
    EXPECT_EQ(textOf(u"two pages.pdf"_s), u"one\n\ntwo"_s);
}

TEST_F(AttachmentReaderTest, PreservesPDFTablesAndColumns)
{
    // Draws each list as a column, with rows 190 units apart, or 11.4 points at the writer's
    // default of 1200 dots per inch. The shift moves each further column down: 95 puts its lines
    // halfway between those of its neighbour.
    const auto draw = [&](const QString& name, const QList<QStringList>& columns, int shift = 0) {
        QPdfWriter pdf(folder.filePath(name));
        QPainter painter(&pdf);
        for (int column = 0; column < columns.size(); ++column) {
            for (int row = 0; row < columns[column].size(); ++row)
                painter.drawText(500 + column * 2600, 500 + row * 190 + column * shift, columns[column][row]);
        }
    };
    // The empty cell holds its place, so 25.00 stays on the line of Gym.
    draw(u"statement.pdf"_s, {{u"Rent"_s, u"Salary"_s, u"Gym"_s}, {u"700.00"_s, {}, u"25.00"_s}});
    const QStringList rows = textOf(u"statement.pdf"_s).split(u'\n', Qt::SkipEmptyParts);
    ASSERT_EQ(rows.size(), 3);
    EXPECT_EQ(rows[0].simplified(), u"Rent 700.00"_s);
    EXPECT_EQ(rows[1].simplified(), u"Salary"_s);

    // A payee that takes up several lines, and articles with a few numbers.
    draw(u"payees.pdf"_s,
         {{u"01.03."_s, {}, {}, {}, u"02.03."_s}, QStringList(8, u"Stadtwerke Musterstadt"_s), {u"9,50"_s}});
    // The amount must stay on the line of its date, although the payee between them runs on for
    // eight lines.
    EXPECT_TRUE(textOf(u"payees.pdf"_s).section(u'\n', 0, 0).endsWith(u"9,50"_s));
    for (const int shift : {0, 95}) {
        draw(u"articles.pdf"_s,
             {QStringList(8, u"the harbour is being dredged"_s) << u"in 2026"_s << u"in 2027"_s,
              QStringList(8, u"bakers complain of butter"_s)},
             shift);
        // The end of one line is followed by the start of the next line in the same column.
        // Reading across the page would put "bakers" after "dredged".
        EXPECT_TRUE(textOf(u"articles.pdf"_s).simplified().contains(u"dredged the harbour is"_s)) << shift;
    }
}
