/*
 * Checks which lines of a model's reply count as file paths once list marks and Markdown are
 * stripped, and which are ignored.
 */
#include "codegen/files/replies/CodeParser.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(FilePlanTest, ReadsOnlyFilePaths)
{
    // `A.JS` repeats `a.js` in a different case and is dropped. Of the twelve names in the last
    // reply, only the first ten are kept.
    const std::pair<QString, QString> cases[] = {
        {u"1. a.js\r\n- **b.js**\n`c.js`\n* **d.js** (the server)\n/ e / f.py\n./.gitignore\n__g.ts__\nA.JS\napp/__init__.py"_s,
         u"a.js b.js c.js d.js e/f.py .gitignore g.ts app/__init__.py"_s},
        {u"I'm sorry, but I can't help with that.\nNo tests.js\na.js - the server\nconst x = y.js\nlib/SomeModel.dart\n"
         u"go.mod\n3.json\nsrc/*.js\nSee the README.md"_s,
         {}},
        {u"├── src\n│   └── server.js\n|-- a.js\n+-- b.js\n../x.js\nsrc/../../y.js\n~/z.js"_s, {}},
        {u"a b c d e f g h i j k l "_s.replace(u" "_s, u".js\n"_s),
         u"a.js b.js c.js d.js e.js f.js g.js h.js i.js j.js"_s},
    };
    for (const auto& [reply, paths] : cases)
        EXPECT_EQ(CodeParser::parseFileList(reply).join(u' '), paths);
}
