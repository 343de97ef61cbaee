#include "platform/linux/secrets/SecretServices.h"

#include "platform/linux/BusCall.h"

#include <algorithm>
#include <thread>

using namespace Qt::StringLiterals;

namespace {
const QString sharedName = u"org.freedesktop.secrets"_s;
const QStringList wallets{u"org.kde.secretservicecompat"_s, u"org.kde.kwalletd6"_s, u"org.kde.kwalletd5"_s};
const QStringList ofDesktops = QStringList{u"org.gnome.keyring"_s} + wallets;

QString ownerOf(const QString& name)
{
    return askBus(u"GetNameOwner"_s, {name}).toString();
}

/// Whether the service is available. Starts it if necessary.
bool isAvailable(const QString& service)
{
    return !ownerOf(service).isEmpty() || askBus(u"StartServiceByName"_s, {service, 0U}).isValid();
}

/// Starts KDE's keyring, which only starts if it's called by its own name. Returns false if it isn't available.
bool startWallet()
{
    if (!qgetenv("XDG_CURRENT_DESKTOP").split(':').contains("KDE"))
        return false;
    for (const QString& wallet : wallets) {
        // KDE's keyring takes the shared name a moment later, unless the user has turned that off.
        for (int attempt = 0; isAvailable(wallet) && attempt < 40; ++attempt) {
            if (!ownerOf(sharedName).isEmpty())
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
    return false;
}
} // namespace

bool SecretServices::isPermanent(const QString& service)
{
    return askBus(u"ListActivatableNames"_s).toStringList().contains(service);
}

bool SecretServices::isUninstalled(const QString& service)
{
    if (!ofDesktops.contains(service) || !ownerOf(service).isEmpty())
        return false;
    const QVariant names = askBus(u"ListActivatableNames"_s); // invalid while the session is ending
    return names.isValid() && !names.toStringList().contains(service);
}

QString SecretServices::preferred()
{
    if (!isAvailable(sharedName)) {
        static const bool hasWallet = startWallet();
        if (!hasWallet)
            return {};
    }
    const QString owner = ownerOf(sharedName);
    QStringList names = askBus(u"ListNames"_s).toStringList();
    names.removeIf([&](const QString& name) {
        return name.startsWith(u':') || name.startsWith("org.freedesktop."_L1) || ownerOf(name) != owner;
    });
    if (names.isEmpty())
        return owner.isEmpty() ? QString() : sharedName;
    // Prefer a service that will also exist in the next session.
    const auto permanent = std::ranges::find_if(names, isPermanent);
    return permanent == names.end() ? names.first() : *permanent;
}

QStringList SecretServices::all()
{
    QStringList services{preferred()};
    for (const QString& service : ofDesktops) {
        if (isAvailable(service))
            services.append(service);
    }
    services.removeAll(QString());
    services.removeDuplicates();
    return services;
}
