/*
 * Checks how clipboard entries are ranked by a language model: what the prompt contains and how
 * the reply becomes a list. Entries are numbered in the prompt, and the reply is read as an array
 * of those numbers. Scripted models record the prompts and return fixed replies, so a useless
 * reply or a failed request can be tried as easily as a good one.
 */
#include "clipboard/ClipboardAISearch.h"

#include "clipboard/History.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
/// Names the items with the first letters of the alphabet, and returns their order after this reply.
std::string ranked(int count, std::function<AIReply()> reply)
{
    QList<ClipboardItem> items;
    // Item 0 is a, item 1 is b and so on, so an order can be written as a word.
    for (int i = 0; i < count; ++i)
        items.append({.content = QChar(u'a' + i)});
    const auto model = std::make_shared<ScriptedModel>(std::move(reply));
    return contentsOf(await(ClipboardAISearch::search(u"q"_s, items, model))).join(QString()).toStdString();
}
} // namespace

TEST(ClipboardAISearchTest, SendsOneShortLinePerEntry)
{
    const auto model = std::make_shared<ScriptedModel>([] { return AIReply(); });
    await(ClipboardAISearch::search(
        u"100%2"_s,
        {{.content = u" f() {\n}\n"_s, .contentType = ClipboardContentType::code, .sourceAppName = u"Kate"_s},
         {.content = u"x"_s.repeated(201)}},
        model));
    // The query contains %2 to show that it isn't taken for a placeholder when the prompt is put
    // together. Line breaks in an entry become spaces, and 201 letters are cut to 200.
    EXPECT_EQ(model->prompts.join(u'|').toStdString(),
              "Rank these clipboard items by relevance to the search query. Return ONLY a JSON array of indices "
              "(integers) ordered by relevance, most relevant first. Include all indices.\n\nQuery: 100%2\n\nItems:\n"
              "0: [code] (Kate) f() { }\n1: [text] (unknown) " +
                  std::string(200, 'x') + "\n\nReturn only the JSON array, e.g. [3, 0, 7, 1, ...]");
}

TEST(ClipboardAISearchTest, BuildsAListFromAnyReply)
{
    // For [2, 2, 9, 0], c and a come first, the repeated 2 and the unknown 9 are skipped, and the
    // unranked b follows. A ranked list ends after 20 entries, while a reply without a usable
    // array returns all 22 in their old order.
    const std::tuple<int, const char*, const char*> cases[] = {
        {22, "[4, 2]", "ecabdfghijklmnopqrst"},
        {22, "no idea", "abcdefghijklmnopqrstuv"},
        {3, "Sure! [2, 2, 9, 0] hope this helps", "cab"},
        {3, R"([1, "2", 1.5, -1, 0])", "bac"},
        {3, "] 2 [", "abc"},
        {3, "<think>[0] or [1]?</think>[2]", "cab"},
    };
    for (const auto& [count, reply, order] : cases)
        EXPECT_EQ(ranked(count, [text = QString::fromUtf8(reply)] { return AIReply{text}; }), order) << reply;
    // A failed request gives the old order, too. The lambda needs its return type because it only
    // throws.
    EXPECT_EQ(ranked(3, []() -> AIReply { throw AIServiceError(AIServiceError::Kind::connection, u"gone"_s); }), "abc");
}

TEST(ClipboardAISearchTest, HidesSecretsFromCloudModels)
{
    install<SecretStore, ScriptedSecretStore>();
    // The secrets are a table with a password column, a password on its own and a labelled
    // password.
    const QList<ClipboardItem> items{
        {.content = u"Dienst;Passwort\nMail;"_s + u"Winter2024"_s, .sourceAppName = u"Calc"_s},
        {.content = u"recipe"_s, .sourceAppName = u"Kate"_s},
        {.content = u" Tr0ub4dor&3\n"_s, .sourceAppName = u"Chromium"_s},
        {.content = u"Password: Winter2024"_s, .sourceAppName = u"Kate"_s}};
    const auto model = std::make_shared<ScriptedModel>([] { return AIReply{u"[1, 0, 2]"_s}; }, AIProvider::groq);
    // The reply leaves out 3, so that entry comes last. Hidden entries can still be ranked and
    // returned.
    EXPECT_EQ(await(ClipboardAISearch::search(u"mail"_s, items, model)),
              (QList{items[1], items[0], items[2], items[3]}));
    // A hidden entry keeps its line and number, so the numbers in the reply still match the list.
    EXPECT_TRUE(model->prompts.first().contains(
        u"0: [text] (Calc) \n1: [text] (Kate) recipe\n2: [text] (Chromium) \n3: [text] (Kate) \n"))
        << model->prompts.first().toStdString();
}
