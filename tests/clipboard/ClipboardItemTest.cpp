/*
 * Checks how copied text is classified as a link, path, code or plain text, by pairs that differ
 * in one detail.
 */
#include "clipboard/ClipboardItem.h"

#include "base/Files.h"

#include <gtest/gtest.h>
#include <QDir>

using namespace Qt::StringLiterals;
using enum ClipboardContentType;

TEST(ClipboardItemTest, RecognizesURLsPathsAndCode)
{
    // The name contains a space, and the case below reaches it through the tilde.
    writeFile(QDir::homePath() + u"/my notes.txt"_s, {});
    // A path counts only if it exists, while a file link needs no existing file. A keyword or a
    // semicolon alone doesn't make code: "a == b" is text, and "a == b;" is code.
    const std::pair<const char*, ClipboardContentType> cases[] = {
        {" https://example.org/a?b=1;c==2\n", url},
        {"SSH://host", url},
        {"http:nothing", text},
        {"mailto:a@example.org", text},
        {"https://example.org is good", text},
        {"https://example.org/a\nis good", text},
        {"file:///no/such", url},
        {"FILE:///no/such", text},
        {"/tmp\n", filePath},
        {"~/my notes.txt", filePath},
        {"/no/such", text},
        {"let x = 1; y", code},
        {"if (a) { b }", code},
        {"if you want", text},
        {"one; two", text},
        {"a == b", text},
        {"a == b;", code},
        {"def f():\n\tpass\nf()", code},
        {"def f():\n    pass\n", text},
        {"def f():\r\n    pass", text},
        {"def f():\npass\nf()", text},
    };
    for (const auto& [copied, type] : cases)
        EXPECT_EQ(ClipboardItem::detectContentType(QString::fromUtf8(copied)), type) << copied;
}
