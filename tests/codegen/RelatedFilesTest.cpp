#include "codegen/repair/RelatedFiles.h"

#include "codegen/files/PromptBuilder.h"
#include "codegen/repair/CodeCompressor.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(RelatedFilesTest, FindsWhatAFileImportsAmongItsOwnFiles)
{
    ProjectPart part;
    for (const QString& path :
         u"src/models/Book.js src/db/index.js src/a.ts src/routes/b.css lib/models/c.dart unused.js"_s.split(u' '))
        part.texts[path] = u"// about\n"_s + path;
    part.texts[u"src/routes/book.js"_s] = uR"(const Book = require('../models/Book'), db = require("../db");
        import { a } from '../a'; import './b.css'; import 'package:shop/models/c.dart';
        require('express'); require('../../../../etc/passwd');)"_s;
    const QMap<QString, QString> related = getRelatedFiles(u"src/routes/book.js"_s, part);
    EXPECT_THAT(related.keys(), ElementsAre(u"lib/models/c.dart"_s, u"src/a.ts"_s, u"src/db/index.js"_s,
                                            u"src/models/Book.js"_s, u"src/routes/b.css"_s));
    EXPECT_EQ(related[u"src/a.ts"_s], u"src/a.ts"_s);
}

TEST(RelatedFilesTest, APromptStaysBounded)
{
    ProjectPart part;
    for (int number = 0; number < 10; ++number) {
        const QString path = u"lib/models/m%1.dart"_s.arg(number);
        part.plan << PlannedFile{path};
        part.texts[path] = QString(20'000, u'x');
        part.texts[u"lib/main.dart"_s] += u"import 'package:app/models/m%1.dart';\n"_s.arg(number);
    }
    EXPECT_EQ(getRelatedFiles(u"lib/main.dart"_s, part).size(), 6);
    const QMap<QString, QString> related = getRelatedFiles(u"lib/screens/home.dart"_s, part);
    EXPECT_EQ(related.size(), 8);

    const QString prompt =
        PromptBuilder::buildErrorFixPrompt(u"home.dart"_s, u"code"_s, {u"'save' isn't defined"_s}, related);
    EXPECT_THAT(prompt.toStdString(), HasSubstr("defined\nIMPORTANT: If the error says"));
    EXPECT_THAT(prompt.toStdString(), HasSubstr("are available):\n\n--- lib/models/m0.dart ---\n" +
                                                std::string(5000, 'x') + "\n// ... (file continues)\n\n--- "));
}

TEST(RelatedFilesTest, CommentsGoAndCodeStays)
{
    EXPECT_EQ(
        CodeCompressor::compressForContext(
            u"/* Licence\n\n * text */\n\n// about\na(); // why\n\n\n  glob('routes/*.js');\n/** b */\nb(); /* open\nx */ c();"_s),
        u"a(); // why\n\n  glob('routes/*.js');\nb(); /* open\nx */ c();"_s);
}
