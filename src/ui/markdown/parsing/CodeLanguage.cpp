#include "ui/markdown/parsing/CodeLanguage.h"

#include "base/text/ProgrammingLanguage.h"

QString nameOfCodeLanguage(const QString& writtenBehindFence)
{
    for (int i = 0; i < int(ProgrammingLanguage::unknown); ++i)
        if (const QStringView name = displayName(ProgrammingLanguage(i));
            name.compare(writtenBehindFence, Qt::CaseInsensitive) == 0)
            return name.toString();
    return displayName(programmingLanguageFrom(writtenBehindFence)).toString();
}
