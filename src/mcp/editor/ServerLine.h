#pragma once

#include <QMap>
#include <QStringList>

/// How to start a server, as its README explains it: a command line, an address, or another client's JSON settings.
struct ServerLine
{
    QMap<QString, QString> env = {};
    QString command = {};
    QStringList args = {};
    QString url = {}; ///< for a remote server, which doesn't have a command
    QMap<QString, QString> headers = {};

    static ServerLine read(const QString& text);

    /// Takes a JSON list, or arguments as in a shell, except that a backslash only escapes quotes, spaces, and itself.
    static QStringList splitArguments(QString text);
    /// The reverse of `splitArguments`.
    static QString joined(const QStringList& arguments);
};
