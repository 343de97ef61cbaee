/*
 * Answers questions about the desktop from public fields that a test can change between calls.
 * Files and folders both go through `openAddress`, so `opened` lists every request as a URL, in
 * order.
 */
#pragma once

#include "platform/Desktop.h"

/// A desktop in English with a light appearance. It remembers what it was asked to open, but doesn't open it.
class ScriptedDesktop : public Desktop
{
public:
    QStringList languages{QStringLiteral("en-US")};
    bool isDarkMode = false;
    bool hasAnimations = true;
    QString computer = QStringLiteral("Test computer");
    bool hasPrograms = true;
    QList<QUrl> opened;

    // Assigning `isDarkMode` directly changes the answer of `isDark` silently. This also tells the
    // listeners, once the new value is in place.
    void setDark(bool isDarkNow)
    {
        isDarkMode = isDarkNow;
        Q_EMIT isDarkChanged();
    }

    QStringList preferredLanguages() const override { return languages; }
    bool isDark() const override { return isDarkMode; }
    bool showsAnimations() const override { return hasAnimations; }
    QString computerName() const override { return computer; }

    bool openAddress(const QUrl& address) override
    {
        opened << address;
        return true;
    }

    bool openFile(const QString& path) override { return openAddress(QUrl::fromLocalFile(path)); }
    Task<bool> hasProgramFor(QUrl) override { co_return hasPrograms; }
    Task<bool> showInFolder(QString path) override { co_return openFile(path); }
};
