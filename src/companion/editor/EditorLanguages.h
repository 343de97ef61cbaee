#pragma once

#include "base/text/ProgrammingLanguage.h"

#include <QString>

/// Looks up the editor's name for the language. If it's unknown, the file extension decides.
ProgrammingLanguage programmingLanguage(const QString& vscodeLanguageID, const QString& fileName);
