#include "dictation/TargetContext.h"

#include "base/EnumTable.h"
#include "config/Settings.h"
#include "platform/KnownApplications.h"
#include "platform/KnownPages.h"
#include "platform/ProgramCategories.h"
#include "platform/TerminalPrograms.h"
#include "platform/Workspace.h"

#include <QRegularExpression>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {
TextFormat formatFor(ApplicationKind kind)
{
    constexpr auto formats = enumTable<ApplicationKind, TextFormat::Kind>({
        {ApplicationKind::other, TextFormat::defaultFormat},
        {ApplicationKind::mail, TextFormat::email},
        {ApplicationKind::message, TextFormat::message},
        {ApplicationKind::slack, TextFormat::slack},
        {ApplicationKind::terminal, TextFormat::terminal},
        {ApplicationKind::editor, TextFormat::code},
        {ApplicationKind::notes, TextFormat::notes},
        {ApplicationKind::passwords, TextFormat::defaultFormat},
    });
    return formats[int(kind)];
}

/// Whether the file is for notes or letters, which people also write in code editors.
bool isPlainText(const QString& fileName)
{
    static const QRegularExpression endings(uR"(\.(?:txt|text|org|rst|adoc|asciidoc)$)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    return fileName.contains(endings) && fileName != u"CMakeLists.txt";
}

/// Whether a program for notes and other plain text shows a file with code, such as `main.py`.
bool hasCodeFile(const Application& textEditor, ProgrammingLanguage language)
{
    using enum ProgrammingLanguage;
    return textEditor.kind == ApplicationKind::other && hasSingleText(textEditor) && language != unknown &&
           language != markdown && language != html; // word processors open web pages, too
}

FormalityLevel formality(int stored)
{
    return stored == 0 ? FormalityLevel::casual : stored == 2 ? FormalityLevel::formal : FormalityLevel::automatic;
}

/// What the model may treat the words as, besides text, if no route matches. Spoken words are always text, unless
/// they're about the selected text: a question in a terminal, or a request to change what Quorin can't read.
QList<ReplyKeyword> replyKeywords(const Transcript& transcript)
{
    if (transcript.purpose != Transcript::Purpose::unknown)
        return {};
    const bool isTyped = transcript.source == Transcript::Source::typed;
    const bool isForTerminal = transcript.isForTerminal();
    QList<ReplyKeyword> words;
    if ((isTyped || isForTerminal) && !transcript.selection.isBlank())
        words << ReplyKeyword::question;
    if (isTyped && !isForTerminal && !transcript.selection.isBlank())
        words << ReplyKeyword::text;
    if (!isTyped && !isForTerminal && transcript.selection.isUnread)
        words << ReplyKeyword::change;
    // As long as actions are off, "Tell Tom that I'll be late" is part of the email in an email app, and "Delete all
    // old mails" is code in an editor.
    const ApplicationKind kind = kindOfTarget(transcript.target);
    const bool mayBeRequest = kind == ApplicationKind::other || kind == ApplicationKind::notes;
    if (isTyped && (Settings::shared().automationEnabled() || mayBeRequest))
        words << ReplyKeyword::action;
    if (isTyped && mayBeRequest && transcript.selection.isBlank())
        words << ReplyKeyword::request;
    return words;
}
} // namespace

FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text)
{
    const Settings& settings = Settings::shared();
    FormattingContext context;
    if (target) {
        context.appName = target->name.toLower();
        context.appType = formatFor(kindOfTarget(target));
        context.fileName = editedFile(Workspace::shared().windowTitle(*target), target->bundleIdentifier);
        const bool isTerminal = target->kind == ApplicationKind::terminal;
        const std::optional<QString> fileInTerminal = isTerminal ? fileInTextEditor(*target) : std::nullopt;
        if (fileInTerminal) {
            context.appType = TextFormat::code;
            context.fileName = editedFile(*fileInTerminal, {});
        }
        context.programmingLanguage = programmingLanguageFrom(context.fileName.section(u'.', -1));
        if (categoriesOfProgram(target->nativeIdentifier).contains(u"Database"))
            context.programmingLanguage = ProgrammingLanguage::sql;
        // KWrite and editors in a terminal are for notes, too, so only a file name shows that it's code.
        const bool isNote =
            context.fileName.isEmpty() && (fileInTerminal || target->bundleIdentifier == "org.kde.kwrite"_L1);
        if (context.appType.kind == TextFormat::code && (isNote || isPlainText(context.fileName)))
            context.appType = TextFormat::defaultFormat;
        else if (hasCodeFile(*target, context.programmingLanguage))
            context.appType = TextFormat::code;
    }
    context.background = Background::personal;
    context.formalityLevel = formality(settings.formalityLevel());
    context.userPreferences = {{u"formalStyle"_s, settings.formalStyle()}};
    context.toneStyle = toneStyleFrom(settings.toneStyle()).value_or(ToneStyle::automatic);
    context.detectedInputLanguage = FormattingContext::detectLanguage(text);
    return context;
}

FormattingContext createFormattingContext(const Transcript& transcript)
{
    FormattingContext context = createFormattingContext(transcript.target, transcript.text);
    context.selectedCode = transcript.selection.text;
    context.replyKeywords = replyKeywords(transcript);
    // With this setting, the speech recognizer always writes English words.
    if (transcript.source == Transcript::Source::spoken && Settings::shared().useEnglishSpeechRecognition())
        context.detectedInputLanguage = u"English"_s;
    return context;
}

ApplicationKind kindOfTarget(const std::optional<Application>& target)
{
    return target ? kindOfPage(*target, Workspace::shared().windowTitle(*target)) : ApplicationKind::other;
}

bool isCode(const FormattingContext& context)
{
    return context.appType.kind == TextFormat::terminal ||
           (context.appType.kind == TextFormat::code && context.programmingLanguage != ProgrammingLanguage::markdown);
}

bool isCode(const std::optional<Application>& target)
{
    return isCode(createFormattingContext(target, {}));
}

bool isOwnWindow(const std::optional<Application>& target)
{
    return target && QWidget::find(target->window);
}

bool isIDEApp(const std::optional<Application>& application)
{
    return application && application->kind == ApplicationKind::editor;
}

QString editedFile(const QString& windowTitle, const QString& bundleIdentifier)
{
    static const QRegularExpression jetBrains(
        u"jetbrains|android-studio|intellij|pycharm|webstorm|clion|goland|rider|rubymine|phpstorm|datagrip|appcode"_s);
    static const QRegularExpression dashes(u"[—–]"_s);
    static const QRegularExpression remark(uR"(\s*[\[(].*)"_s);
    static const QRegularExpression unsaved(uR"(^[\s●•*]+|[\s●•*+]+$)"_s);

    QStringList parts = windowTitle.split(dashes);
    // JetBrains editors show the project's name first.
    const bool isSecond = parts.size() > 1 && bundleIdentifier.contains(jetBrains);
    if (parts.size() == 1)
        parts = windowTitle.split(u" - "_s);
    const QString file = parts[isSecond ? 1 : 0].remove(remark).remove(unsaved);

    static const QRegularExpression named(uR"(\.[^ .]{1,10}$)"_s);
    return file.contains(named) ? file : QString();
}
