/*
 * Works out which libraries the generated Spring Boot code needs and writes the absent ones into
 * the build file. The request's database, Swagger and login options choose the names, and those
 * that the imported project already has are left out. A pom.xml is edited as text at a position
 * found by counting tag depth, while a Gradle script just gets another block at its end. A
 * separate comparison decides whether a changed pom.xml touches nothing but dependencies and
 * versions.
 */
#include "generators/backend/java/SpringDependencies.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// "group:artifact", plus ":version" if Spring Boot doesn't choose one.
QStringList missingDependencies(const CodeGenerationRequest& request)
{
    // Without an imported project this is empty, so nothing counts as present and the Spring Boot
    // version is an empty string.
    const SpringInitializerConfig imported = request.springInitializerConfig.value_or(SpringInitializerConfig{});
    const QString starter = u"org.springframework.boot:spring-boot-starter-"_s;
    const DatabaseType database = request.databaseType;
    // Each line of springdoc works only with some versions of Spring Boot.
    const auto isBoot = [&](const QString& pattern) {
        return imported.springBootVersion.contains(QRegularExpression(pattern));
    };
    // 3.2.5 gives 2.6.0, 3.4.1 gives 2.8.9, 3.5.0 or no version gives 2.10.1, and 4.0.0 gives
    // 3.0.0. The dot after the minor number keeps 3.10 from being taken for 3.1.
    const QString springdoc = isBoot(uR"(^3\.[0-3]\.)"_s) ? u"2.6.0"_s
                              : isBoot(uR"(^3\.4\.)"_s)   ? u"2.8.9"_s
                              : isBoot(uR"(^(3\.|$))"_s)  ? u"2.10.1"_s
                                                          : u"3.0.0"_s;
    const std::pair<bool, QString> table[] = {
        {!imported.dependencies.contains(starter + u"webmvc"_s), starter + u"web"_s},
        {database != DatabaseType::mongodb, starter + u"data-jpa"_s},
        {database == DatabaseType::mongodb, starter + u"data-mongodb"_s},
        {database == DatabaseType::h2, u"com.h2database:h2"_s},
        {database == DatabaseType::sqlite, u"org.xerial:sqlite-jdbc"_s},
        {database == DatabaseType::sqlite, u"org.hibernate.orm:hibernate-community-dialects"_s},
        {database == DatabaseType::mysql, u"com.mysql:mysql-connector-j"_s},
        {database == DatabaseType::postgres, u"org.postgresql:postgresql"_s},
        {request.includeSwagger, u"org.springdoc:springdoc-openapi-starter-webmvc-ui:"_s + springdoc},
        {request.includeAuth, starter + u"mail"_s},
        {request.includeAuth, u"org.springframework.security:spring-security-crypto"_s},
        {request.includeAuth, u"com.auth0:java-jwt:4.6.2"_s},
    };
    QStringList missing;
    for (const auto& [isNeeded, name] : table) {
        // Compares without the version: com.auth0:java-jwt:4.6.2 is looked up as
        // com.auth0:java-jwt, so the project keeps the version it has.
        if (isNeeded && !imported.dependencies.contains(name.section(u':', 0, 1)))
            missing << name;
    }
    return missing;
}

/// Where the end tag of the project's own <dependencies> begins, otherwise that of the project. Skips plugins,
/// profiles, and comments, which may contain such elements, too.
QRegularExpressionMatch insertionPoint(const QString& pom)
{
    // Comments and CDATA come first, so that each is matched whole and the tags inside aren't
    // counted; they leave group 2 empty. Leading blanks belong to the match, so new lines go
    // before the end tag's indentation.
    static const QRegularExpression tag(uR"(<!--.*?-->|<!\[CDATA\[.*?]]>|[ \t]*<(/?)([\w.:-]+)[^>]*?(/?)>)"_s,
                                        QRegularExpression::DotMatchesEverythingOption);
    int depth = 0;
    for (const QRegularExpressionMatch& match : tag.globalMatch(pom)) {
        if (match.capturedLength(2) == 0)
            continue;
        const bool isEnd = match.capturedLength(1) > 0;
        if (match.capturedLength(3) == 0)
            depth += isEnd ? -1 : 1;
        const bool closes = isEnd || match.capturedLength(3) > 0;
        // The depth already includes this tag: the end of the project's own dependencies leaves 1,
        // that of a list inside dependencyManagement leaves 2, and the end of the project leaves
        // 0.
        if (closes && (depth == 0 || (depth == 1 && match.captured(2) == u"dependencies")))
            return match;
    }
    return {};
}

QString addedToPom(QString pom, const QStringList& names)
{
    QString elements;
    for (const QString& name : names) {
        const QStringList parts = name.split(u':');
        elements += u"\t\t<dependency>\n\t\t\t<groupId>%1</groupId>\n\t\t\t<artifactId>%2</artifactId>\n"_s.arg(
            parts[0], parts[1]);
        if (parts.size() > 2)
            elements += u"\t\t\t<version>%1</version>\n"_s.arg(parts[2]);
        elements += u"\t\t</dependency>\n"_s;
    }
    const QRegularExpressionMatch end = insertionPoint(pom);
    const QString block = u"\t<dependencies>\n%1\t</dependencies>\n"_s.arg(elements);
    if (end.capturedLength(3) > 0) // <dependencies/>
        return pom.replace(end.capturedStart(), end.capturedLength(), block);
    return pom.insert(end.capturedStart(), end.captured(2) == u"dependencies" ? elements : block);
}
} // namespace

QString SpringDependencies::addedTo(QString buildFile, const CodeGenerationRequest& request)
{
    const QStringList missing = missingDependencies(request);
    if (missing.isEmpty())
        return buildFile;
    if (request.useMaven())
        return addedToPom(buildFile, missing);
    // Gradle merges all of these blocks.
    return buildFile + u"\ndependencies {\n\timplementation '%1'\n}\n"_s.arg(missing.join(u"'\n\timplementation '"));
}

bool SpringDependencies::differOnlyInDependencies(QString pom, QString other)
{
    // A dependency with any other child, such as exclusions, isn't removed as a whole, so the rest
    // of it has to be the same in both files.
    static const QRegularExpression free(
        uR"(<dependency>(\s*<(groupId|artifactId|version|scope)>[\w.-]+</\2>)+\s*</dependency>|<version>[\w.-]+</version>|\s)"_s);
    return pom.remove(free) == other.remove(free);
}
