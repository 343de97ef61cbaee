/*
 * Takes a mobile app from the request to its files. The plan puts manifests first, then models,
 * services, and screens. A file comes from a fixed text, from a skeleton that a model completes,
 * or from prompts alone. Replies go through accept, which rejects them or runs the repair passes,
 * while remark puts into words what is wrong with the code. When there are errors, repair tries
 * rules before it turns to a model. Some steps rely on small functions, such as rejectionReason
 * and fixWithRules, that have no effect in the form given here.
 */
#include "generators/mobile/MobileStack.h"

#include "base/Error.h"
#include "base/Log.h"
#include "codegen/files/PromptBuilder.h"
#include "codegen/files/replies/CodeParser.h"
#include "codegen/names/AppIdentifier.h"
#include "generators/mobile/CodeOutline.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileDesignPrompts.h"
#include "generators/StandardReadme.h"
#include "generators/UsedFiles.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;

// One list of taken names serves all frameworks, so FlatList is taken even in an app that doesn't
// use React Native.
StackTraits MobileStack::traits() const
{
    const QString name = displayName(request().mobileFramework).toString();
    return {
        .name = name,
        .configuration = name,
        .codePatterns = {u"@"_s},
        .changesManifests = true,
        .compilesAll = true,
        .planning = Planning::mobileApp,
        .takenNames =
            u"ActivityIndicator App AppService FlatList Image List NavigationContainer React Records SafeAreaProvider "
            u"SafeAreaView Screens ScrollView Stack StyleSheet Switch Tab Tabs Text TextInput TouchableOpacity View"_s
                .split(u' ')};
}

Task<ToolCheck> MobileStack::checkTools(std::stop_token stop)
{
    // The identifier goes into build scripts and paths.
    if (const QString bundleId = request().bundleId; !bundleId.isEmpty() && !AppIdentifier::isBundleId(bundleId))
        throw Error(qtTrId("generators.mobile.badBundleId").arg(bundleId));
    // Comes after the check, so a bad identifier is reported without a search for tools. An empty
    // one passes.
    co_return co_await findTools(stop);
}

Task<Scaffold> MobileStack::scaffold(QString folder, std::stop_token)
{
    // Files that are unchanged since an earlier run don't have to be kept, and a second copy of a
    // resource would break the build.
    QStringList unchanged;
    for (const auto& [path, text] : m_projectFiles.asKeyValueRange()) {
        QFile file(QDir(folder).filePath(path));
        // Whitespace at both ends is ignored. A file that doesn't exist or can't be opened isn't
        // listed.
        if (file.open(QIODevice::ReadOnly) && file.readAll().trimmed() == text.toUtf8().trimmed())
            unchanged << path;
    }
    co_return Scaffold{folder, unchanged};
}

QString MobileStack::prompt(Topic topic) const
{
    if (topic == Topic::requirements)
        return PromptBuilder::buildRequirementsExpansionPrompt(request());
    if (topic == Topic::dataModel)
        return MobileDesignPrompts::getDataModelDesignPrompt(design());
    if (topic == Topic::screens)
        return MobileDesignPrompts::getScreenDesignPrompt(design());
    // A design with screens needs no suggested paths, because the plan is derived from the
    // screens. The result is then empty, as for topics that have no prompt here.
    if (topic == Topic::fileList && design().screens.isEmpty())
        return MobileDesignPrompts::getFileListPrompt(design(), sourceFolder(), m_versions.framework);
    return {};
}

