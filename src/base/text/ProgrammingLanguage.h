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

/// As people write it: "C++"; empty for an unknown language.
QStringView displayName(ProgrammingLanguage language);

/// The language of files with this extension, given without its dot.
ProgrammingLanguage programmingLanguageFrom(QStringView fileExtension);
