/*
 * Checks the order of version numbers and the choice of release notes for the user's languages.
 */
#include "updates/UpdateInfo.h"

#include "support/Installed.h"
#include "support/ScriptedDesktop.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UpdateInfoTest, ComparesVersionsNumerically)
{
    // Parts that aren't plain numbers are left out instead of counting as zero: "2.0-beta.3"
    // becomes 2.3, and "V2.1" becomes 1. Missing parts at the end do count as zero.
    const std::tuple<QString, QString, std::strong_ordering> cases[] = {
        {u"1.10"_s, u"1.9"_s, std::strong_ordering::greater}, {u"1.2"_s, u"1.2.0"_s, std::strong_ordering::equal},
        {u"1..2"_s, u"1.2.1"_s, std::strong_ordering::less},  {u"2.0-beta.3"_s, u"2.3"_s, std::strong_ordering::equal},
        {u"V2.1"_s, u"1.0"_s, std::strong_ordering::equal},   {u"1. 2"_s, u"1"_s, std::strong_ordering::equal},
    };
    for (const auto& [one, other, order] : cases)
        EXPECT_TRUE(compareVersions(one, other) == order) << qPrintable(one);
}

TEST(UpdateInfoTest, ChoosesReleaseNotesByLanguage)
{
    install<Desktop, ScriptedDesktop>()->languages = {u"pt-BR"_s, u"de"_s};
    // With pt-BR first, an exact match beats pt, and both pt and pt-PT beat English, as does de-AT
    // for the second language. English beats Czech, and French alone still beats the plain notes.
    const std::pair<QByteArray, QString> cases[] = {
        {R"({"pt-BR": "a", "pt": "b"})", u"a"_s},
        {R"({"en": "a", "pt": "b"})", u"b"_s},
        {R"({"en": "a", "pt-PT": "b"})", u"b"_s},
        {R"({"de-AT": "a", "en": "b"})", u"a"_s},
        {R"({"cs": "a", "en": "b"})", u"b"_s},
        {R"({"fr": "a"})", u"a"_s},
        {"{}", u"plain"_s},
        {"null", u"plain"_s},
    };
    for (const auto& [notes, expected] : cases) {
        const QByteArray manifest =
            R"({"latest": "1", "downloadURL": "", "releaseNotes": "plain", "localizedReleaseNotes": )" + notes + '}';
        EXPECT_EQ(UpdateInfo::fromJson(manifest).resolvedReleaseNotes(), expected) << notes.constData();
    }
}