QList<PlannedFile> MobileStack::plan(const QStringList& suggestedPaths) const
{
    using enum FileRole;
    QList<PlannedFile> files;
    for (const QString& path : m_projectFiles.keys())
        files << PlannedFile{path, manifest};
    files << (design().screens.isEmpty() ? planFromPaths(suggestedPaths) : planFromScreens());
    QList<PlannedFile> ordered;
    QSet<QString> paths;
    // Sorts by role and drops repeated paths. Models precede services and screens because a prompt
    // can describe just those files that already have a text. If a path occurs both as a manifest
    // and as another role, the manifest stays, as its turn comes first. A role that isn't listed
    // here, such as readme, doesn't get into the plan.
    for (const FileRole role : {manifest, model, service, screen, other, route, entry}) {
        for (const PlannedFile& file : files) {
            if (file.role == role && !paths.contains(file.path)) {
                paths << file.path;
                ordered << file;
            }
        }
    }
    if (!design().screens.isEmpty())
        logLine(u"📱 [CodeGen] Built file list from %1 screens and %2 entities"_s.arg(design().screens.size())
                    .arg(design().entities.size()));
    return ordered;
}

FileSource MobileStack::source(const PlannedFile& file, const ProjectPart& part) const
{
    if (file.role == FileRole::readme) {
        QStringList paths;
        for (const QString& path : part.texts.keys())
            paths << QDir(request().outputPath).relativeFilePath(part.fullPath(path));
        // This is "." for the output folder itself, while the instructions expect an empty text in
        // that case.
        const QString folder = QDir(request().outputPath).relativeFilePath(part.folder);
        const QString start =
            MobileDesignPrompts::getStartInstructions(design(), folder == u"." ? QString() : folder, m_versions);
        return Ladder{{MobileDesignPrompts::getReadmePrompt(design(), paths, start)}, standardReadme(design(), start)};
    }
    const std::optional<QString> text = fromTemplate(file);
    if (text && MobileCompletion::getLLMPlaceholderType(*text) == LLMPlaceholderType::none)
        return FixedText{*text};
    const MobileInterfaces written = interfaces(file, part);
    if (!text) {
        const QString declarations =
            QStringList{written.models, written.service, written.screens}.join(u'\n').trimmed();
        return Ladder{MobileFilePrompts::ladder(design(), file, part.plan, m_versions, declarations)};
    }
    // Null unless the file is a designed screen. The skeleton is then treated as a service, whose
    // prompt needs no screen.
    const ScreenDefinition* screen = screenOf(file);
    logLine(u"📋 [CodeGen] Template with placeholder (%1) for: %2"_s.arg(
        screen ? u"buildMethod"_s : u"serviceMethods"_s, file.path));
    const QString prompt = MobileCompletion::buildPlaceholderCompletionPrompt(
        design(), *text, screen ? withCodeNames(*screen) : ScreenDefinition(), written);
    // The model returns the whole file, with its own imports and state.
    return Skeleton{*text,
                    {{.marker = *text, .prompt = prompt, .defaultCode = MobileCompletion::withoutMarkers(*text)}}};
}

// Returns the text to keep, or nothing if the reply is rejected. `before` must still have its
// marker, which tells a service from a screen. A file in a language without a known syntax passes
// unchanged.
std::optional<QString> MobileStack::accept(const PlannedFile& file, QString reply, const QString& before) const
{
    const std::optional<Syntax> syntax = syntaxOf(file);
    if (!syntax)
        return reply;
    const ScannedCode skeleton(before, *syntax);
    // The markers go after the insertion, because the rest of the skeleton may contain some, too.
    reply = MobileCompletion::withoutMarkers(
        MobileCompletion::insertedBuildMethod(skeleton, {reply, *syntax}, request().mobileFramework));
    const ScannedCode code(reply, *syntax);
    // A service that can store all entities may already be complete.
    const bool mayStay = MobileCompletion::getLLMPlaceholderType(before) == LLMPlaceholderType::serviceMethods &&
                         !design().entities.isEmpty();
    // An unchanged skeleton means that the model added nothing, so it's rejected unless it may
    // stay. These checks come before the repair passes, so they judge the code as the model wrote
    // it.
    if ((MobileCompletion::isSameCode(code, skeleton) && !mayStay) || !isThisFile(file, code) ||
        !rejectionReason(file, code).isEmpty())
        return {};
    const QString text = runRepairPasses(repairPasses(), code, {design(), file});
    if (code.imbalance() > 0 && ScannedCode(text, *syntax).imbalance() == 0)
        log(u"🔧 Auto-balanced braces/parentheses in incomplete code"_s);
    return text;
}

