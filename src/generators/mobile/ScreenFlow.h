#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

/// How people get to the screens of an app.
namespace ScreenFlow {
/// The model whose item a screen shows or changes, such as Habit for HabitDetailScreen. Empty for any other screen. The
/// screen is opened with this item, or without one to create it. If the design doesn't say, the words of the screen's
/// name and purpose decide.
QString itemOf(const ScreenDefinition& screen);

/// Whether people can enter text on the screen, as in a form.
bool acceptsText(const ScreenDefinition& screen);

/// Keeps only the links that lead forward, because Back leads back. A screen that no link leads to becomes a tab, and
/// the first screen always does.
QList<ScreenDefinition> linked(QList<ScreenDefinition> screens);
/// Those of the `linked` screens that have a tab, in order.
QList<ScreenDefinition> tabs(const QList<ScreenDefinition>& screens);
} // namespace ScreenFlow
