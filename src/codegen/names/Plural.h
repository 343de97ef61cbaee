#pragma once

#include <QString>

/// The regular English plural, for identifiers: Categories, Boxes, Days.
QString pluralize(const QString& name);
