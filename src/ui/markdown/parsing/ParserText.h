#pragma once

#include <md4c.h>
#include <QHash>
#include <QString>

/// The text in what the parser hands out.
class ParserText
{
public:
    QString of(MD_TEXTTYPE type, QByteArrayView piece);
    QString of(const MD_ATTRIBUTE& attribute);

private:
    QString character(QByteArrayView entity);

    QHash<QString, QString> m_characters; ///< by their entities
};
