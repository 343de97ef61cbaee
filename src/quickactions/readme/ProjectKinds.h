#pragma once

#include <QMap>
#include <QStringList>

/// How many files have each extension, given in lower case and without its dot.
using ExtensionCounts = QMap<QString, int>;

/// What the names of a project's files tell about it. Paths are relative to its folder.
namespace ProjectKinds {

/// Whether a file or folder of this name, in lower case, tells how a project is built or run.
bool isKeyFile(QStringView name);

/// The language with the most files; of several, the first by name. Shell and Perl count where there is no other.
/// "Unknown" without any.
QString detectPrimaryLanguage(const ExtensionCounts& extensions);
/// "Rust Project"; "Software Project" when no key file tells.
QString detectProjectType(const QStringList& keyFiles, const ExtensionCounts& extensions);

/// The files at which a program in this language may start, the likeliest first. If no name tells, all that are written
/// in it, from the top of the project down.
QStringList entryPoints(const QStringList& files, const QString& language);

} // namespace ProjectKinds
