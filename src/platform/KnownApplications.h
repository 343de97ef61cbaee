#pragma once

#include "platform/Application.h"

/// An application whose windows name this class. The well-known ones have the names and identifiers by which people and
/// rules know them on every system; the others keep their own.
Application applicationOfClass(const QString& windowClass);

/// The kind of an application of which only the identifier was kept.
ApplicationKind kindOfIdentifier(const QString& bundleIdentifier);

/// Whether people write one text in each of its windows, where tools and lists surround it: a click on those leaves the
/// caret where it is.
bool isForOneText(const Application& application);
