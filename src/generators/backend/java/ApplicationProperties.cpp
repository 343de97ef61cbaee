#include "generators/backend/java/ApplicationProperties.h"

#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"

using namespace Qt::StringLiterals;

QString ApplicationProperties::of(const ProjectDesign& design)
{
    return BackendTemplates::fill(design.request, u"files/"_s + path, BackendValues::of(design));
}

QString ApplicationProperties::possibleLines(const ProjectDesign& design)
{
    // Earlier versions wrote this comment, which is no longer true.
    QString lines = u"# Signs the tokens: a long random text, as from `openssl rand -hex 32`. Without it, sessions end "
                    "with the service.\n"_s;
    CodeGenerationRequest request = design.request;
    request.includeSwagger = request.includeAuth = true;
    for (size_t database = 0; database < optionNames<DatabaseType>.size(); ++database) {
        request.databaseType = DatabaseType(database);
        lines += of({.request = request, .entities = design.entities});
    }
    return lines;
}
