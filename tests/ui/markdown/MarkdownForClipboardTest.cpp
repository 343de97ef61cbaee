/*
 * Converts Markdown for the clipboard and compares both forms of the copy: the plain text, which
 * has to be the Markdown itself, and the HTML, which carries the formatting.
 */
#include "ui/markdown/MarkdownForClipboard.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(MarkdownForClipboardTest, CopiesFormattingAsHTML)
{
    // Some details protect the meaning in other programs. The number 0171234 gets an sdnum
    // attribute with the text format "@", so a spreadsheet that reads it keeps the zero, while the
    // plain 1 goes without. A list that jumps from 5 to 4 is split in two, each with its own
    // start, since one list would count on to 6.
    const std::pair<QString, QString> cases[] = {
        {u"You owe **84 €**,\nnot *48* & `a<b`."_s,
         u"You owe <b>84 €</b>,<br>not <i>48</i> &amp; <code>a&lt;b</code>."_s},
        {u"## Sums\n| Food | € |\n|---|--:|\n| Bread | 3 |"_s,
         u"<h2>Sums</h2><table border=\"1\" cellspacing=\"0\" cellpadding=\"4\"><tr><th "
         u"align=\"left\"><div>Food</div></th>"
         u"<th align=\"right\"><div>€</div></th></tr>"
         "<tr><td align=\"left\"><div>Bread</div></td><td align=\"right\"><div>3</div></td></tr></table>"_s},
        {u"שלום\n- א\n\n| ב | Tel |\n|---|---|\n| 1 | 0171234 |"_s,
         u"<p dir=\"rtl\">שלום</p><ul dir=\"rtl\"><li>א</li></ul>"
         "<table border=\"1\" cellspacing=\"0\" cellpadding=\"4\" dir=\"rtl\"><tr><th align=\"left\"><div>ב</div></th>"
         "<th align=\"left\"><div>Tel</div></th></tr><tr><td align=\"left\"><div>1</div></td>"
         "<td align=\"left\" sdnum=\"1033;0;@\"><div>0171234</div></td></tr></table>"_s},
        {u"1. a\n   - b\n   - c\n\n   more\n2. d\n\nend"_s,
         u"<ol start=\"1\"><li>a<ul><li>b</li><li>c</li></ul><p>more</p></li><li>d</li></ol><p>end</p>"_s},
        {u"- a\n\n5. b\n4. c"_s,
         u"<ul><li>a</li></ul><ol start=\"5\"><li>b</li></ol><ol start=\"4\"><li>c</li></ol>"_s},
        {u"- a\n  > b\n  > - c\n\n> d"_s,
         u"<ul><li>a<blockquote><p>b</p><ul><li>c</li></ul></blockquote></li></ul><blockquote><p>d</p></blockquote>"_s},
        {u"```cpp\na  <b>\n\nc\n```\n[d](https://e.f/?g&h)"_s,
         u"<pre>a  &lt;b&gt;\n\nc</pre><p><a href=\"https://e.f/?g&amp;h\">d</a></p>"_s},
    };
    for (const auto& [markdown, html] : cases) {
        const Pasteboard::Contents copy = markdownForClipboard(markdown);
        EXPECT_EQ(copy[u"text/plain"_s], markdown.toUtf8());
        // The charset comes first, so that signs such as € aren't decoded wrongly by the program
        // that receives the bytes.
        EXPECT_EQ(copy[u"text/html"_s].toStdString(), "<meta charset=\"utf-8\">" + html.toStdString());
    }
    // Converts the table of the second case again, this time with the flag set, which has to leave
    // out the element around each cell's text.
    EXPECT_FALSE(tablesForClipboard(cases[1].first, true)[u"text/html"_s].contains("<div>"))
        << "an email's plain text has a line for each cell";
}
