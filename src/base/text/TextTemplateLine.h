#pragma once

#include <QString>
#include <vector>

/// A line in a template: text with placeholders, or a directive.
struct TextTemplateLine
{
    enum class Kind { text, loop, condition, otherwise, end };

    QString file;
    int number = 0;
    Kind kind = Kind::text;
    QString text = {}; ///< The text of the line, or the variable of a loop.
    QString name = {}; ///< The list that a loop goes through, or the condition's value.
    QString join = {};
    size_t bodyEnd = 0; ///< The line with the `end`, `elif`, or `else` that ends this body.

    /// Throws a TextTemplateError that names this line.
    [[noreturn]] void fail(const QString& reason) const;
};

/// Reads the lines of a template and of everything that it includes into a single list.
std::vector<TextTemplateLine> readTextTemplate(const QString& path);
