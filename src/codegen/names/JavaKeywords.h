#pragma once

#include <QStringList>

/// The words that can't be names in Java, including its literals.
const QStringList& javaKeywords();
