#pragma once

#include "base/Error.h"

#include <memory>
#include <QJsonObject>
#include <vector>

/// Names the template and its line: ":/web/App.tsx:12: unknown name entity.nmae".
class TextTemplateError : public Error
{
public:
    using Error::Error;
};

/// A text file with placeholders:
///
///     <%entity.name%>  <%app.name|js%>          a value; a filter escapes it to stand between quotes of its language
///
///     %% for field in entity.fields join ","    repeats the lines down to `end`; the join text stands at the end of
///     %% end                                    every round but the last, before its line break
///
///     %% if app.hasLogin                        chooses; false, null, 0 and whatever is empty mean no
///     %% elif app.isPublic
///     %% else
///     %% end
///
///     %% include shared/palette.inc             another template, indented like this line; looked up beside this file,
///                                               then in the folders above
///
/// A directive's line leaves nothing behind. Inserted values aren't searched for placeholders. An unknown name is an
/// error. One line break at the end of the file is dropped.
class TextTemplate
{
public:
    explicit TextTemplate(const QString& path);

    QString fill(const QJsonObject& values) const;

private:
    std::shared_ptr<const std::vector<struct TextTemplateLine>> m_lines;
};
