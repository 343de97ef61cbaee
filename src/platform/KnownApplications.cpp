/*
 * Turns a window class into an `Application` with a name, an identifier, a kind and the keys that
 * paste there. The table of known applications comes first. Only for a class that it lacks do the
 * desktop's categories decide, then the rules about words in the class, and `other` if nothing
 * fits. All these tables are searched from top to bottom and the first match wins, so the order of
 * rows matters. The paste keys are chosen last, because they depend on the kind.
 */
#include "platform/KnownApplications.h"

#include "platform/ProgramCategories.h"

#include <algorithm>

namespace {
struct KnownApplication
{
    QStringView windowClass; ///< or its first words: "gnome-terminal" also matches "Gnome-terminal-server"
    // A class that equals this also matches, so an `Application` that got its identifier from here
    // can be looked up again.
    QStringView identifier;
    QStringView name;
    ApplicationKind kind;
    bool isTextEditor = false; ///< not of the kind `editor`, because it doesn't copy the line if nothing is selected
};

using enum ApplicationKind;

// Rows with the same identifier must agree in `kind` and `isTextEditor`, because a lookup by
// identifier only reaches the first of them. "uxterm" gets the identifier
// "net.invisible-island.xterm", which then leads to the row of "xterm".
constexpr KnownApplication knownApplications[] = {
    {u"thunderbird", u"org.mozilla.thunderbird", u"Thunderbird", mail},
    {u"betterbird", u"eu.betterbird.Betterbird", u"Betterbird", mail},
    {u"evolution", u"org.gnome.Evolution", u"Evolution", mail},
    {u"geary", u"org.gnome.Geary", u"Geary", mail},
    {u"kmail", u"org.kde.kmail2", u"KMail", mail},
    {u"claws-mail", u"org.claws_mail.Claws-Mail", u"Claws Mail", mail},
    {u"sylpheed", u"net.sylpheed.Sylpheed", u"Sylpheed", mail},
    {u"outlook", u"com.microsoft.Outlook", u"Outlook", mail},

    {u"telegramdesktop", u"org.telegram.desktop", u"Telegram", message},
    {u"signal", u"org.whispersystems.signal-desktop", u"Signal", message},
    {u"whatsapp", u"net.whatsapp.WhatsApp", u"WhatsApp", message},
    {u"discord", u"com.hnc.Discord", u"Discord", message},
    {u"element", u"im.riot.app", u"Element", message},
    {u"fractal", u"org.gnome.Fractal", u"Fractal", message},
    {u"pidgin", u"im.pidgin.Pidgin", u"Pidgin", message},
    {u"dino", u"im.dino.Dino", u"Dino", message},
    {u"slack", u"com.tinyspeck.slackmacgap", u"Slack", slack},

    {u"xterm", u"net.invisible-island.xterm", u"XTerm", terminal},
    {u"uxterm", u"net.invisible-island.xterm", u"UXTerm", terminal},
    {u"koi8rxterm", u"net.invisible-island.xterm", u"XTerm", terminal},
    {u"urxvt", u"net.schmorp.urxvt", u"URxvt", terminal},
    {u"gnome-terminal", u"org.gnome.Terminal", u"Terminal", terminal},
    {u"kgx", u"org.gnome.Console", u"Console", terminal},
    {u"xfce4-terminal", u"org.xfce.terminal", u"Xfce Terminal", terminal},
    {u"mate-terminal", u"org.mate.terminal", u"MATE Terminal", terminal},
    {u"lxterminal", u"org.lxde.lxterminal", u"LXTerminal", terminal},
    {u"qterminal", u"org.lxqt.qterminal", u"QTerminal", terminal},
    {u"konsole", u"org.kde.konsole", u"Konsole", terminal},
    {u"terminator", u"net.tenshu.Terminator", u"Terminator", terminal},
    {u"tilix", u"com.gexperts.Tilix", u"Tilix", terminal},
    {u"alacritty", u"org.alacritty", u"Alacritty", terminal},
    {u"kitty", u"net.kovidgoyal.kitty", u"kitty", terminal},
    {u"ghostty", u"com.mitchellh.ghostty", u"Ghostty", terminal},
    {u"org.wezfurlong.wezterm", u"com.github.wez.wezterm", u"WezTerm", terminal},

    {u"codium", u"com.vscodium", u"VSCodium", editor},
    {u"vscodium", u"com.vscodium", u"VSCodium", editor},
    {u"code", u"com.microsoft.VSCode", u"Visual Studio Code", editor},
    {u"cursor", u"com.todesktop.230313mzl4w4u92", u"Cursor", editor},
    {u"windsurf", u"com.exafunction.windsurf", u"Windsurf", editor},
    {u"zed", u"dev.zed.Zed", u"Zed", editor},
    {u"sublime_text", u"com.sublimetext.4", u"Sublime Text", editor},
    {u"jetbrains-idea", u"com.jetbrains.intellij", u"IntelliJ IDEA", editor},
    {u"jetbrains-pycharm", u"com.jetbrains.pycharm", u"PyCharm", editor},
    {u"jetbrains-webstorm", u"com.jetbrains.WebStorm", u"WebStorm", editor},
    {u"jetbrains-phpstorm", u"com.jetbrains.PhpStorm", u"PhpStorm", editor},
    {u"jetbrains-clion", u"com.jetbrains.CLion", u"CLion", editor},
    {u"jetbrains-goland", u"com.jetbrains.goland", u"GoLand", editor},
    {u"jetbrains-rider", u"com.jetbrains.rider", u"Rider", editor},
    {u"jetbrains-rubymine", u"com.jetbrains.rubymine", u"RubyMine", editor},
    {u"jetbrains-datagrip", u"com.jetbrains.datagrip", u"DataGrip", editor},
    {u"jetbrains-studio", u"com.google.android.studio", u"Android Studio", editor},
    {u"emacs", u"org.gnu.Emacs", u"Emacs", editor},
    {u"gvim", u"org.vim.gvim", u"GVim", editor},
    {u"neovide", u"com.neovide.neovide", u"Neovide", editor},
    {u"kate", u"org.kde.kate", u"Kate", editor},
    {u"kwrite", u"org.kde.kwrite", u"KWrite", editor},
    {u"kdevelop", u"org.kde.kdevelop", u"KDevelop", editor},
    {u"qtcreator", u"org.qt-project.qtcreator", u"Qt Creator", editor},
    {u"gnome-builder", u"org.gnome.Builder", u"Builder", editor},
    {u"geany", u"org.geany.Geany", u"Geany", editor},
    {u"eclipse", u"org.eclipse.platform.ide", u"Eclipse", editor},
    // The desktop doesn't list these as editors, but only as programs for development.
    {u"bluefish", u"bluefish", u"Bluefish", editor},
    {u"idle", u"idle", u"IDLE", editor},
    {u"mu", u"mu", u"Mu", editor},

    {u"obsidian", u"md.obsidian", u"Obsidian", notes},
    {u"notion", u"notion.id", u"Notion", notes},
    {u"joplin", u"net.cozic.joplin-desktop", u"Joplin", notes},
    {u"logseq", u"com.electron.logseq", u"Logseq", notes},
    {u"gnote", u"org.gnome.Gnote", u"Gnote", notes},
    {u"zettlr", u"com.zettlr.app", u"Zettlr", notes},
    {u"xournalpp", u"com.github.xournalpp.xournalpp", u"Xournal++", notes},

    {u"keepassxc", u"org.keepassxc.KeePassXC", u"KeePassXC", passwords},
    {u"seahorse", u"org.gnome.seahorse.Application", u"Passwords and Keys", passwords},
    {u"bitwarden", u"com.bitwarden.desktop", u"Bitwarden", passwords},
    {u"1password", u"com.1password.1password", u"1Password", passwords},

    {u"gnome-text-editor", u"org.gnome.TextEditor", u"Text Editor", other, true},
    {u"gedit", u"org.gnome.gedit", u"gedit", other, true},
    {u"mousepad", u"org.xfce.mousepad", u"Mousepad", other, true},
    {u"featherpad", u"featherpad", u"FeatherPad", other, true},
    {u"libreoffice-writer", u"libreoffice-writer", u"LibreOffice Writer", other, true},
    {u"libreoffice-calc", u"libreoffice-calc", u"LibreOffice Calc", other},
    {u"libreoffice-impress", u"libreoffice-impress", u"LibreOffice Impress", other},

    {u"gnome-control-center", u"org.gnome.Settings", u"Settings", other},
    {u"kcmshell", u"systemsettings", u"System Settings", other},

    {u"firefox", u"org.mozilla.firefox", u"Firefox", other},
    {u"google-chrome", u"com.google.Chrome", u"Google Chrome", other},
};

/// What the desktop's categories say about other applications. The first one that an application has applies.
constexpr struct
{
    QStringView category;
    ApplicationKind kind;
} categories[] = {
    {u"InstantMessaging", message},  {u"IRCClient", message}, {u"Chat", message}, {u"Email", mail},
    {u"TerminalEmulator", terminal}, {u"IDE", editor},
};

// Not a row of `categories`, because it doesn't make a program an `editor` by itself. `kindOf`
// wants "Development" too, while `hasSingleText` is content with this one.
constexpr QStringView textEditor = u"TextEditor";

/// Recognizes applications that have no such category by their window class.
struct Rule
{
    ApplicationKind kind;
    // Compared with the whole class and with the last part of a desktop file's name, so a short
    // name such as "st" doesn't match "steam". Must be lower case, like `parts`, because the class
    // is converted to lower case and then compared exactly.
    std::initializer_list<QStringView> names;
    // Searched for anywhere in the whole class, so a short or common word here would catch
    // unrelated programs.
    std::initializer_list<QStringView> parts;
};

/// The first rule that matches applies.
const Rule rules[] = {
    {passwords,
     {u"secrets", u"revelation", u"padloc", u"kleopatra", u"gksu", u"kdesu", u"nm-connection-editor", u"nm-applet",
      u"kded5", u"kded6", u"kiod5", u"kiod6"}, // KDE's services only have windows that ask for passwords
     {u"password",      u"keepass",      u"kwallet",  u"seahorse", u"bitwarden",   u"enpass",      u"lastpass",
      u"dashlane",      u"nordpass",     u"qtpass",   u"pwsafe",   u"proton pass", u"proton-pass", u"buttercup",
      u"authenticator", u"gcr-prompter", u"pinentry", u"askpass",  u"polkit",      u"policykit",   u"ksecret"}},
    {mail, {u"spark"}, {u"mail", u"outlook"}},
    {message, {}, {u"messages", u"whatsapp", u"telegram", u"signal"}},
    {slack, {}, {u"slack"}},
    {terminal, {u"hyper", u"st", u"st-256color", u"tabby", u"contour", u"rio"}, {u"terminal", u"iterm", u"warp"}},
    {editor,
     {u"atom", u"vim", u"neovim", u"nova"},
     {u"intellij", u"pycharm", u"webstorm", u"phpstorm", u"clion", u"goland", u"rubymine", u"datagrip", u"vscode",
      u"sublime", u"jetbrains", u"android-studio"}},
    {notes, {u"bear", u"evernote", u"onenote", u"craft", u"ulysses"}, {u"notes", u"notion", u"obsidian"}},
};

/// On Wayland, most windows have the name of a desktop file instead, such as "org.gnome.Geary" for "geary". Returns the
/// last part of that name. Window classes don't have that many dots.
QString programOf(const QString& windowClass)
{
    // Two dots are needed: "org.gnome.Geary" becomes "Geary", but "org.alacritty" stays whole and
    // is found by its identifier.
    return windowClass.count(u'.') > 1 ? windowClass.section(u'.', -1) : windowClass;
}

// Works out the kind of an application that `find` doesn't know. What the desktop says about the
// program takes precedence over words in its class.
ApplicationKind kindOf(const QString& windowClass)
{
    const QStringList listed = categoriesOfProgram(windowClass);
    // The order of this table decides, not that of the program's own list: a program with both
    // "TerminalEmulator" and "Chat" is a `message` application.
    for (const auto& [category, kind] : categories) {
        if (listed.contains(category))
            return kind;
    }
    // "Development" also covers tools in which nobody writes code, so a second category must
    // confirm it.
    if (listed.contains(u"Development") && (listed.contains(textEditor) || listed.contains(u"Database")))
        return editor;
    // The first entry must be the whole class, because `parts` are searched only there.
    // "org.gnome.Secrets" gives "org.gnome.secrets" and "secrets", and the second one makes it
    // `passwords`.
    const QStringList names{windowClass.toLower(), programOf(windowClass).toLower()};
    // If words of several rules occur, the earlier rule wins: "mail-notes" is `mail`, not `notes`.
    // That's why a new rule's position matters as much as its words.
    const auto rule = std::ranges::find_if(rules, [&](const Rule& rule) {
        return std::ranges::any_of(rule.names, [&](QStringView name) { return names.contains(name); }) ||
               std::ranges::any_of(rule.parts, [&](QStringView part) { return names.first().contains(part); });
    });
    return rule == std::end(rules) ? other : rule->kind;
}

// Finds the row for a window class, a desktop file's name or an identifier, or returns null. The
// pointer leads into the constant table, so it stays valid and nobody has to delete it.
const KnownApplication* find(const QString& windowClass)
{
    // Both forms are needed: "com.visualstudio.code" matches "code" by its last part, while
    // "org.wezfurlong.wezterm" is in the table as a whole.
    const QString names[] = {windowClass, programOf(windowClass)};
    const auto known = std::ranges::find_if(knownApplications, [&](const KnownApplication& application) {
        const qsizetype length = application.windowClass.size();
        // Identifiers have to match completely. "com.tinyspeck.slackmacgap" is found only this
        // way, because a letter follows "slack" in its last part.
        return windowClass.compare(application.identifier, Qt::CaseInsensitive) == 0 ||
               std::ranges::any_of(names, [&](const QString& name) {
                   // The next character mustn't be a letter: "code" matches "Code" and "code-oss",
                   // but not "codeblocks". The length is compared first, so that `name[length]` is
                   // never read past the end.
                   return name.startsWith(application.windowClass, Qt::CaseInsensitive) &&
                          (name.size() == length || !name[length].isLetter());
               });
    });
    return known == std::end(knownApplications) ? nullptr : known;
}

// Chooses the keys by the kind and by parts of the class, because Emacs and Vim have the kind
// `editor` but don't paste with Ctrl+V by default.
PasteKeys pasteKeysOf(const QString& windowClass, ApplicationKind kind)
{
    const auto hasPart = [&](QStringView part) { return windowClass.contains(part, Qt::CaseInsensitive); };
    // In a terminal, Ctrl+V usually goes to the program that runs there, and in Emacs it scrolls.
    // This check comes first, so a terminal with "vim" in its class still gets Shift+Insert.
    if (kind == terminal || hasPart(u"emacs"))
        return PasteKeys::shiftInsert;
    // In Vim's normal mode, Ctrl+V starts a block selection. "neovide" needs its own check because
    // it doesn't contain "vim".
    return hasPart(u"vim") || hasPart(u"neovide") ? PasteKeys::none : PasteKeys::controlV;
}
} // namespace

