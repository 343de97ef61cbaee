/*
 * Derives file names and a summary from an imported project's settings, so that they follow its
 * build tool and package.
 */
#include "codegen/spring/SpringInitializerConfig.h"

using namespace Qt::StringLiterals;

QString SpringInitializerConfig::buildFile() const
{
    return buildTool == JavaBuildTool::maven ? u"pom.xml"_s : u"build.gradle"_s;
}

QStringList SpringInitializerConfig::importedFiles() const
{
    QStringList files = u".gitignore .gitattributes HELP.md mvnw mvnw.cmd gradlew gradlew.bat"_s.split(u' ');
    // Package com.example.demo with class DemoApplication gives
    // src/main/java/com/example/demo/DemoApplication.java. The package is copied first because
    // `replace` changes a string in place.
    files << buildFile()
          << u"src/main/java/%1/%2.java"_s.arg(QString(basePackage).replace(u'.', u'/'), applicationClassName);
    if (buildTool == JavaBuildTool::gradle)
        files << u"settings.gradle"_s;
    return files;
}

QStringList SpringInitializerConfig::importedDirectories() const
{
    return {u".mvn"_s, u"gradle"_s};
}

QString SpringInitializerConfig::summary() const
{
    return u"Package: %1, Java %2, %3"_s.arg(basePackage, javaVersion, displayName(buildTool));
}
