/*
 * Looks for a display name that equals the fence's text, ignoring case, before it leaves the text
 * to programmingLanguageFrom().
 */
#include "ui/markdown/parsing/CodeLanguage.h"

#include "base/text/ProgrammingLanguage.h"

QString codeLanguageName(const QString& fenceInfo)
{
    for (int i = 0; i < int(ProgrammingLanguage::unknown); ++i)
        if (const QStringView name = displayName(ProgrammingLanguage(i));
            name.compare(fenceInfo, Qt::CaseInsensitive) == 0)
            return name.toString();
    return displayName(programmingLanguageFrom(fenceInfo)).toString();
}