Application applicationOfClass(const QString& windowClass)
{
    // These values are for an unknown application. `nativeIdentifier` keeps the class even for a
    // known one: "Gnome-terminal-server" gets the name "Terminal" and the identifier
    // "org.gnome.Terminal", but its class remains available here.
    Application application{
        .name = programOf(windowClass), .bundleIdentifier = windowClass, .nativeIdentifier = windowClass};
    if (const KnownApplication* const known = find(windowClass)) {
        application.name = known->name.toString();
        application.bundleIdentifier = known->identifier.toString();
        application.kind = known->kind;
    } else {
        // Only asked without a row in the table, so a known application that is `other` there
        // stays so, whatever its categories are.
        application.kind = kindOf(windowClass);
    }
    // Needs the final `kind`, so it has to come after both branches. It gets the original class,
    // not the identifier from the table.
    application.pasteKeys = pasteKeysOf(windowClass, application.kind);
    return application;
}

bool isSettings(const Application& application)
{
    // The table's rows for settings don't decide this, only the desktop's categories. For a known
    // application, they're looked up by the table's identifier, otherwise by the window class.
    return categoriesOfProgram(application.bundleIdentifier).contains(u"Settings");
}

bool hasSingleText(const Application& application)
{
    // The identifier is either one from the table or the unchanged class, and `find` accepts both.
    const KnownApplication* const known = find(application.bundleIdentifier);
    // Editors and email programs always count. Otherwise, a row in the table has the last word:
    // LibreOffice Calc doesn't count, even if the desktop lists it as a text editor. Categories
    // are only read for applications without a row.
    return application.kind == editor || application.kind == mail ||
           (known ? known->isTextEditor : categoriesOfProgram(application.bundleIdentifier).contains(textEditor));
}
