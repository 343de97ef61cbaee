#pragma once

#include "base/Files.h"

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>

/// A Maildir, and scripts that record their input as `sendmail` and as the email program that `xdg-open` starts.
class MailFolder
{
public:
    MailFolder()
    {
        for (const char* folder : {"cur", "new", "tmp"})
            QDir(inbox()).mkpath(path(QLatin1String("INBOX/") + QLatin1String(folder)));
        setProgram("sendmail", R"({ echo "$*"; cat; } >>"${0%/*}/sent")");
        setProgram("xdg-open", R"(printf %s "$1" >"${0%/*}/opened")");
        setProgram("xdg-mime", "echo mail.desktop");
        qputenv("PATH", m_root.path().toUtf8() + ':' + m_searchPath);
    }
    ~MailFolder() { qputenv("PATH", m_searchPath); }

    QString path(const QString& name) const { return m_root.filePath(name); }
    QString inbox() const { return path(QStringLiteral("INBOX")); }

    /// Delivers an email that is newer than those before it. Returns its path.
    QString deliver(const QByteArray& mail)
    {
        const QString name = QStringLiteral("%1.M1P1.host").arg(++m_lastDelivery);
        writeFile(inbox() + QStringLiteral("/tmp/") + name, mail);
        moveFile(inbox() + QStringLiteral("/tmp/") + name, inbox() + QStringLiteral("/new/") + name);
        return inbox() + QStringLiteral("/new/") + name;
    }
    QString deliver(const QByteArray& from, const QByteArray& subject, const QByteArray& text = "Text")
    {
        return deliver("From: " + from + "\nSubject: " + subject + "\n\n" + text + '\n');
    }

    void setProgram(const char* name, const QByteArray& script)
    {
        writeFile(path(QLatin1String(name)), "#!/bin/sh\n" + script + '\n', ownerOnly | QFileDevice::ExeOwner);
    }

    /// For each email, one line with the arguments of `sendmail`, and then the email.
    std::string sent() const { return record("sent"); }
    /// The last mailto address that was opened.
    std::string opened() const { return record("opened"); }

private:
    std::string record(const char* name) const
    {
        const QString file = path(QLatin1String(name));
        return QFile::exists(file) ? readFile(file).toStdString() : std::string();
    }

    const QTemporaryDir m_root;
    const QByteArray m_searchPath = qgetenv("PATH");
    qint64 m_lastDelivery = QDateTime::currentSecsSinceEpoch() - 3600;
};
