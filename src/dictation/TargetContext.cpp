#include "dictation/TargetContext.h"

#include "config/Settings.h"
#include "platform/Workspace.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Tells applications that nobody knows by name, from words in their names and identifiers.
struct Rule
{
    ApplicationKind kind;
    std::initializer_list<QStringView> names;
    std::initializer_list<QStringView> partsOfNames;
    std::initializer_list<QStringView> partsOfIdentifiers;
};

/// The first that holds decides.
const Rule rules[] = {
    {ApplicationKind::mail, {u"mail", u"outlook", u"spark"}, {}, {u"mail", u"outlook"}},
    {ApplicationKind::message,
     {u"messages", u"whatsapp", u"telegram", u"signal", u"discord"},
     {},
     {u"messages", u"whatsapp", u"telegram", u"signal"}},
    {ApplicationKind::slack, {u"slack"}, {}, {u"slack"}},
    {ApplicationKind::terminal,
     {u"terminal", u"iterm2", u"iterm", u"warp", u"hyper", u"alacritty", u"kitty", u"ghostty"},
     {},
     {u"terminal", u"iterm", u"warp"}},
    {ApplicationKind::editor,
     {u"xcode", u"visual studio code", u"code", u"sublime text", u"atom", u"vim", u"neovim", u"emacs", u"textmate",
      u"bbedit", u"nova", u"jetbrains", u"cursor", u"zed", u"windsurf"},
     {u"intellij", u"pycharm", u"webstorm", u"phpstorm", u"rider", u"clion", u"goland", u"rubymine", u"android studio",
      u"datagrip", u"appcode", u"fleet"},
     {u"xcode", u"vscode", u"sublime", u"jetbrains", u"android-studio", u"google.android.studio"}},
    {ApplicationKind::notes,
     {u"notes", u"notion", u"obsidian", u"bear", u"evernote", u"onenote", u"craft", u"ulysses", u"ia writer",
      u"apple notes"},
     {},
     {u"notes", u"notion", u"obsidian", u"bear"}},
};

ApplicationKind kindOf(const Application& application)
{
    if (application.kind != ApplicationKind::other)
        return application.kind;
    const QString name = application.name.toLower();
    const QString identifier = application.bundleIdentifier.toLower();
    const auto holds = [&](const Rule& rule) {
        const auto isIn = [](const QString& text) { return [&text](QStringView part) { return text.contains(part); }; };
        return std::ranges::find(rule.names, name) != rule.names.end() ||
               std::ranges::any_of(rule.partsOfNames, isIn(name)) ||
               std::ranges::any_of(rule.partsOfIdentifiers, isIn(identifier));
    };
    const auto rule = std::ranges::find_if(rules, holds);
    return rule == std::end(rules) ? ApplicationKind::other : rule->kind;
}

TextFormat formatFor(ApplicationKind kind)
{
    constexpr TextFormat::Kind formats[] = {TextFormat::defaultFormat, TextFormat::email,    TextFormat::message,
                                            TextFormat::slack,         TextFormat::terminal, TextFormat::code,
                                            TextFormat::notes};
    return formats[int(kind)];
}

FormalityLevel formality(int stored)
{
    return stored == 0 ? FormalityLevel::casual : stored == 2 ? FormalityLevel::formal : FormalityLevel::automatic;
}
} // namespace

FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text,
                                          const std::optional<QString>& selection)
{
    const Settings& settings = Settings::shared();
    FormattingContext context;
    if (target) {
        context.appName = target->name.toLower();
        context.appType = formatFor(kindOf(*target));
        context.fileName = editedFile(Workspace::shared().windowTitle(*target), target->bundleIdentifier);
        context.programmingLanguage = programmingLanguageFrom(context.fileName.section(u'.', -1));
    }
    context.formalityLevel = formality(settings.formalityLevel());
    context.userPreferences = {{u"formalStyle"_s, settings.formalStyle()}};
    context.selectedCode = selection;
    context.toneStyle = toneStyleFrom(settings.toneStyle()).value_or(ToneStyle::automatic);
    context.detectedInputLanguage =
        settings.useEnglishSpeechRecognition() ? u"English"_s : FormattingContext::detectLanguage(text);
    return context;
}

bool isIDEApp(const std::optional<Application>& application)
{
    return application && kindOf(*application) == ApplicationKind::editor;
}

QString editedFile(const QString& windowTitle, const QString& bundleIdentifier)
{
    static const QRegularExpression jetBrains(
        u"jetbrains|android-studio|intellij|pycharm|webstorm|clion|goland|rider|rubymine|phpstorm|datagrip|appcode"_s);
    static const QRegularExpression longDash(u"[—–]"_s);
    static const QRegularExpression remark(uR"(\s*[\[(].*)"_s);

    QStringList parts = windowTitle.split(longDash);
    // JetBrains' editors name the project first.
    const bool isSecond = parts.size() > 1 && bundleIdentifier.contains(jetBrains);
    if (parts.size() == 1)
        parts = windowTitle.split(u" - "_s);
    const QString file = parts[isSecond ? 1 : 0].remove(remark).remove(u'●').trimmed();

    static const QRegularExpression named(uR"(\.[^ .]{1,10}$)"_s);
    return file.contains(named) ? file : QString();
}
