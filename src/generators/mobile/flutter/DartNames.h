#pragma once

#include <QStringList>

/// Names that Dart and Flutter's tool accept.
namespace DartNames {
/// "My Habit-Tracker 2" becomes my_habit_tracker_2, and "Test" becomes testapp.
QString packageName(const QString& appName);

/// The file for OrderItem is order_item.dart.
QString fileName(const QString& className);
/// The class that a file is expected to declare: OrderItem in lib/order_item.dart.
QString extractClassName(const QString& path);

/// The name in ASCII, plus the suffix if Dart, Flutter, the app's shell, or one of the other classes uses it.
QString className(const QString& name, const QString& suffix, const QStringList& otherClasses);
/// The name in ASCII and public, plus "Value" if it's a keyword, a member of every model, or taken.
QString fieldName(const QString& name, const QStringList& takenNames);
} // namespace DartNames
