#pragma once

#include <exception>
#include <QString>

/// A failure with a message for the user. Derived types add a `kind` for the code that handles them.
class Error : public std::exception
{
public:
    explicit Error(const QString& message) : m_message(message.toUtf8()) {}

    QString message() const { return QString::fromUtf8(m_message); }
    const char* what() const noexcept override { return m_message.constData(); }

private:
    QByteArray m_message;
};
