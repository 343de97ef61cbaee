/*
 * Reads a Spring Boot project's settings from its files, without running its build tool. A pom.xml
 * is parsed as XML and takes precedence; otherwise patterns pick the values out of the Gradle
 * files. Both ways fill the same configuration, whose Spring Boot version is checked before the
 * sources are searched for the application class. Unreadable files end in the same kind of
 * ParseError as unsuitable projects.
 */
#include "codegen/spring/SpringProject.h"

#include "base/Files.h"
#include "codegen/names/JavaKeywords.h"
#include "codegen/spring/SpringInitializerParser.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <QXmlStreamReader>

using namespace Qt::StringLiterals;

namespace {
[[noreturn]] void fail(const QString& detail)
{
    using SpringInitializerParser::ParseError;
    throw ParseError(ParseError::Kind::parseFailure, detail);
}

// Returns the pattern's first group, or an empty string if nothing matches. `^` matches at the
// start of every line.
QString firstMatch(const QString& text, const QString& pattern)
{
    return QRegularExpression(pattern, QRegularExpression::MultilineOption).match(text).captured(1);
}

SpringInitializerConfig fromPom(const QByteArray& pom)
{
    SpringInitializerConfig config;
    // The version in <parent> is stored under "parent/version", so it can't be confused with the
    // project's own "version".
    QHash<QString, QString> texts; // the text of each element so far, by its path below <project>
    QStringList open;
    QXmlStreamReader xml(pom);
    while (!xml.atEnd()) {
        xml.readNext();
        if (xml.isStartElement())
            open << xml.name().toString();
        // No real file is nested this deeply, and with a million levels, building the paths would take forever.
        if (open.size() > 100 || (!open.isEmpty() && open.first() != u"project"))
            fail(qtTrId("codeGen.spring.noSpringBoot"));
        // The path is built before an end tag closes its element, so at </dependency> it's still
        // "dependencies/dependency".
        const QString path = open.mid(1).join(u'/');
        // The reader may deliver one element's text in several pieces, for example around a
        // comment.
        if (xml.isCharacters())
            texts[path] += xml.text().trimmed();
        if (!xml.isEndElement())
            continue;
        open.removeLast();
        // Entries under dependencyManagement have a longer path and don't count. `take` removes
        // the texts, because otherwise the next dependency's names would be appended to these.
        if (path == u"dependencies/dependency") {
            const QString name = texts.take(path + u"/groupId"_s) + u':' + texts.take(path + u"/artifactId"_s);
            if (texts.take(path + u"/scope"_s) != u"test")
                config.dependencies << name;
        }
    }
    // The loop also ends at an XML error, so only this check tells a complete file from a broken
    // one.
    if (xml.hasError())
        fail(u"pom.xml:%1: "_s.arg(xml.lineNumber()) + xml.errorString());
    config.groupId = texts.value(u"groupId"_s);
    config.artifactId = texts.value(u"artifactId"_s);
    config.javaVersion = texts.value(u"properties/java.version"_s);
    // With another parent the version stays empty, and `read` then rejects the project.
    if (texts.value(u"parent/groupId"_s) == u"org.springframework.boot")
        config.springBootVersion = texts.value(u"parent/version"_s);
    return config;
}

SpringInitializerConfig fromGradle(const QString& root)
{
    // The match ends before a second colon, so "org.acme:tool:1.2" is listed as "org.acme:tool".
    // Lines with testImplementation don't match, which leaves out test dependencies as `fromPom`
    // does.
    static const QRegularExpression dependency(uR"(^\h*(?:implementation|runtimeOnly|api)[ (]+['"]([\w.-]+:[\w.-]+))"_s,
                                               QRegularExpression::MultilineOption);
    const QString build = QString::fromUtf8(readFile(root + u"/build.gradle"_s));
    const QString settings = root + u"/settings.gradle"_s;
    // For example, `JavaLanguageVersion.of(21)` gives "21", and `id 'org.springframework.boot'
    // version '3.2.1'` gives "3.2.1". A value that isn't found stays empty.
    SpringInitializerConfig config{
        .buildTool = JavaBuildTool::gradle,
        .groupId = firstMatch(build, uR"(^\h*group\s*=?\s*['"]([^'"]+))"_s),
        .artifactId = QFileInfo(settings).isFile() ? firstMatch(QString::fromUtf8(readFile(settings)),
                                                                uR"(rootProject\.name\s*=\s*['"]([^'"]+))"_s)
                                                   : QString(),
        .javaVersion = firstMatch(build, uR"((?:JavaLanguageVersion\.of|sourceCompatibility)[^\d\n]*(\d+))"_s),
        .springBootVersion = firstMatch(build, uR"(['"]org\.springframework\.boot['"]\)?\s+version\s+['"]([^'"]+))"_s)};
    for (const QRegularExpressionMatch& match : dependency.globalMatch(build))
        config.dependencies << match.captured(1);
    return config;
}

bool isPackageName(const QString& name)
{
    // The package later becomes part of a file path, so slashes and empty parts must not pass.
    // Unlike `$`, `\z` doesn't tolerate a line break at the end.
    static const QRegularExpression names(uR"(\A[\p{L}_][\p{L}\d_]*(\.[\p{L}_][\p{L}\d_]*)*\z)"_s);
    const auto isKeyword = [](const QString& word) { return word == u"_" || javaKeywords().contains(word); };
    return name.contains(names) && std::ranges::none_of(name.split(u'.'), isKeyword);
}

/// Spring looks for code only in the package of the application class, and below it.
void readApplicationClass(SpringInitializerConfig& config)
{
    const QString sources = config.extractedPath + u"/src/main/java"_s;
    // The first matching file wins. If the source folder is missing, the loop finds nothing and
    // the search fails below.
    for (QDirIterator files(sources, {u"*.java"_s}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QString code = QString::fromUtf8(readFile(files.next()));
        // The annotation must begin its line, so an import or a commented-out annotation doesn't
        // count.
        if (firstMatch(code, uR"(^\h*(@SpringBootApplication))"_s).isEmpty())
            continue;
        config.applicationClassName = files.fileInfo().completeBaseName();
        config.basePackage = firstMatch(code, uR"(^\h*package\s+([^;\n]*);)"_s).trimmed();
        if (!isPackageName(config.basePackage))
            fail(qtTrId("codeGen.spring.badPackage").arg(config.basePackage.left(100)));
        return;
    }
    fail(qtTrId("codeGen.spring.noApplication"));
}
} // namespace

SpringInitializerConfig SpringProject::read(const QString& root)
try {
    const QString pom = root + u"/pom.xml"_s;
    SpringInitializerConfig config = QFileInfo(pom).isFile() ? fromPom(readFile(pom)) : fromGradle(root);
    // "3.2.1" gives 3. An empty version gives 0, so a project without Spring Boot fails here too.
    if (config.springBootVersion.section(u'.', 0, 0).toInt() < 3)
        fail(qtTrId("codeGen.spring.noSpringBoot"));
    if (config.javaVersion.isEmpty())
        config.javaVersion = u"17"_s; // the minimum for Spring Boot 3
    // `readApplicationClass` builds its search path from this, so it must be set first.
    config.extractedPath = root;
    readApplicationClass(config);
    return config;
} catch (const FileError& error) {
    // `fail` never returns, so this handler needs no return value.
    fail(error.message());
}
