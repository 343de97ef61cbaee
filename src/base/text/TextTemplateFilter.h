#pragma once

#include <QString>

/// Escapes text for a string literal in a certain language.
using TextTemplateFilter = QString (*)(const QString& text);

/// Returns null if there's no filter with this name.
TextTemplateFilter textTemplateFilter(QStringView name);
