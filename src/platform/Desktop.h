#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>
#include <QStringList>
#include <QUrl>

/// What the user has told the desktop about themselves and this computer, and the programs they open things with.
class Desktop : public QObject, public Service<Desktop>
{
    Q_OBJECT

public:
    static std::unique_ptr<Desktop> forThisDesktop();

    /// The languages the user reads, the most liked first, such as "de-DE", "en". May be empty.
    virtual QStringList preferredLanguages() const = 0;
    virtual bool isDark() const = 0;
    /// The name by which the user knows this computer.
    virtual QString computerName() const = 0;

    /// Opens a web page or a new mail; refuses any other address. False when no program could be started.
    virtual bool openAddress(const QUrl& address) = 0;
    /// Opens a file in its program, a folder in the file manager. False when no program could be started.
    virtual bool openFile(const QString& path) = 0;
    /// Whether a program is registered for a file's type or an address's scheme. Opening succeeds also without one.
    virtual Task<bool> hasProgramFor(QUrl target) = 0;
    /// Opens the file's folder, with the file selected where the file manager can do that. False as for `openFile`.
    virtual Task<bool> showInFolder(QString path) = 0;

Q_SIGNALS:
    void isDarkChanged();
};
