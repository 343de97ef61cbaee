/*
 * Renders small templates from a temporary folder and compares the text or the error. Each call of
 * `fill` overwrites web/page.html and reads it again with the same `values`, so the cases don't
 * influence each other, while files for includes are written beforehand.
 */
#include "base/text/TextTemplate.h"
#include "base/Files.h"
#include "base/Json.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class TextTemplateTest : public testing::Test
{
protected:
    QString path(const QString& name) const { return m_folder.filePath(name); }

    QString fill(const QByteArray& text)
    {
        writeFile(path(u"web/page.html"_s), text);
        return TextTemplate(path(u"web/page.html"_s)).fill(values);
    }

    // The name combines what the filters have to escape: both quotes, a tag, a line break, a
    // dollar sign and a backslash.
    const QJsonObject values = Json::parseObject(R"({
        "name": "Tom's \"<%raw%>\"\n${x}\\", "count": 3, "share": 0.5, "yes": true, "no": false, "nothing": null,
        "empty": [], "one": {"two": {"three": "deep"}},
        "fields": [{"name": "id", "tags": ["a", "b"]}, {"name": "title", "tags": []}, {"name": "age", "tags": ["c"]}]
    })");

private:
    QTemporaryDir m_folder;
};

TEST_F(TextTemplateTest, RendersValuesLoopsAndConditions)
{
    // One final line break is dropped, and %% within a line is plain text. Inserted values aren't
    // expanded again, so <%raw%> survives. A joiner goes to the end of a line between passes: the
    // field without tags renders nothing and gets no comma of its own, hence "idb," and then
    // "agec". A loop variable hides the value of the same name. Null, false and an empty list
    // don't meet a condition, and after the first branch that applies, the others are skipped.
    const std::pair<QByteArray, QString> cases[] = {
        {"a\n", u"a"_s},
        {"a\n\n", u"a\n"_s},
        {"", u""_s},
        {"{{ <%count%> }} ${<%share%>} <%yes%>%%<%one.two.three%>", u"{{ 3 }} ${0.5} true%%deep"_s},
        {"<%name%>", u"Tom's \"<%raw%>\"\n${x}\\"_s},
        {"'<%name|js%>'", uR"('Tom\'s \"<%raw%>\"\n\${x}\\')"_s},
        {"\"<%name|json%>\"", uR"("Tom's \"<%raw%>\"\n${x}\\")"_s},
        {"<%name|html%>", u"Tom&#39;s &quot;&lt;%raw%&gt;&quot;\n${x}\\"_s},
        {"<%name|dart%>", uR"(Tom\'s \"<%raw%>\"\n\${x}\\)"_s},
        {"<%name|kotlin%>", uR"(Tom's \"<%raw%>\"\n\${x}\\)"_s},
        {"<%name|swift%>", uR"(Tom's \"<%raw%>\" ${x}\\)"_s},
        {"<%name|androidXml%>", uR"(Tom\'s \&quot;&lt;%raw%&gt;\&quot;\n${x}\\)"_s},
        {"<%name|yaml%> <%one.two.three|yaml%>", uR"("Tom's \"<%raw%>\"\n${x}\\" deep)"_s},
        {"'<%name|shell%>'", u"'Tom'\\''s \"<%raw%>\"\n${x}\\'"_s},
        {"[\n  %% for f in fields join \", \\\"\"\n  <%f.name%>\n%% end\n]", u"[\n  id, \"\n  title, \"\n  age\n]"_s},
        {"%% for f in fields join \",\"\n%% for t in f.tags\n<%f.name%><%t%>\n%% end\n%% end\n", u"ida\nidb,\nagec"_s},
        {"%% for name in fields\n<%name.name%>\n%% end\n<%count%>", u"id\ntitle\nage\n3"_s},
        {"a\n%% if yes\nb\n%% elif yes\nc\n%% else\nd\n%% end\n", u"a\nb"_s},
        {"%% if no\n%% elif nothing\n%% elif empty\n%% elif count\n  %% if no\n  %% else\nb\n  %% end\n%% else\nd\n%% "
         "end\nc",
         u"b\nc"_s},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(fill(text), expected) << text.constData();
}

TEST_F(TextTemplateTest, IncludesAndIndentsTheNearestFile)
{
    // The page is in web/, so shared/ is found one folder up. The nested include has to prefer the
    // file beside colors.inc to the one at the top. Included lines take over the indentation,
    // except for empty ones.
    writeFile(path(u"shared/colors.inc"_s), "red: <%count%>\n\n%% include more.inc\n");
    writeFile(path(u"shared/more.inc"_s), "blue\n");
    writeFile(path(u"more.inc"_s), "wrong\n");
    EXPECT_EQ(fill("{\n  %% include shared/colors.inc\n}"), u"{\n  red: 3\n\n  blue\n}"_s);
}

TEST_F(TextTemplateTest, ReportsErrorsWithFileAndLine)
{
    writeFile(path(u"loop.inc"_s), "a\n%% include loop.inc\n");
    writeFile(path(u"wrong.inc"_s), "a\n<%wrong%>\n");
    const std::pair<QByteArray, QString> cases[] = {
        {"a\n<%nmae%>", u"page.html:2: unknown name nmae"_s},
        {"<%one.tow%>", u"page.html:1: unknown name one.tow"_s},
        {"%% if what\n%% end", u"page.html:1: unknown name what"_s},
        {"<%fields%>", u"page.html:1: fields is no text"_s},
        {"<%name|klingon%>", u"page.html:1: unknown filter klingon"_s},
        {"<%name", u"page.html:1: <% without %>"_s},
        {"%% for f of fields\n%% end", u"page.html:1: not a loop"_s},
        {"%% for f in one\n%% end", u"page.html:1: one is no list"_s},
        {"a\n%% if yes\n%% for f in fields\n%% end", u"page.html:2: no end"_s},
        {"%% for f in fields\n%% else\n%% end", u"page.html:2: else without a beginning"_s},
        {"%% end", u"page.html:1: end without a beginning"_s},
        {"%% fi", u"page.html:1: unknown directive fi"_s},
        {"%% include none.inc", u"page.html:1: no file none.inc"_s},
        {"%% include wrong.inc", u"wrong.inc:2: unknown name wrong"_s},
        {"%% include loop.inc", u"loop.inc:2: loop.inc includes itself"_s},
    };
    for (const auto& [text, expected] : cases) {
        try {
            fill(text);
            // Reached only if no error was thrown.
            ADD_FAILURE() << text.constData();
        } catch (const TextTemplateError& error) {
            EXPECT_TRUE(error.message().endsWith(u'/' + expected)) << error.what();
        }
    }
}
