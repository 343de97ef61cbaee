/*
 * Turns a tool's output into a short list of errors, line by line, until it has enough of them.
 */
#include "generators/mobile/FirstErrors.h"

QList<BuildError> firstErrors(const QString& output, bool (*isError)(const QString& line),
                              const QRegularExpression& place)
{
    constexpr qsizetype maxErrors = 10;
    constexpr qsizetype maxErrorLength = 2000;
    QList<BuildError> errors;
    for (const QStringView text : qTokenize(output, u'\n')) {
        // Lines are cut first, so `isError` and `place` see at most 2000 characters.
        const QString line = text.trimmed().left(maxErrorLength).toString();
        if (!isError(line))
            continue;
        // On a Mac, accents in file names are separate from their letters.
        const BuildError error{place.match(line).captured(1).normalized(QString::NormalizationForm_C), line};
        // Repeated errors don't count towards the limit. Without a match for `place`, the path is
        // empty.
        if (!errors.contains(error))
            errors << error;
        if (errors.size() == maxErrors)
            break;
    }
    return errors;
}
