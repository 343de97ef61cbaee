#pragma once

#include "base/text/ProgrammingLanguage.h"

#include <QString>

/// Looks up the editor's name for the language. If the name is unknown, the file extension decides.
ProgrammingLanguage programmingLanguage(const QString& vscodeLanguageID, const QString& fileName);
