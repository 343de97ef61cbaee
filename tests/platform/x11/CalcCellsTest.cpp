/*
 * Checks what CalcCells makes of cells that were copied in Calc or Gnumeric: which clipboard
 * contents put an edited text back into them, and when it refuses. For Calc, copyOf() describes
 * the same cells as text, as SYLK, as a link with the range and as zipped XML, and the tests hand
 * the result to a CalcCells. The Gnumeric test writes its one format itself. Two tests call static
 * functions instead, which work on Pasteboard contents.
 */
#include "platform/linux/x11/CalcCells.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const QString sylk = uR"(application/x-openoffice-sylk;windows_formatname="Sylk")"_s;

/// A ZIP archive with only the parts of the headers that are needed to find the file.
QByteArray zipped(const QByteArray& name, const QByteArray& file)
{
    // A local header has 30 bytes before the name, and an entry in the directory at the end has
    // 46. qCompress() puts a length of four bytes and a zlib header of two before the deflated
    // data, but ZIP wants the bare data, so six bytes go.
    return QByteArray(30, '\0') + name + qCompress(file).sliced(6) + QByteArray(46, '\0') + name;
}

QMimeData* copyOf(const QString& text, const QByteArray& cells, const QByteArray& range, const QByteArray& rows)
{
    auto* const copy = new QMimeData;
    copy->setText(text);
    copy->setData(sylk, "ID;PCALCOOO32\n" + cells + "E\n");
    // The separators are null characters. In the literal, the first of them would end the
    // QByteArray, so '|' takes their place until the end.
    copy->setData(uR"(application/x-openoffice-link;windows_formatname="Link")"_s,
                  QByteArray("soffice|/list.ods|" + range + "|calc:extref").replace('|', '\0'));
    copy->setData(uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s,
                  zipped("content.xml", R"(<body xmlns:table="t">)" + rows + "</body>"));
    return copy;
}
} // namespace

