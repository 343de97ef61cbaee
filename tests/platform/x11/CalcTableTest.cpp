#include "platform/linux/x11/CalcTable.h"

#include <gtest/gtest.h>
#include <QProcess>

using namespace Qt::StringLiterals;

TEST(CalcTableTest, KeepsNumbersTextAndFormulas)
{
    const Pasteboard::Contents contents = withTablesForCalc(
        {{u"text/html"_s, "<p>Costs:</p><table><tr><td><div>Rent &lt; &Auml;</div></td><td>-1,200.50</td></tr>"
                          "<tr><td>0171</td><td>1234567890123456</td></tr><tr><td>a<br>b</td><td>=SUM(B1:B2)/"
                          "$B$2*$F$1&amp;\"B1\"</td></tr></table>"}});
    QProcess unzip;
    unzip.start(u"python3"_s, {u"-c"_s, u"import io, sys, zipfile\n"
                                        "archive = zipfile.ZipFile(io.BytesIO(sys.stdin.buffer.read()))\n"
                                        "sys.stdout.buffer.write(archive.read('content.xml'))"_s});
    unzip.write(contents.value(
        uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s));
    unzip.closeWriteChannel();
    ASSERT_TRUE(unzip.waitForFinished());
    const QByteArray sheet = unzip.readAllStandardOutput();
    qsizetype place = 0;
    for (const QByteArray part :
         {"<text:p>Costs:</text:p>", "table-row", "<text:p>Rent &lt; Ä</text:p>", "office:value=\"-1200.5\"",
          "table-row", "<text:p>0171</text:p>", "<text:p>1234567890123456</text:p>", "table-row",
          "<text:p>a</text:p><text:p>b</text:p>", "table:formula=\"excel:=SUM(B2:B3)/B3*$F$1&amp;&quot;B1&quot;\""}) {
        place = sheet.indexOf(part, place);
        ASSERT_GE(place, 0) << part.constData() << " isn't there or in the wrong place: " << sheet.constData();
    }
}
