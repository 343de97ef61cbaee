#include "quickactions/readme/ReadmePrompt.h"

#include "base/text/TextTemplate.h"

#include <algorithm>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
QJsonArray mostCommonTypes(const ExtensionCounts& counts)
{
    QStringList extensions = counts.keys();
    std::ranges::sort(extensions, {},
                      [&](const QString& extension) { return std::pair(-counts[extension], extension); });
    QJsonArray types;
    for (const QString& extension : extensions.mid(0, 10))
        types.append(QJsonObject{{u"extension"_s, extension}, {u"count"_s, counts[extension]}});
    return types;
}

QJsonObject excerpt(const QString& name, const QString& text)
{
    return {{u"name"_s, name}, {u"text"_s, text}};
}

QJsonArray excerpts(const QMap<QString, QString>& texts)
{
    QJsonArray files;
    for (const auto& [name, text] : texts.asKeyValueRange())
        files.append(excerpt(name, text));
    return files;
}
} // namespace

QString buildReadmePrompt(const ProjectInfo& project)
{
    QJsonArray samples = excerpts(project.sourceCodeSamples);
    if (project.existingReadme)
        samples.prepend(excerpt(u"Existing README (for context, improve upon this)"_s, *project.existingReadme));
    return TextTemplate(u":/quickactions/write-readme.txt"_s)
        .fill({{u"name"_s, project.name},
               {u"projectType"_s, project.projectType},
               {u"primaryLanguage"_s, project.primaryLanguage},
               {u"topLevelDirectories"_s, project.topLevelDirectories.join(u", ")},
               {u"keyFiles"_s, project.keyFiles.join(u", ")},
               {u"fileTypes"_s, mostCommonTypes(project.fileExtensions)},
               {u"manifests"_s, excerpts(project.configContents)},
               {u"samples"_s, samples}});
}
