/*
 * Checks that provider output is shown as plain text in Markdown, while its own bold numbering at
 * the start of a line survives.
 */
#include "actions/ActionResult.h"

#include <gtest/gtest.h>

TEST(ActionResultTest, EscapesExternalMarkdown)
{
    // Verbatim output keeps no formatting, not even at the start. With line breaks it goes into a
    // fence of four backticks, because the text itself contains three.
    const struct
    {
        const char *output, *markdown;
        bool isVerbatim = false;
    } cases[] = {
        {"**1.** 5*3*2 = 30 **now**\n   From: Ann <a_b@x.org>",
         "**1.** 5\\*3\\*2 = 30 \\*\\*now\\*\\*\n   From: Ann \\<a_b@x.org>"},
        {"**2.** [bank.test](https://evil.test) &amp; _x_", "**2.** \\[bank.test](https://evil.test) \\&amp; \\_x\\_"},
        {"# a\n12. b\n- c", "\\# a\n12\\. b\n\\- c"},
        {"**wrote** C:\\_x 3 < 4", "\\*\\*wrote\\*\\* C:\\\\\\_x 3 \\< 4", true},
        {"a:\n    ```b\n", "````\na:\n    ```b\n\n````", true},
    };
    for (const auto& [output, markdown, isVerbatim] : cases) {
        ActionResult result = ActionResult::executed(QString::fromUtf8(output));
        result.isVerbatim = isVerbatim;
        EXPECT_EQ(result.markdown().toStdString(), markdown);
    }
}
