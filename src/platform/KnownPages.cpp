#include "platform/KnownPages.h"

#include "platform/ProgramCategories.h"

#include <algorithm>
#include <optional>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
using enum ApplicationKind;

/// Parts of the browsers' window classes. On some desktops, web apps have a class of their own.
constexpr QStringView browsers[] = {
    u"firefox", u"librewolf", u"waterfox", u"chrome",   u"chromium", u"microsoft-edge", u"com.microsoft.edge",
    u"brave",   u"vivaldi",   u"opera",    u"epiphany", u"webapp-",  u"ffpwa-"};

struct KnownPage
{
    ApplicationKind kind;
    QStringView titles; ///< a regular expression for the titles of these pages, in any language
};

/// Pages about these services have different titles: "Slack - Wikipedia", "Telegram: Contact @ada".
constexpr KnownPage knownPages[] = {
    {mail, uR"((?:.+ - )?(?:Gmail|Outlook|Yahoo Mail|Fastmail|iCloud Mail))"},
    {mail, uR"((?:.+ \| )?Proton Mail)"},
    {mail, uR"((?:.+ - )?(?:GMX|WEB\.DE)|(?:GMX|WEB\.DE) - .+)"}, // GMX's news pages end with "| GMX"
    {mail, uR"(Roundcube(?: Webmail)?(?: :: .+)?)"},
    {mail, uR"(Zimbra(?: Web Client|: [^-|]+)?)"},

    {message, uR"(WhatsApp(?: Web| Business)?|Signal)"},
    {message, uR"((?:.+ - )?Telegram(?: Web(?: [AKZ])?)?)"},
    {message, uR"((?:Discord|Element|Messenger)(?: \| .+)?)"},
    {message, uR"((?:.+ - )?Google Chat)"},
    {message, uR"((?:.+ \| )?(?:Microsoft Teams|Facebook|LinkedIn))"},
    {message, uR"(Messages for web|Google Messages(?:(?: \p{L}+){1,2} [Ww]eb)?)"},
    {message, uR"((?:.+ [•|] )?Instagram(?: • .+)?|.+ • (?:Direct|Chats?|.*\bInstagram\b.*))"},
    {message, uR"((?:.+ / )?X)"},
    {message, uR"((?:.+ : )?r/\w+|(?:.+ [-|] )?Reddit(?: Chat)?)"},
    {message, uR"(.+ - .+ (?:Mattermost|- Zulip))"},
    {message, uR"(.+ · (?:(?:Pull Request|Issue|Discussion) #\d+|Merge requests|Issues)(?: · .+)?)"}, // GitHub, GitLab
    {slack, uR"((?:.+ - )?Slack)"},

    {editor, uR"((?:.+ - )?JupyterLab|.+ - Jupyter Notebook|.+\.ipynb - .+)"}, // the last one is Google Colab

    {passwords,
     uR"((?:.+ [-|] )?(?:1Password|Bitwarden|Dashlane|LastPass|NordPass|Passbolt|Proton Pass|Vaultwarden)\b[^-|]*)"},
};

/// What Chromium and related browsers call the page with saved passwords, in all their languages. They don't mark what
/// they copy there as secret, unlike Firefox.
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

/// Removes the number of unread messages, and replaces dashes with hyphens.
QString plainTitle(const QString& windowTitle)
{
    static const QRegularExpression dashes(uR"(\s[-–—]+\s)"_s);
    // "(2) WhatsApp", "• Discord | Friends", "Element * | Ada". Also soft hyphens and characters that control the text
    // direction.
    static const QRegularExpression marks(
        uR"(^[^\p{L}]*•|[(\[]\d+\+?[)\]]|[*!\x{AD}\x{200B}\x{200E}\x{200F}\x{202A}-\x{202E}])"_s);
    return QString(windowTitle).replace(dashes, u" - "_s).remove(marks).simplified();
}

QString withoutBrowserName(const QString& title)
{
    // "Gmail and 3 more pages - Personal - Microsoft Edge"
    static const QRegularExpression edgeSuffix(
        uR"((?:(?: [^\s\p{Lu}]\S*)+ \d+ [^-|\d]+)? - [^-]+(?: -|:) Microsoft Edge$)"_s);
    // "Gmail - Google Chrome (Incognito)". In Catalan, the name follows a colon.
    static const QRegularExpression otherSuffix(
        uR"((?: - [^-]*|: )(?:Firefox|LibreWolf|Waterfox|Google Chrome|Chromium|Brave|Vivaldi|Opera)[^-]*$)"_s);
    return QString(title).remove(edgeSuffix).remove(otherSuffix);
}

std::optional<ApplicationKind> kindOfTitle(const QString& title)
{
    static const auto known = [] {
        QList<std::pair<QRegularExpression, ApplicationKind>> known;
        for (const auto& [kind, titles] : knownPages)
            known.emplaceBack(QRegularExpression::anchoredPattern(titles), kind);
        return known;
    }();
    const auto page = std::ranges::find_if(known, [&](const auto& page) { return title.contains(page.first); });
    return page == known.end() ? std::nullopt : std::optional(page->second);
}

bool isBrowserNamed(QStringView browser, const Application& application)
{
    return application.nativeIdentifier.contains(browser, Qt::CaseInsensitive);
}
} // namespace

bool isBrowser(const Application& application)
{
    return std::ranges::any_of(browsers, [&](QStringView browser) { return isBrowserNamed(browser, application); }) ||
           categoriesOfProgram(application.nativeIdentifier).contains(u"WebBrowser");
}

ApplicationKind kindOfPage(const Application& application, const QString& windowTitle)
{
    const QString title = plainTitle(windowTitle);
    // People read their email in this window, and write it in others: "Write: Lunch - Thunderbird", "Lunch".
    static const QRegularExpression mailbox(u"(?:Mozilla Thunderbird| - Evolution)$"_s);
    if (!isBrowser(application))
        return application.kind == mail && title.contains(mailbox) ? other : application.kind;
    const QString page = withoutBrowserName(title);
    // In "WhatsApp — Work — Mozilla Firefox", "Work" is the user's profile. The titles of some encyclopedias look the
    // same.
    static const QRegularExpression profile(uR"( — (?!Wi[ck]|Вик|Вік)[^—]+(?= — [^—]*Firefox[^—]*$))"_s);
    QStringList titles{page, withoutBrowserName(plainTitle(QString(windowTitle).remove(profile)))};
    // Only installed web apps have a title without the browser's name: "WhatsApp Web - (1) WhatsApp".
    if (page == title && !isBrowserNamed(u"epiphany", application))
        titles << title.section(u" - "_s, 0, 0) << title.section(u" - "_s, 1);
    for (const QString& known : titles) {
        if (const auto kind = kindOfTitle(known))
            return *kind;
    }
    // Google Chrome adds "Google" to the name of the page.
    const QString site = page.section(u" - "_s, -1);
    const auto isPasswordPage = [&](QStringView name) {
        return site.contains(name, Qt::CaseInsensitive) && (site.size() == name.size() || site.contains(u"Google"));
    };
    return std::ranges::any_of(passwordPages, isPasswordPage) ? passwords : application.kind;
}

QString pageName(QString windowTitle)
{
    static const QRegularExpression others(uR"([^\p{L}\d]+|(?<![\p{L}\d])\d+)"_s,
                                           QRegularExpression::UseUnicodePropertiesOption);
    return windowTitle.remove(others);
}
