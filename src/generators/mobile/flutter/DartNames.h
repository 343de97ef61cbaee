#pragma once

#include <QStringList>

/// Names as Dart and Flutter's tool take them.
namespace DartNames {
/// "My Habit-Tracker 2" is my_habit_tracker_2, and "Test" is testapp.
QString packageName(const QString& appName);

/// OrderItem lies in order_item.dart.
QString fileName(const QString& className);
/// The class that a file is expected to declare: lib/order_item.dart holds OrderItem.
QString extractClassName(const QString& path);

/// The name in ASCII, with the suffix where Dart, Flutter, the app's shell or one of the other classes has it.
QString className(const QString& name, const QString& suffix, const QStringList& otherClasses);
/// What earlier versions made of it: they left out the letters of other scripts, so that many were called "Model",
/// the next "ModelModel".
QString formerClassName(const QString& name, const QStringList& otherClasses);
/// The name in ASCII and public, with "Value" where it is a keyword, a member of every model, or taken.
QString fieldName(const QString& name, const QStringList& taken);
} // namespace DartNames
