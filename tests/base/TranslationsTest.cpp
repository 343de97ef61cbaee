/*
 * Compares the translation IDs in the sources with the English catalogues: each used ID needs a
 * text, and each text needs a use. The first loop collects `texts`, the second one `used`, and the
 * difference at the end is what nobody needs. The paths are relative, so the test has to run in
 * the project's root folder.
 */
#include "base/Files.h"

#include <gtest/gtest.h>
#include <QDirIterator>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// The names of all matching files in a folder and its subfolders, with their contents.
QMap<QString, QString> filesBelow(const QString& folder, const QStringList& names)
{
    QMap<QString, QString> files;
    for (QDirIterator file(folder, names, QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
        const QString path = file.next();
        files.insert(path, QString::fromUtf8(readFile(path)));
    }
    return files;
}

QRegularExpressionMatchIterator matches(const QString& pattern, const QString& text)
{
    // An entry can span several lines, so the dot has to match line breaks too.
    return QRegularExpression(pattern, QRegularExpression::DotMatchesEverythingOption).globalMatch(text);
}
} // namespace

TEST(TranslationsTest, DefinesEveryUsedTranslationOnce)
{
    QSet<QString> texts;
    const auto catalogues = filesBelow(u"resources/i18n"_s, {u"*_en.ts"_s});
    for (const auto& [path, content] : catalogues.asKeyValueRange()) {
        for (const auto& message : matches(u"<message id=\"([^\"]*)\".*?<translation>(.*?)</translation>"_s, content)) {
            const QString id = message.captured(1);
            // The set is shared by all catalogues, so an ID in two files is also a duplicate.
            EXPECT_FALSE(texts.contains(id)) << "duplicate ID in " << qPrintable(path) << ": " << qPrintable(id);
            EXPECT_NE(message.captured(2), QString()) << "empty text in " << qPrintable(path) << ": " << qPrintable(id);
            texts.insert(id);
        }
    }

    QSet<QString> used;
    const auto sources = filesBelow(u"src"_s, {u"*.h"_s, u"*.cpp"_s});
    // In a wrong working folder both sets would be empty and the test would pass.
    ASSERT_FALSE(sources.isEmpty());
    for (const auto& [path, content] : sources.asKeyValueRange()) {
        for (const auto& use : matches(uR"-(\b(?:qtTrId|QT_TRID_NOOP)\(\s*"([^"]*)")-"_s, content)) {
            const QString id = use.captured(1);
            EXPECT_TRUE(texts.contains(id)) << "no text for " << qPrintable(id) << " in " << qPrintable(path);
            used.insert(id);
        }
        // IDs in tables are plain pointers, but one that is put together at run time has to be converted.
        static const QRegularExpression joined(uR"(\+|toUtf8|toLatin1|Printable|[dD]ata\(|c_str)"_s);
        // (?1) repeats the group for nested parentheses, and quoted text is skipped as a whole, so
        // a parenthesis in it doesn't count.
        for (const auto& use : matches(uR"-(\bqtTrId(\((?:[^()"]|"[^"]*"|(?1))*\)))-"_s, content)) {
            // Keeps the first argument: in qtTrId("a.b", n + 1) the plus belongs to the number and
            // is fine.
            const QString id = use.captured(1).section(u',', 0, 0);
            EXPECT_FALSE(id.contains(joined)) << "assembled ID in " << qPrintable(path) << ": " << qPrintable(id);
        }
    }
    for (const QString& id : texts - used)
        ADD_FAILURE() << "unused text: " << qPrintable(id);
}
