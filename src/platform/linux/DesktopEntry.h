#pragma once

#include <QList>
#include <QString>

/// The files that tell desktops about programs.
namespace DesktopEntry {
/// The entry for Quorin, which starts this program with these arguments.
QByteArray forQuorin(const QString& program, const QString& arguments = {});
/// The entry with this program in place of the one that it starts now. Everything else in it stays.
QByteArray withProgram(const QByteArray& entry, const QString& program);
/// Whether the program in an entry no longer exists, because its package or clone was removed. Desktops ignore such
/// entries.
bool isOrphaned(const QList<QByteArray>& lines);

/// The program that desktops should start: the installed one, or this one if there's none. People who have installed
/// Quorin may start other copies to try them.
QString preferredProgram();

/// If another copy of Quorin has added an entry to the user's menu, makes it start this program. Removes it if a
/// package has installed its own, which it would hide.
void renew(const QString& program);
/// Does the same, and creates an entry if there's none. The desktop's portals accept requests only from programs with
/// an entry.
void createIfMissing(const QString& program);
} // namespace DesktopEntry
