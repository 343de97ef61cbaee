#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>
#include <QStringList>
#include <QUrl>

/// What the desktop knows about the user and this computer, and ways to open files and web pages in other programs.
class Desktop : public QObject, public Service<Desktop>
{
    Q_OBJECT

public:
    static std::unique_ptr<Desktop> forThisDesktop();

    /// The user's languages, preferred ones first, such as "de-DE", "en". May be empty.
    virtual QStringList preferredLanguages() const = 0;
    virtual bool isDark() const = 0;
    /// False if the user has turned off animations.
    virtual bool showsAnimations() const = 0;
    /// The name that users see for this computer.
    virtual QString computerName() const = 0;

    /// Opens a web page or a new email, but no other address. Returns false if no program could be started.
    virtual bool openAddress(const QUrl& address) = 0;
    /// Opens a file in its default program, or a folder in the file manager. Returns false if no program could be
    /// started.
    virtual bool openFile(const QString& path) = 0;
    /// Whether there's a program for a file's type or an address's scheme. Even without such a program, opening the
    /// target seems to succeed.
    virtual Task<bool> hasProgramFor(QUrl target) = 0;
    /// Opens the file's folder, and selects the file if the file manager supports that. Returns false if no program
    /// could be started.
    virtual Task<bool> showInFolder(QString path) = 0;

Q_SIGNALS:
    void isDarkChanged();
};
