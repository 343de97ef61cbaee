#pragma once

#include "platform/linux/calendar/IcsTime.h"

/// A component of an iCalendar file as its original lines. All changes are made here, because libical would drop the
/// properties and components that it doesn't know when it saves the file.
class IcsText
{
public:
    /// An empty component.
    explicit IcsText(const QByteArray& name);
    /// The whole file, as a nameless component that contains the calendars. Returns nothing if a BEGIN or END is
    /// missing.
    static std::optional<IcsText> parse(const QByteArray& text);

    QByteArray toBytes() const;

    /// The components with this name at any depth, in the order of the file. The pointers are valid until a component
    /// is added or removed.
    QList<IcsText*> components(const QByteArray& name);
    void add(const IcsText& component);
    void remove(const IcsText* component);
    /// Whether it contains anything besides calendars and their time zones.
    bool hasContent() const;

    /// The value of the first property with this name.
    QByteArray value(const QByteArray& name) const;
    /// `rest` is everything after the name: parameters, a colon, and the value.
    void addProperty(const QByteArray& name, const QByteArray& rest);
    void removeProperty(const QByteArray& name);
    void setProperty(const QByteArray& name, const QByteArray& rest);
    /// Escapes the text. An empty string removes the property.
    void setText(const QByteArray& name, const QString& text);

private:
    IcsText() = default;

    QByteArray m_name;            ///< in uppercase
    QByteArray m_lines;           ///< of a property: all of its lines, as in the file; empty for a component
    std::vector<IcsText> m_parts; ///< of a component: its properties, including BEGIN and END, and nested components
};
