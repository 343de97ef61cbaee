/*
 * Checks how copied data is interpreted, without an X server: each test fills a QMimeData as some
 * program would and passes it to a static function. The questions are which text remains without
 * the markers that a program added, whether an editor copied the whole line because nothing was
 * selected, and whether replacing the content with plain text would lose something. The answers
 * mostly come from comparing the plain text with the HTML beside it, or from a format that only
 * certain programs offer.
 */
#include "platform/linux/x11/X11SelectionCopy.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(X11SelectionCopyTest, RemovesOnlyWhatTheProgramHasAdded)
{
    // Markers and indents go only if the HTML shows a list that they stand for: "    • Bread"
    // becomes "Bread", but the "3." of "3. Liga" stays, since the HTML has it as text too. If
    // there's a paragraph before or after the list, everything stays. Chromium's extra break costs
    // one line break at the end, so "Dear Tom\n\n" becomes "Dear Tom\n", unless an empty paragraph
    // accounts for it.
    const struct
    {
        QString copied;
        const char* html;
        QString text;
    } cases[] = {
        {u"    • Bread\n    • Ten eggs"_s, "<ul><li><p>Bread</p><li><p>Ten eggs</p></ul>", u"Bread\nTen eggs"_s},
        {u"    • Bread\n    • "_s, "<ul><li><p>Bread</p><li><p></p></ul>", u"Bread\n"_s},
        // Pasted text would get the format of the paragraph after the list
        {u"    • Bread\n    • Ten eggs\n"_s, "<ul><li><p>Bread</p><li><p>Ten eggs</p></ul><p><br/></p>",
         u"    • Bread\n    • Ten eggs\n"_s},
        {u"    1. Wash\n        a) Dry"_s, "<ol><li><p>Wash</p><ol><li><p>Dry</p></ol></ol>", u"Wash\nDry"_s},
        // Pasted lines would get the format of the first one
        {u"For Saturday:\n    • Bread"_s, "<p>For Saturday:</p><ul><li><p>Bread</p></ul>",
         u"For Saturday:\n    • Bread"_s},
        {u"3. Liga"_s, "<ul><li><p>3. Liga</p></ul>", u"3. Liga"_s},
        {u"    a = 1\n    b = 2"_s, "<pre>a = 1</pre>", u"    a = 1\n    b = 2"_s},
        // Chromium
        {u"Dear Tom\n\n"_s, R"(<p>Dear Tom</p><br class="Apple-interchange-newline">)", u"Dear Tom\n"_s},
        {u"Dear Tom\n\n"_s, R"(<div>Dear Tom</div><div><br></div><br class="Apple-interchange-newline">)",
         u"Dear Tom\n\n"_s},
    };
    for (const auto& [copied, html, text] : cases) {
        QMimeData copy;
        copy.setText(copied);
        copy.setData(u"text/html"_s, html);
        // GoogleTest prints a std::string readably if the texts differ.
        EXPECT_EQ(X11SelectionCopy::text(copy).toStdString(), text.toStdString());
    }
}

TEST(X11SelectionCopyTest, ReadsTheEditorsEmptySelectionFlag)
{
    for (const bool isEmpty : {true, false}) {
        const QString data = u"{\"version\":1,\"isFromEmptySelection\":%1}"_s.arg(isEmpty ? u"true"_s : u"false"_s);
        QMimeData copy;
        // The flag is in UTF-16, so the size in bytes is twice the number of characters.
        copy.setData(u"chromium/x-web-custom-data"_s,
                     QByteArray(reinterpret_cast<const char*>(data.utf16()), data.size() * 2));
        // The editor's flag decides by itself, even though the second argument is false.
        EXPECT_EQ(X11SelectionCopy::isCaretLine(copy, false), isEmpty);
    }
}

