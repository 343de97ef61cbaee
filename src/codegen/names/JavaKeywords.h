#pragma once

#include <QStringList>

/// The words that nothing in Java can be called, its literals included.
const QStringList& javaKeywords();
