#pragma once

#include <QList>
#include <QString>

/// The `.desktop` files that tell desktops about programs.
namespace DesktopEntry {
/// The entry for Quorin, which starts this program with these arguments.
QByteArray forQuorin(const QString& program, const QString& arguments = {});
/// The entry, changed to start this program. Everything else in it stays.
QByteArray withProgram(const QByteArray& entry, const QString& program);
/// Whether the program in an entry no longer exists, because its package or clone was removed. Desktops ignore such
/// entries.
bool isOrphaned(const QList<QByteArray>& lines);

/// The program that desktops should start: the installed copy of Quorin, or this one if none is installed. People who
/// have installed Quorin may start other copies to try them.
QString preferredProgram();

/// If another copy of Quorin has added an entry to the user's menu, makes that entry start this program. Removes the
/// entry if it would hide one that a package has installed.
void renew(const QString& program);
/// Like `renew`, but also creates an entry if there's none, and then returns true. The desktop's portals accept
/// requests only from programs with an entry.
bool createIfMissing(const QString& program);
} // namespace DesktopEntry