// Reports one problem at a time: an unchanged skeleton, a reason for rejection, a screen that
// nothing opens, or a leftover placeholder, in this order. Empty means that there's no complaint.
QString MobileStack::remark(const PlannedFile& file, const QString& code) const
{
    const std::optional<Syntax> syntax = syntaxOf(file);
    if (!syntax)
        return {};
    if (const std::optional<QString> skeleton = fromTemplate(file);
        skeleton && screenOf(file) && MobileCompletion::isSameCode({code, *syntax}, {*skeleton, *syntax}))
        return u"It's the unchanged skeleton. Write the user interface."_s;
    if (const QString reason = rejectionReason(file, {code, *syntax}); !reason.isEmpty())
        return reason;
    if (const QString closed = unopenedScreen(file, code); !closed.isEmpty())
        return u"Nothing opens %1. Give it a button or an item to tap."_s.arg(closed);
    const QString stub = CodeParser::placeholder(code, u"//"_s);
    return stub.isEmpty() ? QString() : u"It contains \"%1\". Write that code, too."_s.arg(stub.simplified());
}

Repair MobileStack::repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const
{
    const std::optional<QString> text = fromTemplate(file);
    if (text && MobileCompletion::getLLMPlaceholderType(*text) == LLMPlaceholderType::none)
        return {.note = u"⏭ Skipping %1 - it was written from a template"_s.arg(file.path)};
    if (const std::optional<QString> fixed = fixWithRules(file, errors, part))
        return {FixedText{repaired(file, *fixed)}};
    Repair byModel = Stack::repair(file, errors, part);
    // std::get throws if the source isn't a Ladder, so Stack::repair has to return one with at
    // least one prompt whenever there's advice. The advice goes into the first prompt alone.
    if (const QString advice = repairAdvice(errors); !advice.isEmpty())
        std::get<Ladder>(*byModel.source).prompts.first() += u"\n\n"_s + advice + u'\n';
    // Only Dart and Swift have passes for brackets. Code from `accept` has been through them, but it may have been
    // edited since.
    if (syntaxOf(file) == Syntax::dart || syntaxOf(file) == Syntax::swift) {
        // Left unset if the passes change nothing, so a value means that there's a different text
        // to try.
        if (const QString fixed = repaired(file, part.text(file.path)); fixed != part.text(file.path))
            byModel.withSyntaxFixes = fixed;
    }
    return byModel;
}

QStringList MobileStack::usedFiles(const PlannedFile& file, const ProjectPart& part) const
{
    return filesUsedBy(file.path, part);
}

QString MobileStack::summary(const PlannedFile& file, const QString& text) const
{
    // A screen is described by its call: screens/HomeScreen.kt gives "HomeScreen()".
    if (file.role == FileRole::screen)
        return QFileInfo(file.path).baseName() + u"()"_s;
    const std::optional<Syntax> syntax = syntaxOf(file);
    return syntax ? codeOutline({text, *syntax}) : QString();
}

QString MobileStack::unopenedScreen(const PlannedFile& file, const QString& code) const
{
    const ScreenDefinition* screen = screenOf(file);
    for (const QString& link : screen ? withCodeNames(*screen).navigatesTo : QStringList()) {
        const QString handler = u"navigateTo"_s + link;
        // A single occurrence is taken for the declaration, so nothing calls the handler. For the
        // link AddHabit, a second navigateToAddHabit counts as the call. If the handler is gone,
        // the screen passes as long as the link's name still occurs, since the code may navigate
        // in another way. The template's text is read unchecked, so a designed screen with links
        // must have one.
        if (templateText(file)->contains(handler) &&
            (code.count(handler) == 1 || !code.contains(link, Qt::CaseInsensitive)))
            return link;
    }
    return {};
}

