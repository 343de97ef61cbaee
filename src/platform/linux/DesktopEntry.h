#pragma once

#include <QList>
#include <QString>

/// The files by which desktops know programs.
namespace DesktopEntry {
/// Of Quorin, as this program with these arguments.
QByteArray ofQuorin(const QString& program, const QString& arguments = {});
/// Whether the program that an entry names is gone, so that desktops skip it: its package or clone was removed.
bool isOrphaned(const QList<QByteArray>& lines);

/// Gives Quorin one where no package has. The desktop's portals listen only to a program that has one.
void ensure(const QString& program);
} // namespace DesktopEntry
