/*
 * Checks which files of a project filesUsedBy finds in the source text of another, for several
 * languages. usedBy turns one compact string into a ProjectPart, asks about its first file and
 * joins the answer with spaces. A case is therefore just a pair of strings, and the order of the
 * paths found counts as well.
 */
#include "generators/UsedFiles.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
/// The files that the first one uses. The first line of each file is its path.
QString usedBy(const char* text)
{
    ProjectPart part;
    // A line that begins with >> starts the next file. One that consists of nothing but its path,
    // such as src/a.ts, is planned with an empty text.
    for (const QString& file : QString::fromUtf8(text).split(u"\n>> "_s)) {
        part.plan << PlannedFile{file.section(u'\n', 0, 0)};
        part.texts[part.plan.last().path] = file.section(u'\n', 1);
    }
    return filesUsedBy(part.plan.first().path, part).join(u' ');
}
} // namespace

TEST(UsedFilesTest, FindsDependenciesInEveryLanguage)
{
    // The cases also contain near misses that must not be found: packages such as express, a path
    // that leads out of the project, Bookshelf beside Book, or a method Open in Go's models where
    // only db.Open() is called. The first case shows that the result follows the order of the
    // imports, not that of the plan, and that a folder stands for its index.js.
    const std::pair<const char*, QString> cases[] = {
        {"src/routes/book.js\nconst Book = require('../models/Book'), db = require(\"../db\");\n"
         "import { a } from '../a'; import './b.css'; require('express'); require('../../../../etc/passwd');"
         "\n>> src/a.ts\n>> src/db/index.js\n>> src/models/Book.js\n>> src/routes/b.css\n>> src/models/Tag.js",
         u"src/models/Book.js src/db/index.js src/a.ts src/routes/b.css"_s},
        {"src/screens/Home.tsx\nimport { Item } from '../types/Item';\ntype Props = { item: Item };"
         "\n>> src/screens/Detail.tsx\ntype Props = {};\n>> src/types/Item.ts\nexport interface Item {}",
         u"src/types/Item.ts"_s},
        {"lib/main.dart\nimport 'package:shop/models/item.dart';\nimport 'package:flutter/material.dart';"
         "\n>> lib/models/item.dart\n>> lib/models/tag.dart",
         u"lib/models/item.dart"_s},
        {"app/routes/book.py\nimport os\nfrom app.models.book import Book\n>> app/models/book.py\n>> app/models/tag.py",
         u"app/models/book.py"_s},
        {"internal/handlers/loan.go\npackage handlers\n\nfunc RegisterLoan() { db.Open(); var x models.Loan }"
         "\n>> internal/db/database.go\npackage db\n\nfunc Open() {}"
         "\n>> internal/models/loan.go\npackage models\n\ntype Loan struct {\n}"
         "\n>> internal/models/tag.go\npackage models\n\ntype Tag struct {\n}\n\nfunc (t Tag) Open() {}"
         "\n>> internal/handlers/tag.go\npackage handlers\n\nfunc RegisterTag() {}",
         u"internal/db/database.go internal/models/loan.go"_s},
        {"com/app/service/BookService.java\npackage com.app.service;\n\npublic class BookService { Book find(); }"
         "\n>> com/app/model/Book.java\n@Entity\npublic class Book {\n    enum Kind { find }\n}"
         "\n>> com/app/model/Bookshelf.java\npublic final class Bookshelf {}",
         u"com/app/model/Book.java"_s},
        {"screens/Home.kt\nfun Home(items: List<Item>) { ItemRow(items[0]) }"
         "\n>> models/Item.kt\ndata class Item(val id: Int)\n>> ui/Rows.kt\n@Composable fun ItemRow(item: Item) {}"
         "\n>> models/Tag.kt\ndata class Tag(val id: Int)",
         u"models/Item.kt ui/Rows.kt"_s},
        {"Shop/HomeView.swift\nstruct HomeView: View { let item: Item }"
         "\n>> Shop/Item.swift\nstruct Item: Codable {}\n>> Shop/Tag.swift\nstruct Tag: Codable {}",
         u"Shop/Item.swift"_s},
    };
    for (const auto& [text, used] : cases)
        EXPECT_EQ(usedBy(text), used) << text;
}
