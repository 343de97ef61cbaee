#include "platform/KnownPages.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
using enum ApplicationKind;

/// In the classes of their windows.
constexpr QStringView browsers[] = {
    u"firefox",           u"chrome",  u"chromium", u"microsoft-edge", u"com.microsoft.edge", u"brave-browser",
    u"com.brave.browser", u"vivaldi", u"opera",    u"epiphany"};

/// Its windows' titles are its name alone, or also hold more before or behind it. Pages about it write theirs
/// otherwise: "Slack - Wikipedia", "Slack | LinkedIn".
struct KnownPage
{
    QStringView name;
    ApplicationKind kind;
    QStringView before = {}; ///< separates it from what may stand before it
    QStringView behind = {};
};

constexpr KnownPage knownPages[] = {
    {u"Gmail", mail, u" - "},
    {u"Outlook", mail, u" - "},
    {u"Yahoo Mail", mail, u" - "},
    {u"Proton Mail", mail, u" | "},
    {u"GMX", mail, u" - ", u" - "}, // "| GMX" ends its news
    {u"WEB.DE", mail, u" - ", u" - "},
    {u"Roundcube", mail, {}, u" :: "},
    {u"Roundcube Webmail", mail, {}, u" :: "},

    {u"WhatsApp", message},
    {u"WhatsApp Web", message},
    {u"WhatsApp Business", message},
    {u"Telegram", message},
    {u"Telegram Web", message},
    {u"Messenger", message, {}, u" | "},
    {u"Signal", message},
    {u"Discord", message, {}, u" | "},
    {u"Google Chat", message, u" - "},
    {u"Microsoft Teams", message, u" | "},
    {u"Element", message, {}, u" | "},
    {u"Slack", slack, u" - "},
};

/// The title of the page on which Chromium and its relatives show their passwords, in all their languages.
constexpr QStringView passwordPages[] = {
    u"Adgangskodeadministrator",
    u"Administrador de contraseñas",
    u"Gerenciador de Senhas",
    u"Gestionnaire de mots de passe",
    u"Gestor de contrasenyes",
    u"Gestor de contraseñas",
    u"Gestor de palavras-passe",
    u"Gestore delle password",
    u"Jelszókezelő",
    u"Kidhibiti cha Manenosiri",
    u"Lösenordshantering",
    u"Manager de parole",
    u"Menedżer haseł",
    u"Paroolihaldur",
    u"Paroļu pārvaldnieks",
    u"Passordlagring",
    u"Password Manager",
    u"Passwortmanager",
    u"Pengelola Sandi",
    u"Pengurus Kata Laluan",
    u"Salasanojen ylläpito",
    u"Slaptažodžių tvarkytuvė",
    u"Správca hesiel",
    u"Správce hesel",
    u"Trình quản lý mật khẩu",
    u"Upravitelj gesel",
    u"Upravitelj zaporki",
    u"Wachtwoordmanager",
    u"Wagwoordbestuurder",
    u"Şifre Yöneticisi",
    u"Διαχείριση κωδικών πρόσβασης",
    u"Менаџер лозинки",
    u"Менеджер паролей",
    u"Менеджер паролів",
    u"Мениджър на паролите",
    u"מנהל הסיסמאות",
    u"مدير كلمات المرور",
    u"مدیر گذرواژه",
    u"پاس ورڈ مینیجر",
    u"पासवर्ड व्यवस्थापक",
    u"পাসওয়ার্ড ম্যানেজার",
    u"પાસવર્ડ મેનેજર",
    u"கடவுச்சொல் நிர்வாகி",
    u"పాస్‌వర్డ్ మేనేజర్",
    u"ಪಾಸ್‌ವರ್ಡ್ ನಿರ್ವಾಹಕ",
    u"പാസ്‌വേഡ് മാനേജർ",
    u"เครื่องมือจัดการรหัสผ่าน",
    u"የይለፍ ቃል አስተዳዳሪ",
    u"パスワード マネージャー",
    u"密码管理工具",
    u"密碼管理工具",
    u"비밀번호 관리자",
};

/// Without the browser's name and the count of unread messages.
QString titleOfPage(const QString& windowTitle)
{
    static const QRegularExpression dashes(uR"(\s[-–—]+\s)"_s);
    // The counts of what is unread: "(2) WhatsApp", "• Discord | Friends". Soft hyphens, and what directs the writing.
    static const QRegularExpression marks(
        uR"([(\[]\d+\+?[)\]]|[•*!\x{AD}\x{200B}\x{200E}\x{200F}\x{202A}-\x{202E}])"_s);
    // "Gmail and 3 more pages - Personal - Microsoft Edge"
    static const QRegularExpression ofEdge(
        uR"((?:(?: [^\s\p{Lu}]\S*)+ \d+ [^-|\d]+)? - [^-]+(?: -|:) Microsoft Edge$)"_s);
    // "Gmail - Google Chrome (Incognito)"; some leave their name out, and in Catalan it stands behind a colon.
    static const QRegularExpression ofOthers(
        uR"((?: - [^-]*|: )(?:Firefox|Google Chrome|Chromium|Brave|Vivaldi|Opera)[^-]*$)"_s);
    return QString(windowTitle).replace(dashes, u" - "_s).remove(marks).simplified().remove(ofEdge).remove(ofOthers);
}
} // namespace

ApplicationKind kindOfPage(const Application& application, const QString& windowTitle)
{
    const auto isOf = [&](QStringView browser) {
        return application.nativeIdentifier.contains(browser, Qt::CaseInsensitive);
    };
    if (std::ranges::none_of(browsers, isOf))
        return application.kind;
    const QString title = titleOfPage(windowTitle);
    const auto page = std::ranges::find_if(knownPages, [&](const KnownPage& page) {
        const QString name = page.name.toString();
        return title == name || (!page.before.isEmpty() && title.endsWith(page.before.toString() + name)) ||
               (!page.behind.isEmpty() && title.startsWith(name + page.behind.toString()));
    });
    if (page != std::end(knownPages))
        return page->kind;
    // Google Chrome puts its maker's name somewhere beside it.
    const QString site = title.section(u" - "_s, -1);
    const auto isPasswords = [&](QStringView name) {
        return site.contains(name, Qt::CaseInsensitive) && (site.size() == name.size() || site.contains(u"Google"));
    };
    return std::ranges::any_of(passwordPages, isPasswords) ? passwords : application.kind;
}
