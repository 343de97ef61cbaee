/*
 * Creates the text of an Xcode project and later adds sources to it, without running Xcode.
 * `files` fills the templates with new ids for the project's objects. `withSources` edits such a
 * text: each new file needs an entry in four lists, which are tied together by ids. The name has
 * to be in the form that `SwiftNames::projectName` gives, because it also serves as a folder and
 * as part of a pattern.
 */
#include "generators/mobile/swiftui/XcodeProject.h"

#include "base/Log.h"
#include "generators/mobile/MobileValues.h"

#include <QRandomGenerator>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString generateXcodeId()
{
    // Three numbers of 32 bits give 12 bytes, and so the 24 hexadecimal digits of an Xcode id.
    quint32 bits[3];
    QRandomGenerator::system()->fillRange(bits);
    return QString::fromLatin1(QByteArray(reinterpret_cast<const char*>(bits), sizeof bits).toHex().toUpper());
}

QString quoted(const QString& name)
{
    // `\w` covers only ASCII here, so `Café` is quoted, as is a file `Date+Format.swift`. Nothing
    // is escaped, so a name mustn't contain quotation marks or backslashes.
    static const QRegularExpression plain(uR"(\A[\w$/:.-]+\z)"_s);
    return name.contains(plain) ? name : u"\"%1\""_s.arg(name);
}
} // namespace

QString XcodeProject::projectFile(const QString& name)
{
    return name + u".xcodeproj/project.pbxproj"_s;
}

QMap<QString, QString> XcodeProject::files(const QString& appName, const QString& name, const QString& bundleId)
{
    constexpr auto framework = MobileFramework::swiftUI;
    static const QStringList objects =
        u"mainGroup productsGroup appGroup target project projectDebug projectRelease targetDebug targetRelease "
        u"projectConfigList targetConfigList productRef appFileRef contentViewFileRef assetsFileRef "
        u"previewAssetsFileRef appBuildFile contentViewBuildFile assetsBuildFile sourcesPhase frameworksPhase "
        u"resourcesPhase"_s.split(u' ');
    // Apple doesn't allow underscores in a bundle identifier.
    QJsonObject values = {{u"appName"_s, appName.simplified()},
                          {u"name"_s, name},
                          {u"quotedName"_s, quoted(name)},
                          {u"bundleId"_s, QString(bundleId).replace(u'_', u'-')}};
    // Each object gets its id once, so all places in the templates that mention it agree.
    for (const QString& object : objects)
        values[object] = generateXcodeId();

    const QMap<QString, QString> assets = MobileValues::fillFolder(framework, u"assets"_s, {});
    QMap<QString, QString> texts = {
        {projectFile(name), MobileValues::fill(framework, u"project.pbxproj"_s, values)},
        {u"%1/%1App.swift"_s.arg(name), MobileValues::fill(framework, u"App.swift"_s, values)},
        {name + u"/Preview Content/Preview Assets.xcassets/Contents.json"_s, assets[u"Contents.json"_s]}};
    for (const auto& [path, text] : assets.asKeyValueRange())
        texts[name + u"/Assets.xcassets/"_s + path] = text;
    return texts;
}

std::optional<QString> XcodeProject::withSources(QString project, const QString& name, const QStringList& sources)
{
    // Each list is found by the line that ends it. In its entries, %1 is the file's id, %2 the id of its build,
    // %3 its name, and %4 its path. The app's group is the one with its path, because an app may have the same
    // name as the group Products.
    const std::pair<QString, QString> lists[] = {
        {uR"(\n\K(?=/\* End PBXFileReference section))"_s,
         uR"(        %1 /* %3 */ = {isa = PBXFileReference; lastKnownFileType = sourcecode.swift; path = %4; sourceTree = "<group>"; };)"_s},
        {uR"(\n\K(?=/\* End PBXBuildFile section))"_s,
         u"        %2 /* %3 in Sources */ = {isa = PBXBuildFile; fileRef = %1 /* %3 */; };"_s},
        {uR"(isa = PBXGroup;\s*children = \([^;]*\n\K(?=\s*\);[^}]*\bpath = "?%1"?;))"_s.arg(name),
         u"                %1 /* %3 */,"_s},
        {uR"(isa = PBXSourcesBuildPhase;[^}]*?files = \([^;]*\n\K(?=\s*\);))"_s,
         u"                %2 /* %3 in Sources */,"_s}};

    QList<QStringList> added;
    for (const QString& path : sources) {
        // A file counts as registered if the project has its name in a comment, whatever its
        // folder. That's why a second run with the same files adds nothing.
        if (const QString file = path.section(u'/', -1); !project.contains(u"/* %1 */"_s.arg(file)))
            added << QStringList{generateXcodeId(), generateXcodeId(), file, quoted(path)};
    }
    if (added.isEmpty()) {
        logLine(u"🔧 [SwiftUISupport] All files already in project"_s);
        return project;
    }
    for (const auto& [end, form] : lists) {
        // `\K` drops what was matched so far, and the lookahead takes no characters. The match is
        // therefore empty, and its end is the place right before the line that closes the list.
        // It's searched anew for each list, because earlier insertions move the text.
        const qsizetype position = QRegularExpression(end).match(project).capturedEnd();
        // `project` is a copy, so the caller never gets a text in which just some of the lists
        // have the new files.
        if (position < 0)
            return {};
        QString lines;
        for (const QStringList& values : std::as_const(added)) {
            QString line = form;
            for (int index = 0; index < values.size(); ++index)
                line.replace(u'%' + QString::number(index + 1), values[index]);
            lines += line + u'\n';
        }
        project.insert(position, lines);
    }
    logLine(u"🔧 [SwiftUISupport] Updated project.pbxproj with %1 new files"_s.arg(added.size()));
    return project;
}
