/*
 * Adapts names to what databases, Python and Java accept, and makes them unique among those
 * already taken.
 */
#include "generators/backend/Spelling.h"

#include "generators/backend/Backends.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString Spelling::snakeCase(QString name)
{
    static const QRegularExpression hump(u"([a-z0-9])([A-Z])"_s);
    for (QChar& character : name.replace(hump, u"\\1_\\2"_s)) {
        // Only ASCII capitals change, so Ä stays as it is.
        if (character <= u'Z')
            character = character.toLower();
    }
    return name;
}

bool Spelling::isPythonAttribute(const QString& name)
{
    static const QRegularExpression unusedByPydantic(
        uR"(^(?!(construct|copy|dict|from_orm|json|mro|register|schema|schema_json|update_forward_refs|validate)$|model_|parse_)[a-z][a-z0-9_]*$)"_s);
    return name.contains(unusedByPydantic) && !traitsOf(BackendFramework::python).reserves(name);
}

bool Spelling::isJavaMember(const QString& name)
{
    static const QRegularExpression plain(u"^[a-z][a-zA-Z0-9]*$"_s);
    return name.contains(plain) && !traitsOf(BackendFramework::java).reserves(name);
}

QString Spelling::claim(QSet<QString>& takenNames, QString preferred)
{
    // PostgreSQL allows 63 bytes. MySQL allows 64, and derives the names of constraints from the table's.
    while (preferred.toUtf8().size() > 50)
        preferred.chop(preferred.back().isLowSurrogate() ? 2 : 1);
    // The number is added after the cut, so the result may exceed 50 bytes. A third book becomes
    // book_3.
    QString name = preferred;
    for (int number = 2; takenNames.contains(name); ++number)
        name = preferred + u'_' + QString::number(number);
    takenNames << name;
    return name;
}