TEST(X11SelectionCopyTest, DetectsACopyOfTheCurrentLine)
{
    // A line has its only break at the end. The second text has one in the middle and none at the
    // end.
    for (const auto& [text, isLine] : {std::pair(u"A line.\n"_s, true), std::pair(u"Two\nlines"_s, false)}) {
        QMimeData copy;
        copy.setText(text);
        EXPECT_EQ(X11SelectionCopy::isCaretLine(copy, true), isLine);
        // The same text doesn't count unless the second argument allows it.
        EXPECT_FALSE(X11SelectionCopy::isCaretLine(copy, false));
        copy.setHtml(text);
        EXPECT_FALSE(X11SelectionCopy::isCaretLine(copy, true)) << "editors that copy the current line don't copy HTML";
    }
}

TEST(X11SelectionCopyTest, DetectsContentThatPastingWouldDestroy)
{
    using enum Selection::Kind;
    // Bold type alone still counts as text, but an image or a link makes the content formatted.
    // Tags are found in capitals too, and an anchor needs an href to be a link: one with only a
    // name isn't.
    const struct
    {
        QString copied;
        const char* html;
        Selection::Kind kind;
    } cases[] = {
        {u"Dear Tom"_s, "<p>Dear <b>Tom</b></p>", text},
        {u"Dear Tom"_s, "<p>Dear Tom<IMG src=\"a.png\"></p>", formatted},
        {u"Dear Tom"_s, "<p>Dear <a class=\"x\" href=\"https://tom.example\">Tom</a></p>", formatted},
        {u"Dear Tom"_s, "<p><a name=\"top\"></a>Dear Tom</p>", text},
    };
    for (const auto& [copied, html, kind] : cases) {
        QMimeData copy;
        copy.setText(copied);
        copy.setData(u"text/html"_s, html);
        EXPECT_EQ(X11SelectionCopy::kind(copy), kind) << html;
    }
}

TEST(X11SelectionCopyTest, RecognizesListItemsFromFirefox)
{
    // Only items without a list around them count. A list inside an item, or a ul around them all,
    // rules it out, and a meta tag before them doesn't matter.
    const std::pair<const char*, bool> cases[] = {
        {R"(<meta http-equiv="content-type" content="text/html; charset=utf-8"><li>Bread</li><li>Eggs</li>)", true},
        {"<li>Bread<ul><li>Rye</li></ul></li><li>Eggs</li>", false},
        {"<p>For Saturday:</p><ul><li>Bread</li></ul>", false},
        {R"(<meta charset='utf-8'><ul style="color: black;"><li>Bread</li><li>Eggs</li></ul>)", false}, // Chromium
    };
    for (const auto& [html, isList] : cases) {
        QMimeData copy;
        copy.setData(u"text/html"_s, html);
        EXPECT_EQ(X11SelectionCopy::isList(copy), isList) << html;
    }
}

TEST(X11SelectionCopyTest, KnowsWhatWriterReplaces)
{
    using enum Selection::Kind;
    const QByteArray table = "<table><tr><td><p>Dear</p></td>\n<td><p>Tom</p></td></tr></table>";
    // A table counts as cells only if nothing but line breaks or an indenting dl surrounds it.
    // With a paragraph before or after it, the selection is more than cells. A comment in the text
    // makes it formatted as well, even if there are quotation marks in it.
    const std::pair<QByteArray, Selection::Kind> cases[] = {
        {"\n" + table + "\n", tableCells},
        {"<dl>\n<dd>\n" + table + "</dl>\n", tableCells},
        {"<p>Dear Tom</p>\n" + table, formatted},
        {table + "<p>Dear Tom</p>", formatted},
        {"<p>Dear<!-- Or \"Hello\"? --> Tom</p>", formatted},
        {"<p>Dear Tom</p>", text},
    };
    for (const auto& [html, kind] : cases) {
        QMimeData copy;
        // This format beside the HTML marks the copy as one from Writer.
        copy.setData(u"application/x-openoffice-embed-source-xml"_s, "document");
        // The cases are wrapped in a whole page, so the line breaks and tags around the body
        // mustn't affect the result.
        copy.setData(u"text/html"_s, "<html>\n<body lang=\"en-US\" dir=\"ltr\">" + html + "</body>\n</html>");
        EXPECT_EQ(X11SelectionCopy::kind(copy), kind) << html.toStdString();
    }
}
