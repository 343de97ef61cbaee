#include "chat/ChatPrompt.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ChatPromptTest, theNamesOfFilesAreOnlyTakenFromTheEnd)
{
    const struct
    {
        QString content;
        QString question;
        QStringList files;
    } cases[] = {
        {u"What is this?\n[Attached: a.swift, b.md]"_s, u"What is this?"_s, {u"a.swift"_s, u"b.md"_s}},
        {u"What is this?"_s, u"What is this?"_s, {}},
        {u"Why does it say\n[Attached: a.swift] here?"_s, u"Why does it say\n[Attached: a.swift] here?"_s, {}},
    };
    for (const auto& [content, question, files] : cases)
        EXPECT_EQ(ChatPrompt::parseStoredUserMessage(content), (ChatPrompt::StoredQuestion{question, files}))
            << content.toStdString();
}
