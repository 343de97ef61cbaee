#pragma once

#include "codegen/design/screens/ScreenDefinition.h"

/// How the user gets to the screens of an app.
namespace ScreenFlow {
/// The model whose item a screen shows or changes, such as Habit for HabitDetailScreen; empty for any other screen. It
/// is opened with this item, or without to make a new one. The words of its name and purpose tell where the design
/// doesn't.
QString itemOf(const ScreenDefinition& screen);

/// Whether its elements take text, as those of a form do.
bool takesText(const ScreenDefinition& screen);

/// The screens with the links that lead on, since Back leads back. What no link leads to is a tab, the first screen
/// always.
QList<ScreenDefinition> linked(QList<ScreenDefinition> screens);
/// Those of the `linked` screens that have a tab, in their order.
QList<ScreenDefinition> tabs(const QList<ScreenDefinition>& screens);
} // namespace ScreenFlow
