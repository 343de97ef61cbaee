/*
 * Renders the application.properties template with the design's values; SpringImport merges the
 * result into an imported project's file.
 */
#include "generators/backend/java/ApplicationProperties.h"

#include "generators/backend/BackendTemplates.h"
#include "generators/backend/BackendValues.h"

using namespace Qt::StringLiterals;

QString ApplicationProperties::of(const ProjectDesign& design)
{
    return BackendTemplates::fill(design.request, u"files/"_s + path, BackendValues::of(design));
}