// Empty lets the code pass. Any other text makes `accept` reject the code, and `remark` reports
// it.
QString MobileStack::rejectionReason(const PlannedFile&, const ScannedCode&) const
{
    return {};
}

// No value sends the repair on to the model, while a text would become the file's new content
// after the repair passes.
std::optional<QString> MobileStack::fixWithRules(const PlannedFile&, const QStringList&, const ProjectPart&) const
{
    return {};
}

QString MobileStack::repairAdvice(const QStringList&) const
{
    return {};
}

// Runs the same passes as `accept`, but without its checks, so it can't reject anything.
QString MobileStack::repaired(const PlannedFile& file, const QString& text) const
{
    const std::optional<Syntax> syntax = syntaxOf(file);
    return syntax ? runRepairPasses(repairPasses(), {text, *syntax}, {design(), file}) : text;
}

// The role is checked because a screen may have the same subject as an entity. The pointer leads
// into the design's list, so it must not be used after that list changes.
const EntityDefinition* MobileStack::entityOf(const PlannedFile& file) const
{
    const auto entity = std::ranges::find(design().entities, file.subject, &EntityDefinition::name);
    return file.role == FileRole::model && entity != design().entities.end() ? &*entity : nullptr;
}

const ScreenDefinition* MobileStack::screenOf(const PlannedFile& file) const
{
    const auto screen = std::ranges::find(design().screens, file.subject, &ScreenDefinition::name);
    return file.role == FileRole::screen && screen != design().screens.end() ? &*screen : nullptr;
}

// Works on a copy, so the request keeps its own value, even if that is empty.
QString MobileStack::bundleId() const
{
    CodeGenerationRequest named = request();
    named.generateBundleId();
    return named.bundleId;
}

std::optional<QString> MobileStack::fromTemplate(const PlannedFile& file) const
{
    if (m_projectFiles.contains(file.path))
        return m_projectFiles[file.path];
    // Without screens, the plan comes from suggested paths, and just the model files of known
    // entities can have a template. For the rest, the missing value leads to prompts for the whole
    // file.
    return !design().screens.isEmpty() || entityOf(file) ? templateText(file) : std::nullopt;
}

MobileInterfaces MobileStack::interfaces(const PlannedFile& file, const ProjectPart& part) const
{
    const ScreenDefinition* screen = screenOf(file);
    // An empty list of subjects means no filter, so a screen that uses no models gets the
    // summaries of all of them. Files without a text are left out, as there's nothing to describe
    // yet.
    const auto summaries = [&](FileRole role, const QStringList& subjects = {}) {
        QStringList texts;
        for (const PlannedFile& other : part.plan) {
            if (other.role == role && part.texts.contains(other.path) &&
                (subjects.isEmpty() || subjects.contains(other.subject)))
                texts << summary(other, part.text(other.path));
        }
        texts.removeAll(QString());
        return texts.join(u'\n');
    };
    // Screens from skeletons take no arguments, so only a file that the model writes on its own needs to know about
    // other screens.
    return {summaries(FileRole::model, screen ? MobileApp::modelsFor(*screen, design().entities) : QStringList()),
            summaries(FileRole::service), design().screens.isEmpty() ? summaries(FileRole::screen) : QString()};
}

std::optional<Syntax> MobileStack::syntaxOf(const PlannedFile& file)
{
    static const QHash<QString, Syntax> suffixes = {{u"dart"_s, Syntax::dart},
                                                    {u"kt"_s, Syntax::kotlin},
                                                    {u"swift"_s, Syntax::swift},
                                                    {u"ts"_s, Syntax::typeScript},
                                                    {u"tsx"_s, Syntax::tsx}};
    // Compares what follows the last dot, and case matters: App.tsx has a syntax, pubspec.yaml has
    // none. Callers take a missing syntax as a sign to leave the text alone.
    const auto found = suffixes.find(file.path.section(u'.', -1));
    return found == suffixes.end() ? std::nullopt : std::optional(*found);
}
