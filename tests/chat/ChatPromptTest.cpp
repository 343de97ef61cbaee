/*
 * Checks how attachments travel inside a question's text: their names form its last line and are
 * parsed back from there, and a follow-up says so when their contents are gone. It also checks
 * that 100,000 more characters of prompt leave the answer length unchanged.
 */
#include "chat/ChatPrompt.h"
#include "ai/prompts/AnswerLength.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ChatPromptTest, ParsesAttachmentListsOnlyAtTheEnd)
{
    // In the last case " here?" follows the bracket, so the list counts as part of the question.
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

TEST(ChatPromptTest, LimitsAnswerLengthInLongChats)
{
    const QString question = u"What does it cost?"_s;
    EXPECT_EQ(AnswerLength::of(question + QString(100'000, u'x'), ChatPrompt::context()),
              AnswerLength::of(question, ChatPrompt::context()));
}

TEST(ChatPromptTest, ReportsUnavailableAttachments)
{
    // The first name contains the ", " that also separates names, so simply splitting the list
    // would give three files instead of two.
    const QStringList names{u"Report, final.pdf"_s, u"b.md"_s};
    ChatMessage question = ChatPrompt::question(u"Which?"_s, {{names[0], u"one"_s}, {names[1], u"two"_s}});
    EXPECT_EQ(ChatPrompt::parseStoredUserMessage(question.content).files, names);

    const QString note = u"no longer available"_s;
    EXPECT_FALSE(ChatPrompt::followUp({question}).contains(note));
    question.attachments.clear(); // as in a conversation from the history
    EXPECT_TRUE(ChatPrompt::followUp({question}).contains(note));
}
