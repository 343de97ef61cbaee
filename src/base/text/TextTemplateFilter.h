#pragma once

#include <QString>

/// Escapes a text for a string literal of a language.
using TextTemplateFilter = QString (*)(const QString& text);

/// Null when there is no filter of this name.
TextTemplateFilter textTemplateFilter(QStringView name);
