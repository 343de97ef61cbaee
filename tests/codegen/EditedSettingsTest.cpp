/*
 * Checks how withEditedSettings merges newly generated settings into an existing file: edited
 * values stay, and untouched ones follow the new text.
 */
#include "codegen/files/EditedSettings.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(EditedSettingsTest, PreservesEditedValuesAndUpdatesOthers)
{
    const QString sqlite = u"# The file\nurl=jdbc:sqlite:data\npool=1\n\nserver.port=8080\nhost=localhost\n"_s;
    // Both texts together tell which values were generated before. For the first existing file,
    // url is therefore replaced and pool dropped, whereas "url=x" is an edit and stays. A setting
    // that was commented out, like host, isn't added again.
    const QString postgres =
        u"url=jdbc:postgresql:db\n# Who logs in\nuser=me\nserver.port=8080\nhost=localhost\n\n# New\nmail=\n"_s;
    const struct
    {
        QString existing;
        QString generated;
        QString expected;
    } cases[] = {
        {sqlite, sqlite, sqlite},
        {sqlite, postgres,
         u"\nserver.port=8080\nhost=localhost\nurl=jdbc:postgresql:db\n# Who logs in\nuser=me\n\n# New\nmail=\n"_s},
        {u"# mine\nexport url = x\\\n  y\nserver.port:9090\n#host=localhost\nuser=\nown=1\nmail=a"_s, postgres,
         u"# mine\nexport url = x\\\n  y\nserver.port:9090\n#host=localhost\nuser=\nown=1\nmail=a"_s},
        {u"url=x\nserver.port=8080\n\n\n"_s, postgres,
         u"url=x\nserver.port=8080\n# Who logs in\nuser=me\nhost=localhost\n\n# New\nmail=\n"_s},
    };
    for (const auto& [existing, generated, expected] : cases)
        EXPECT_EQ(withEditedSettings(existing, generated, sqlite + postgres), expected);
}
