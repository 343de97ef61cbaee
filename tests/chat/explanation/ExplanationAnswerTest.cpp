/*
 * Checks how a model's reply is divided into an explanation and changed code. isCodeRequest judges
 * the question by its words, and extractCodeAndExplanation takes that result: without a request
 * for code, the reply stays whole even if it contains a code block.
 */
#include "chat/explanation/ExplanationAnswer.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ExplanationAnswerTest, SeparatesChangedCodeFromTheExplanation)
{
    const QString change = u"Can you ADD comments?"_s;
    const QString question = u"Explain the loop"_s;
    // The longest block becomes the code, the first one if they are equally long, and other blocks
    // stay in the explanation. An unclosed block runs to the end, and a fence indented by three
    // spaces takes three off each line, so "     b;" becomes "  b;". A fixed sentence replaces an
    // explanation that would be empty.
    const struct
    {
        QString asked;
        const char* reply;
        const char* explanation;
        const char* code;
    } cases[] = {
        {question, "Before\n```\nsample\n```\nAfter", "Before\n```\nsample\n```\nAfter", ""},
        {question, "def f(): pass", "def f(): pass", ""},
        {change, "Was:\n```\nold\n```\nNow:\n```c\nthe longest\n```\nDone.", "Was:\n```\nold\n```\nNow:\n\nDone.",
         "the longest"},
        {change, "```\none\n```\n```\ntwo\n```", "```\ntwo\n```", "one"},
        {change, "<think>```\nonly a thought\n```</think>```\nx\n```", "Here's the modified code.", "x"},
        {change, "Here:\n```python\n\n    if x:\n        y()\n", "Here:", "    if x:\n        y()"},
        {change, "1. Do:\n   ```c\n   a;\n     b;\n   ``` and test", "1. Do:\n\n and test", "a;\n  b;"},
        {change, "````md\n```\ninner\n```\n````", "Here's the modified code.", "```\ninner\n```"},
        {change, "def f():\n    pass\n", "Here's the modified code.", "def f():\n    pass"},
        {change, "No need.\n```\n```", "No need.\n```\n```", ""},
    };
    for (const auto& [asked, reply, explanation, code] : cases) {
        const ExplanationAnswer answer = extractCodeAndExplanation(QString::fromUtf8(reply), isCodeRequest(asked));
        EXPECT_EQ(answer.explanation.toStdString(), explanation);
        EXPECT_EQ(answer.modifiedCode.toStdString(), code) << reply;
    }
}

TEST(ExplanationAnswerTest, RecognizesRequestsToChangeCode)
{
    for (const char* request :
         {"Fix it", "Please re-write this", "can you ADD comments?", "I want it renamed", "Show me"})
        EXPECT_TRUE(isCodeRequest(QString::fromUtf8(request))) << request;
    // "suffix", "address" and "padding" contain "fix" or "add", so searching for parts of words
    // would be wrong.
    for (const char* question : {"What is the suffix for?", "Whose address is it?", "Why this padding?", "His name?"})
        EXPECT_FALSE(isCodeRequest(QString::fromUtf8(question))) << question;
}
