#pragma once

#include <QMap>
#include <QStringList>

/// How many files there are for each extension, in lowercase and without the dot.
using ExtensionCounts = QMap<QString, int>;

/// What the names of a project's files say about it. Paths are relative to the project's folder.
namespace ProjectKinds {

/// Whether a file or folder with this lowercase name shows how the project is built or run.
bool isKeyFile(QStringView name);

/// Returns the language with the most files, or the first by name if there's a tie. Ignores Shell and Perl if there's
/// another language. Returns "Unknown" if there's no language at all.
QString detectPrimaryLanguage(const ExtensionCounts& extensions);
/// Returns "Rust Project" or the like, or "Software Project" if the key files don't show the type.
QString detectProjectType(const QStringList& keyFiles, const ExtensionCounts& extensions);

/// Returns the files where a program in this language may start, most likely ones first. If no name matches, returns
/// all files in this language, starting at the top of the project.
QStringList entryPoints(const QStringList& files, const QString& language);

} // namespace ProjectKinds
