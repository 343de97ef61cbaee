#pragma once

#include "base/text/ProgrammingLanguage.h"

#include <QString>

/// The language that the editor calls so or, for an identifier that isn't known, that of the file's extension.
ProgrammingLanguage programmingLanguage(const QString& vscodeLanguageID, const QString& fileName);
