#pragma once

#include <QString>

/// The display name of a language: "C++" for both "cpp" and "c++". Empty if it's unknown.
QString codeLanguageName(const QString& fenceInfo);
