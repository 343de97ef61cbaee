#include "ai/models/OllamaModelKnowledge.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(OllamaModelKnowledgeTest, ClassifiesModelsByName)
{
    const struct
    {
        QString name;
        bool isSmall;
        int tokens;
    } cases[] = {
        {u""_s, true, 8192},
        {u"llama3.2"_s, true, 8192},
        {u"llama3.1:8b"_s, true, 8192},
        {u"llama3.1:70b"_s, false, 8192},
        {u"command-r-plus"_s, false, 8192},
        {u"Phi3"_s, true, 8192},
        {u"mixtral:8x7b"_s, false, 32768},
        {u"qwen2.5:72b"_s, true, 32768}, // every model with "qwen" in its name counts as small
        {u"Qwen2.5-Coder:7b"_s, true, 32768},
        {u"DeepSeek-R1:14b"_s, true, 16384},
        {u"deepseek:latest"_s, true, 16384},
        {u"deepseek-coder:33b"_s, true, 8192},
    };
    for (const auto& [name, isSmall, tokens] : cases) {
        EXPECT_EQ(OllamaModelKnowledge::isSmallModel(name), isSmall) << qPrintable(name);
        EXPECT_EQ(OllamaModelKnowledge::maxOutputTokens(name), tokens) << qPrintable(name);
    }
}

TEST(OllamaModelKnowledgeTest, TreatsMissingModelTagsAsLatest)
{
    using OllamaModelKnowledge::areSame;
    EXPECT_TRUE(areSame(u"llama3.2"_s, u"Llama3.2:latest"_s));
    EXPECT_TRUE(areSame(u"host:5000/me/tiny:latest"_s, u"host:5000/me/tiny"_s));
    EXPECT_FALSE(areSame(u"llama3.2"_s, u"llama3.2:1b"_s));
}
