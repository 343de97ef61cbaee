/*
 * Checks which programming language a file extension stands for.
 */
#include "base/text/ProgrammingLanguage.h"

#include <gtest/gtest.h>
#include <QString>

TEST(ProgrammingLanguageTest, DetectsLanguagesByFileExtension)
{
    using enum ProgrammingLanguage;
    // Letter case doesn't matter, as "PY" shows. An extension that merely contains a known one,
    // such as "c h", is unknown.
    const std::pair<QStringView, ProgrammingLanguage> cases[] = {
        {u"ts", typescript}, {u"PY", python}, {u"h", c},     {u"hpp", cpp},     {u"cs", csharp}, {u"sh", shell},
        {u"md", markdown},   {u"yml", yaml},  {u"xml", xml}, {u"txt", unknown}, {u"", unknown},  {u"c h", unknown},
    };
    for (const auto& [extension, language] : cases)
        EXPECT_EQ(programmingLanguageFrom(extension), language) << extension.toString().toStdString();
}
