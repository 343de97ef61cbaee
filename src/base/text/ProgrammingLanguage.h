#pragma once

#include <QStringView>

enum class ProgrammingLanguage {
    javascript,
    typescript,
    python,
    swift,
    java,
    kotlin,
    csharp,
    cpp,
    c,
    go,
    rust,
    ruby,
    php,
    html,
    css,
    sql,
    shell,
    markdown,
    json,
    yaml,
    xml,
    unknown,
};

/// The usual name: "C++". Empty if the language is unknown.
QStringView displayName(ProgrammingLanguage language);

/// Finds the language of files with this extension, which is given without its dot.
ProgrammingLanguage programmingLanguageFrom(QStringView fileExtension);
