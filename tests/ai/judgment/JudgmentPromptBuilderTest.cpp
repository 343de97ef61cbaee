/*
 * Pins the wording of the judge's prompt, so that it can't change unnoticed. One test measures and
 * hashes the fixed text around the request and the answer; the other makes sure that features
 * don't share a prompt.
 */
#include "ai/judgment/JudgmentPromptBuilder.h"

#include <gtest/gtest.h>
#include <QCryptographicHash>
#include <QSet>

using namespace Qt::StringLiterals;

TEST(JudgmentPromptBuilderTest, PreservesThePromptTemplate)
{
    // Both texts contain what could pass for template marks, and the answer ends with a line
    // break. They must arrive unchanged.
    const QString request = u"What is <%criteria%>?"_s;
    const QString answer = u"%% if it were known\n"_s;
    const QByteArray prompt = JudgmentPromptBuilder::prompt(JudgmentPath::chat, request, answer).toUtf8();

    const QByteArray middle = "\n\n---\nORIGINAL REQUEST:\n" + request.toUtf8() +
                              "\n---\nASSISTANT'S RESPONSE TO VERIFY:\n" + answer.toUtf8();
    // Lengths are in UTF-8 bytes, not characters. The request's section has to start at 418 + 247
    // = 665.
    constexpr qsizetype instruction = 418;
    constexpr qsizetype criteria = 247;
    constexpr qsizetype answerFormat = 1017;
    EXPECT_EQ(prompt.indexOf(middle), instruction + criteria);
    EXPECT_EQ(prompt.size(), instruction + criteria + middle.size() + answerFormat);

    // With the inserted part cut out, 1682 bytes remain. The hash catches edits that keep the
    // length.
    const QByteArray fixed = QByteArray(prompt).replace(middle, {});
    EXPECT_EQ(QCryptographicHash::hash(fixed, QCryptographicHash::Sha256).toHex(),
              "8eff470501817d0ef596ac6c5850ef6faf3b329c2f8b1a20bdc80d593df8563e");
}

TEST(JudgmentPromptBuilderTest, UsesSeparateCriteriaForEachFeature)
{
    // The set drops duplicates, so two features with the same prompt would make it too small.
    QSet<QString> prompts;
    for (const auto path : {JudgmentPath::rewrite, JudgmentPath::chat, JudgmentPath::codeGen, JudgmentPath::organizer,
                            JudgmentPath::screenshot})
        prompts.insert(JudgmentPromptBuilder::prompt(path, {}, {}));
    EXPECT_EQ(prompts.size(), std::size(judgmentPathNames));
}
