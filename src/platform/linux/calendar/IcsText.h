#pragma once

#include "platform/linux/calendar/IcsTime.h"

/// A component of an iCalendar file as its very lines. Changes are made here, because libical would write the file
/// back without the properties and components that it doesn't know.
class IcsText
{
public:
    /// A component with nothing in it yet.
    explicit IcsText(const QByteArray& name);
    /// The whole file, as a component without a name around its calendars. Nothing when BEGIN and END don't pair up.
    static std::optional<IcsText> parse(const QByteArray& text);

    QByteArray toBytes() const;

    /// The components of this name at any depth, in the order of the file. Valid until one is added or removed.
    QList<IcsText*> components(const QByteArray& name);
    void add(const IcsText& component);
    void remove(const IcsText* component);
    /// Whether it holds a component besides calendars and their time zones.
    bool hasContent() const;

    /// The value of the first property of this name.
    QByteArray value(const QByteArray& name) const;
    /// The rest is all that follows the name: parameters, colon and value.
    void addProperty(const QByteArray& name, const QByteArray& rest);
    void removeProperty(const QByteArray& name);
    /// Removes only those with this very value. False when there is none.
    bool removeProperty(const QByteArray& name, const QByteArray& value);
    void setProperty(const QByteArray& name, const QByteArray& rest);
    /// Escapes the text; an empty one removes the property.
    void setText(const QByteArray& name, const QString& text);

private:
    IcsText() = default;

    QByteArray m_name;            ///< in upper case
    QByteArray m_lines;           ///< of a property: all of it, folded and ended as in the file; empty for a component
    std::vector<IcsText> m_parts; ///< of a component: its properties, BEGIN and END included, and its components
};
