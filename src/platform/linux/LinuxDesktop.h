#pragma once

#include "platform/Desktop.h"
#include "platform/linux/x11/X11Settings.h"

#include <QDBusVariant>

class LinuxDesktop : public Desktop
{
    Q_OBJECT

public:
    LinuxDesktop();

    QStringList preferredLanguages() const override;
    bool isDark() const override { return m_isDark; }
    bool showsAnimations() const override;
    QString computerName() const override;
    bool openAddress(const QUrl& address) override;
    bool openFile(const QString& path) override;
    Task<bool> hasProgramFor(QUrl target) override;
    Task<bool> showInFolder(QString path) override;

private Q_SLOTS:
    void settingChanged(const QString& group, const QString& key, const QDBusVariant& value);

private:
    void setColorScheme(const QVariant& value);
    void update();

    X11Settings m_settings;
    QString m_theme;
    bool m_isThemeDark;
    quint32 m_scheme = 0; ///< 1 is dark, 2 is light; for other values, the theme decides
    bool m_isDark;
};