// Calc copied B2:D6. Row 2 is empty, and a filter hides row 4.
TEST(CalcCellsTest, ReplacesOnlyChangedText)
{
    // SYLK counts from the corner of the range, so X1;Y2 is B3, but the XML counts from A1: two
    // empty rows, then row 3, whose third cell, C3 with "late", has a formula. Ida is in the
    // hidden row 4. The text leaves out the empty and the hidden row, so its two lines belong to
    // Y2 and Y4.
    const std::unique_ptr<QMimeData> copy(
        copyOf(u"Tom\tlate\t40\n\t\t1 May\n"_s,
               "C;X1;Y2;K\"Tom\"\nC;X2;Y2;K\"late\"\nC;X3;Y2;K40\nC;X1;Y3;K\"Ida\"\nC;X2;Y4;K\"\"\nC;X3;Y4;K46143\n",
               "List.B2:D6",
               R"(<table:table-row table:number-rows-repeated="2"/>
                  <table:table-row><table:table-cell table:number-columns-repeated="2"/>
                      <table:table-cell table:formula="of:=1"/></table:table-row>
                  <table:table-row table:visibility="collapse"/><table:table-row/>)"));
    const CalcCells cells(*copy);
    EXPECT_EQ(cells.range(), "List.B2:D6");
    const struct
    {
        QString text;
        QByteArray changed; ///< nothing if the text can't be pasted
        // False if a changed cell has to keep its old value, but still true if the text doesn't
        // fit the cells at all.
        bool isComplete = true;
    } cases[] = {
        {u"Tom;\tlate\t40\n\t\t1 May\n"_s, "C;X1;Y2;K\"Tom;;\"\n"},
        {u"Tim\tsoon\t40\nnew\t\t2 May\n"_s, "C;X1;Y2;K\"Tim\"\nC;X1;Y4;K\"new\"\n", false},
        {u"Tom\tlate\t41\n\t\t1 May\n"_s, {}, false},
        {u"Here they are:\nTom\tlate\t40\n\t\t1 May\n"_s, {}},
        {u"Tom\tlate\t40\tnew\n\t\t1 May\n"_s, {}},
        {u"Tom late 40\n\t\t1 May\n"_s, {}},
        {u"\t\t1 May\nTom\tlate\t40\n"_s, {}},
    };
    // The second text changes four cells, but only Tim and new arrive: C3 has a formula, and 1 May
    // is the number 46143 in SYLK. In the first, the semicolon is doubled because a single one
    // would end the field. The last four have an extra line, an extra column, no tabs or swapped
    // rows.
    for (const auto& [text, changed, isComplete] : cases) {
        const Selection::CellReplacement replacement = cells.replacedBy(text);
        EXPECT_EQ(replacement.contents.value(sylk),
                  changed.isEmpty() ? QByteArray() : "ID;PCALCOOO32\n" + changed + "E\n")
            << text.toStdString();
        EXPECT_EQ(replacement.isComplete, isComplete) << text.toStdString();
    }
}

TEST(CalcCellsTest, ReplacesASingleCellUnlessItHasAFormula)
{
    const struct
    {
        QByteArray value;
        QByteArray cell;
        QString html;
        bool isReplaced;
    } cases[] = {
        {"\"late\"", "<table:table-cell/>", {}, true},
        {"\"late\"", R"(<table:table-cell table:formula="of:=1"/>)", {}, false},
        {"12", "<table:table-cell/>", u"<td sdval=\"12\">12</td>"_s, true},
        {"12", "<table:table-cell/>", u"<td sdval=\"12\" data-sheets-formula=\"=SUM(R[-2]C:R[-1]C)\">12</td>"_s, false},
    };
    for (const auto& [value, cell, html, isReplaced] : cases) {
        // The quoted sheet name contains a dot, so the first dot doesn't separate it from the
        // cells.
        const std::unique_ptr<QMimeData> copy(copyOf(u"late"_s, "C;X1;Y1;K" + value + "\n", "'My.List'.A1:A1",
                                                     "<table:table-row>" + cell + "</table:table-row>"));
        copy->setHtml(html);
        // One cell takes plain text, even with two lines and in place of a number. A formula in
        // either the XML or the HTML prevents that.
        EXPECT_EQ(CalcCells(*copy).replacedBy(u"12\n13"_s).contents,
                  isReplaced ? Pasteboard::ofText(u"12\n13"_s) : Pasteboard::Contents());
    }
}

TEST(CalcCellsTest, FillsAnEmptyCell)
{
    const std::unique_ptr<QMimeData> copy(copyOf({}, {}, "List.A1:A1", {}));
    EXPECT_FALSE(CalcCells(*copy).hasGaps()); // or a selection in another program would count as other cells
    EXPECT_EQ(CalcCells(*copy).replacedBy(u"new"_s).contents, Pasteboard::ofText(u"new"_s));
}

TEST(CalcCellsTest, KeepsAllDigitsOfPhoneNumbers)
{
    // As numbers, they would lose the zero, the plus or, beyond 15 digits, possibly their
    // precision.
    for (const auto* const text : {"0171234567", "+49171234567", "1234567890123456"})
        EXPECT_TRUE(CalcCells::withFormatForLines(Pasteboard::ofText(QLatin1String(text))).contains(sylk)) << text;
    for (const auto* const number : {"0", "0.5", "-12", "+5", "2026"})
        EXPECT_FALSE(CalcCells::withFormatForLines(Pasteboard::ofText(QLatin1String(number))).contains(sylk)) << number;
}

TEST(CalcCellsTest, KeepsFormulasOfTheUsersCopy)
{
    const QString document =
        uR"-(application/x-openoffice-embed-source-xml;windows_formatname="Star Embed Source (XML)")-"_s;
    const QByteArray number = R"(<td sdval="900">900</td>)";
    const struct
    {
        QByteArray cells;
        QByteArray restored; ///< empty if the document has all formulas
    } cases[] = {
        {R"(<td sdval="1800" sdnum="1033;" data-sheets-formula="=RC[-1]*2">1800</td>)",
         R"(<td sdnum="1033;" data-sheets-formula="=RC[-1]*2">1800</td>)"},
        {{}, {}},
    };
    for (const auto& [cells, restored] : cases) {
        const Pasteboard::Contents copied{{u"text/plain"_s, "900"},
                                          {u"text/html"_s, number + cells},
                                          {document, zipped("content.xml", "<table:table-cell/>")},
                                          {u"image/png"_s, "picture"}};
        // Only the cell with a formula loses its sdval. The document and the picture go, since
        // they lack the formula.
        const Pasteboard::Contents expected{{u"text/plain"_s, "900"}, {u"text/html"_s, number + restored}};
        EXPECT_EQ(CalcCells::withFormulas(copied), restored.isEmpty() ? copied : expected);
    }
}

TEST(CalcCellsTest, OnlyReplacesASingleCellWithASingleLineInGnumeric)
{
    // A merged A1:A2 counts as one cell, but a column of 65536 rows with a single filled cell
    // doesn't.
    const std::tuple<QByteArray, QByteArray, bool> cases[] = {
        {"1", R"(<gnm:Cell Row="2" Col="2" ValueType="60">late &gt;= 3</gnm:Cell>)", true},
        {"1", R"(<gnm:Cell Row="2" Col="2" ExprID="1" ValueType="60" Value="late">=A3&amp;B3</gnm:Cell>)", false},
        {"1", "<gnm:Cells/>", true},
        {"2", "<gnm:Merge>A1:A2</gnm:Merge>", true},
        {"2", R"(<gnm:Cell Row="0" Col="0">late</gnm:Cell><gnm:Cell Row="1" Col="0">soon</gnm:Cell>)", false},
        {"65536", R"(<gnm:Cell Row="0" Col="0">late</gnm:Cell>)", false},
    };
    for (const auto& [rows, cells, isReplaced] : cases) {
        QMimeData copy;
        copy.setData(u"application/x-gnumeric"_s, R"(<gnm:ClipboardRange Cols="1" Rows=")" + rows + "\">" + cells);
        ASSERT_TRUE(CalcCells::areIn(copy));
        EXPECT_EQ(CalcCells(copy).replacedBy(u"new"_s).contents.isEmpty(), !isReplaced) << cells.constData();
        EXPECT_TRUE(CalcCells(copy).replacedBy(u"new\nlines"_s).contents.isEmpty()) << cells.constData();
    }
}

TEST(CalcCellsTest, RecognizesCellsThatAreApart)
{
    const std::unique_ptr<QMimeData> copy(
        copyOf(u"Tom\n\nAnna\n"_s, "C;X1;Y1;K\"Tom\"\nC;X1;Y3;K\"Anna\"\n", "List.A1:A3", {}));
    // Ida stands where the copy has an empty line, so Tom and Anna may come from separate cells
    // with something in between. New names alone don't show that.
    EXPECT_TRUE(CalcCells(*copy).mayBeApart(u"Tom\nIda\nAnna\n"_s));
    EXPECT_FALSE(CalcCells(*copy).mayBeApart(u"Tim\n\nAnn\n"_s));
    const std::unique_ptr<QMimeData> emptyCells(copyOf(u"\n\n\n"_s, {}, "List.A1:A3", {}));
    EXPECT_TRUE(CalcCells(*emptyCells).hasGaps());
}
