#pragma once

#include "../FrontendProof.h"

/// Angular's tools are the slowest, so each check is a suite with its own time limit. The test walks through the pages
/// of the development server, because it has the proxy, and because its build reports errors that the optimized one
/// hides.
inline FrontendProof angularProof()
{
    using namespace Qt::StringLiterals;
    return {.example = u"full-stack-angular"_s,
            .packages = u"tests/generators/web/slow/angular"_s,
            .startCommand = u"npm start"_s,
            .previewCommand = u"npm start"_s,
            .port = 4200,
            .walk = {{u"pages"_s, u"http://localhost:4200"_s},
                     {u"chart"_s, u"app-dashboard td"_s},
                     {u"refetches"_s, false},
                     {u"keepsSession"_s, true},
                     {u"hasQuietConsole"_s, true},
                     {u"words"_s, QJsonObject{{u"could not be reached"_s, u"Create Author"_s}, // the page stays open
                                              {u"Failed to create book"_s, u"Failed to create"_s},
                                              {u"Failed to update book"_s, u"Failed to update"_s},
                                              {u"Failed to delete book"_s, u"Failed to delete"_s},
                                              {u"Page not found"_s, u"Ada <b>King</b>"_s}, // the start page
                                              {u"confirmNewPassword"_s, u"Confirm Password"_s}}}}};
}
