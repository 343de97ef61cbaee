#include "generators/StandardReadme.h"

#include "codegen/design/HiddenRecords.h"
#include "generators/Templates.h"

using namespace Qt::StringLiterals;

QString standardReadme(const ProjectDesign& design, const QString& start)
{
    const CodeGenerationRequest& request = design.request;
    const bool isScript = request.appType == AppType::script;
    return fillTemplate(
        u"readme.md"_s,
        {{u"app"_s, QJsonObject{{u"name"_s, request.appName},
                                {u"purpose"_s, request.problemSolving.trimmed()},
                                {u"earlierRequests"_s, QJsonArray::fromStringList(request.earlierRequests)}}},
         {u"scope"_s, isScript ? QString() : HiddenRecords::withNotice(qtTrId("codeGen.mobileScope"), design)},
         {u"kind"_s, isScript ? u"Script"_s : u"Application"_s},
         {u"start"_s, start}});
}
