#pragma once

#include <QString>
#include <vector>

/// A line of a template: text with placeholders, or a directive.
struct TextTemplateLine
{
    enum class Kind { text, loop, condition, otherwise, end };

    QString file;
    int number = 0;
    Kind kind = Kind::text;
    QString text = {}; ///< Of a loop: its variable.
    QString name = {}; ///< What a loop repeats for, or a condition asks for.
    QString join = {};
    size_t bodyEnd = 0; ///< The `end`, `elif` or `else` behind the body of a loop, a condition or an `else`.

    /// Throws a TextTemplateError that names this line.
    [[noreturn]] void fail(const QString& reason) const;
};

/// The lines of a template and of all that it includes, as one flat list.
std::vector<TextTemplateLine> readTextTemplate(const QString& path);
