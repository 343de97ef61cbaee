#pragma once

#include <QList>
#include <QString>

/// The files that tell desktops about programs.
namespace DesktopEntry {
/// The entry for Quorin, which starts this program with these arguments.
QByteArray forQuorin(const QString& program, const QString& arguments = {});
/// Whether the program in an entry no longer exists, because its package or clone was removed. Desktops ignore such
/// entries.
bool isOrphaned(const QList<QByteArray>& lines);

/// Creates an entry for Quorin if no package has installed one. The desktop's portals accept requests only from
/// programs with an entry.
void createIfMissing(const QString& program);
} // namespace DesktopEntry
