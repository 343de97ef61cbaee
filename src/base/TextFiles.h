#pragma once

#include <optional>
#include <QString>

/// The user's own files of plain text: notes, code, data.
namespace TextFiles {
inline constexpr QStringView extensions[] = {
    u"txt",  u"md",  u"markdown", u"swift", u"py",   u"js",  u"ts",  u"jsx",  u"tsx", u"json", u"yaml",    u"yml",
    u"html", u"htm", u"css",      u"scss",  u"less", u"xml", u"csv", u"go",   u"rs",  u"java", u"kt",      u"kts",
    u"c",    u"cpp", u"h",        u"hpp",   u"rb",   u"php", u"sh",  u"bash", u"zsh", u"sql",  u"graphql", u"gql",
};

/// Whether the name ends in one of the extensions, in any letter case.
bool hasTextExtension(const QString& path);

/// The text of bytes in an encoding that nobody named. Nothing when they are no text. Of a file that was read in part,
/// the last character may be cut.
std::optional<QString> decoded(const QByteArray& bytes, bool isWhole = true);
} // namespace TextFiles
