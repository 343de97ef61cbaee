/*
 * Converts an XML property list to JSON values by walking through the elements recursively. The
 * result is returned once the whole text has proved to be well-formed.
 */
#include "config/PropertyList.h"

#include <QJsonArray>
#include <QXmlStreamReader>

namespace {
// The reader must be at a start element. On return, it's at the matching end element, which lets
// the loops here go on to the next sibling.
QJsonValue readValue(QXmlStreamReader& xml)
{
    const QString type = xml.name().toString();
    if (type == u"dict") {
        QJsonObject values;
        // The key is kept between rounds, because a key and its value are separate elements.
        for (QString key; xml.readNextStartElement();)
            if (xml.name() == u"key")
                key = xml.readElementText();
            else
                values.insert(key, readValue(xml));
        return values;
    }
    if (type == u"array") {
        QJsonArray items;
        while (xml.readNextStartElement())
            items.append(readValue(xml));
        return items;
    }
    // Needed even for the empty true and false elements, because it moves the reader to their end.
    const QString text = xml.readElementText();
    if (type == u"true" || type == u"false")
        return type == u"true";
    // Text that isn't a number becomes 0.
    if (type == u"integer")
        return text.toLongLong();
    if (type == u"real")
        return text.toDouble();
    return text;
}
} // namespace

std::optional<QJsonObject> parsePropertyList(const QByteArray& text)
{
    QXmlStreamReader xml(text);
    if (!xml.readNextStartElement() || xml.name() != u"plist" || !xml.readNextStartElement())
        return std::nullopt;
    const QJsonValue content = readValue(xml);
    // Reads the rest, so that an error after the dictionary, such as a missing end tag, is
    // noticed, too.
    while (!xml.atEnd())
        xml.readNext();
    return xml.hasError() || !content.isObject() ? std::nullopt : std::optional(content.toObject());
}
