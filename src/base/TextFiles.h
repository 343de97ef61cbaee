#pragma once

#include <optional>
#include <QString>

/// The user's own plain text files: notes, code, data.
namespace TextFiles {
inline constexpr QStringView extensions[] = {
    u"txt",  u"md",   u"markdown", u"swift", u"py",      u"js",   u"ts",   u"jsx", u"tsx", u"json",
    u"yaml", u"yml",  u"html",     u"htm",   u"css",     u"scss", u"less", u"xml", u"csv", u"go",
    u"rs",   u"java", u"kt",       u"kts",   u"c",       u"cpp",  u"h",    u"hpp", u"rb",  u"php",
    u"sh",   u"bash", u"zsh",      u"sql",   u"graphql", u"gql",  u"tex",  u"bib",
};

/// Whether the name ends with one of the extensions. Ignores case.
bool hasTextExtension(const QString& path);

/// Decodes text in an unknown encoding. Returns nothing if the bytes aren't text. If only the beginning of a file was
/// read, the last character may be incomplete.
std::optional<QString> decoded(const QByteArray& bytes, bool isComplete = true);
} // namespace TextFiles
