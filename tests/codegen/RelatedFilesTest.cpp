/*
 * Checks what goes along when a file is to be repaired: how many other files getRelatedFiles
 * picks, how PromptBuilder shortens them, and which comments CodeCompressor takes out.
 */
#include "codegen/repair/RelatedFiles.h"

#include "codegen/files/PromptBuilder.h"
#include "codegen/repair/CodeCompressor.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(RelatedFilesTest, LimitsThePromptSize)
{
    ProjectPart part;
    for (int number = 0; number < 10; ++number) {
        const QString path = u"lib/models/m%1.dart"_s.arg(number);
        part.plan << PlannedFile{path};
        part.texts[path] = QString(20'000, u'x');
    }
    const QStringList used = part.texts.keys();
    EXPECT_EQ(getRelatedFiles(u"lib/main.dart"_s, used, part).size(), 6);
    const QMap<QString, QString> related = getRelatedFiles(u"lib/screens/home.dart"_s, used.last(3), part);
    // Only three files are passed as used here, yet eight come back, so the part itself fills up
    // the selection.
    EXPECT_EQ(related.size(), 8);
    EXPECT_TRUE(related.contains(used.last()));

    const QString prompt =
        PromptBuilder::buildErrorFixPrompt(u"home.dart"_s, u"code"_s, {u"'save' isn't defined"_s}, related);
    EXPECT_THAT(prompt.toStdString(), HasSubstr("defined\nIMPORTANT: If the error says"));
    // Each text has 20,000 characters; the first is cut after 5000, and another file follows it.
    EXPECT_THAT(prompt.toStdString(), HasSubstr("are available):\n\n--- lib/models/m0.dart ---\n" +
                                                std::string(5000, 'x') + "\n// ... (file continues)\n\n--- "));
}

TEST(RelatedFilesTest, RemovesCommentsButPreservesCode)
{
    EXPECT_EQ(
        CodeCompressor::compressForContext(
            u"/* Licence\n\n * text */\n\n// about\na(); // why\n\n\n  glob('routes/*.js');\n/** b */\nb(); /* open\nx */ c();"_s),
        u"a(); // why\n\n  glob('routes/*.js');\nb(); /* open\nx */ c();"_s);
}
