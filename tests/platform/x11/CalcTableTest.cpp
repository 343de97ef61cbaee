/*
 * Checks the spreadsheet that withTablesForCalc() adds to copied HTML, so that Calc gets numbers
 * as numbers, text as text and formulas in its own notation. One test unpacks the whole archive,
 * and the other compares single formulas through storedFormula(). Both rely on a fixture that puts
 * a made-up office installation into the PATH before the first test, because its translations are
 * read just once.
 */
#include "platform/linux/x11/CalcTable.h"
#include "base/Files.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QTextDocumentFragment>

using namespace Qt::StringLiterals;

namespace {
const QString document =
    uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s;

/// The formula that Calc gets for one that a model has written in A1.
QString storedFormula(const QString& formula)
{
    const Pasteboard::Contents contents = withTablesForCalc(
        {{u"text/html"_s, "<table><tr><td>" + formula.toHtmlEscaped().toUtf8() + "</td></tr></table>"}});
    // The pattern works on the bytes of the archive itself, so the sheet has to be stored
    // uncompressed. A quote inside the formula is an entity there and doesn't end the match.
    static const QRegularExpression formulaInSheet(u"table:formula=\"([^\"]*)"_s);
    return QTextDocumentFragment::fromHtml(
               formulaInSheet.match(QString::fromLatin1(contents.value(document))).captured(1))
        .toPlainText();
}

struct CalcTableTest : testing::Test
{
    /// Installs a LibreOffice with a German translation of one function, which is only read once.
    static void SetUpTestSuite()
    {
        const auto number = [](quint32 value) { return QByteArray(reinterpret_cast<const char*>(&value), 4); };
        const QByteArray english = "FUNCTIONS\4SUM";
        // A gettext file: a header of 28 bytes, table entries of 8 bytes each at 28 and 36, and
        // the strings from 44. The English one has 13 bytes, so SUMME starts at 57.
        const QByteArray translation = number(0x950412de) + number(0) + number(1) + number(28) + number(36) +
                                       number(0) + number(0) + number(quint32(english.size())) + number(44) +
                                       number(5) + number(quint32(44 + english.size())) + english + "SUMME";
        const QDir office = QDir::home().filePath(u"office"_s);
        writeFile(office.filePath(u"resource/de/LC_MESSAGES/for.mo"_s), translation);
        writeFile(office.filePath(u"soffice"_s), "");
        QFile::setPermissions(office.filePath(u"soffice"_s), QFile::ReadOwner | QFile::ExeOwner);
        qputenv("PATH", office.path().toUtf8() + ':' + qgetenv("PATH"));
    }
};
} // namespace

TEST_F(CalcTableTest, KeepsNumbersTextAndFormulas)
{
    // The paragraph takes row 1 and moves the table down by one, so B1:B2 becomes B2:B3. $B$2 is
    // in the table and moves too, $F$1 is outside and stays, and "B1" is just text.
    const Pasteboard::Contents contents = withTablesForCalc(
        {{u"text/html"_s, "<p>Costs:</p><table><tr><td><div>Rent &lt; &Auml;</div></td><td>-1,200.50</td></tr>"
                          "<tr><td>0171</td><td>1234567890123456</td></tr><tr><td>a<br>b</td><td>=SUM(B1:B2)/"
                          "$B$2*$F$1&amp;\"B1\"</td></tr></table>"}});
    QProcess unzip;
    unzip.start(u"python3"_s, {u"-c"_s, u"import io, sys, zipfile\n"
                                        "archive = zipfile.ZipFile(io.BytesIO(sys.stdin.buffer.read()))\n"
                                        "sys.stdout.buffer.write(archive.read('content.xml'))"_s});
    unzip.write(contents.value(document));
    unzip.closeWriteChannel();
    ASSERT_TRUE(unzip.waitForFinished());
    const QByteArray sheet = unzip.readAllStandardOutput();
    qsizetype place = 0;
    for (const QByteArray part :
         {"<text:p>Costs:</text:p>", "table-row", "<text:p>Rent &lt; Ä</text:p>", "office:value=\"-1200.5\"",
          "table-row", "<text:p>0171</text:p>", "<text:p>1234567890123456</text:p>", "table-row",
          "<text:p>a</text:p><text:p>b</text:p>", "table:formula=\"oooc:=SUM(B2:B3)/B3*$F$1&amp;&quot;B1&quot;\""}) {
        // Searching from the last place on also checks the order.
        place = sheet.indexOf(part, place);
        ASSERT_GE(place, 0) << part.constData() << " isn't there or in the wrong place: " << sheet.constData();
    }
}

TEST_F(CalcTableTest, TranslatesFormulas)
{
    // Argument separators become semicolons, but the comma in "a,b" stays. SUMME needs the German
    // translation, and its 1,5 is a decimal number. In braces, commas turn into semicolons and
    // semicolons into '|'.
    const std::pair<QString, std::string> formulas[] = {
        {u"=IFS(B1>1,\"a,b\",TRUE,STDEV.S(C1:C9))"_s, "oooc:=IFS(B1>1;\"a,b\";TRUE;STDEV.S(C1:C9))"},
        {u"=SUMME(B1:B4;1,5)"_s, "oooc:=SUM(B1:B4;1.5)"},
        {u"=EDATE(B1,SUM({1,2;3,4}))"_s, "oooc:=com.sun.star.sheet.addin.Analysis.getEdate(B1;SUM({1;2|3;4}))"},
        {u"=Costs!B1*1.5"_s, "oooc:=Costs.B1*1.5"},
    };
    for (const auto& [written, stored] : formulas)
        EXPECT_EQ(storedFormula(written).toStdString(), stored);
}
