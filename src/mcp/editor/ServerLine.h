#pragma once

#include <QMap>
#include <QStringList>

/// How a server is started, as its README tells: a line for the shell, or the settings of another client in JSON.
struct ServerLine
{
    QMap<QString, QString> env = {};
    QString command = {};
    QStringList args = {};
    QString url = {}; ///< of a remote server, which has no command
    QMap<QString, QString> headers = {};

    static ServerLine read(const QString& text);

    /// Arguments with blanks between them, or as a JSON list. Quotes and backslashes work as in a shell.
    static QStringList splitArguments(QString text);
    /// The text from which `splitArguments` reads these.
    static QString joined(const QStringList& arguments);
};
