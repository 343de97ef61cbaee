#pragma once

#include "base/Error.h"

#include <memory>
#include <QJsonObject>
#include <vector>

/// Names the template and the line: ":/web/App.tsx:12: unknown name entity.nmae".
class TextTemplateError : public Error
{
public:
    using Error::Error;
};

/// A text file with placeholders:
///
///     <%entity.name%>  <%app.name|js%>          a value; a filter escapes it for a language's quotes
///
///     %% for field in entity.fields join ","    repeats the lines up to `end`; the `join` text is added to the end of
///     %% end                                    each repetition except the last, before its line break
///
///     %% if app.hasLogin                        a condition; false, null, 0, and anything empty count as false
///     %% elif app.isPublic
///     %% else
///     %% end
///
///     %% include shared/palette.inc             inserts another template, indented like this line; it's looked up in
///                                               this file's folder, and then in the folders above
///
/// The lines of directives don't appear in the result. Inserted values aren't searched for placeholders. An unknown
/// name is an error. A single line break at the end of the file is dropped.
class TextTemplate
{
public:
    explicit TextTemplate(const QString& path);

    QString fill(const QJsonObject& values) const;

private:
    std::shared_ptr<const std::vector<struct TextTemplateLine>> m_lines;
};
