/*
 * Provides the settings for a frontend that is served as plain files. Because `packages` is empty,
 * the shared checks neither install nor copy anything into the frontend's folder. Both commands
 * are the same, so the complete check walks through the pages once and not twice.
 */
#pragma once

#include "../FrontendProof.h"
#include "support/NpmPackages.h"

#include <QDir>

/// Each check is a suite with its own time limit. The pages are opened as if from another device, with an address that
/// isn't localhost, and the server is started from another folder than its own.
inline FrontendProof plainHTMLProof()
{
    using namespace Qt::StringLiterals;
    // Absolute, because walkThrough runs the command in the frontend's folder, where a relative
    // path would lead nowhere.
    const QString folder = QDir::current().filePath(u"tests/generators/web/slow/html"_s);
    // `without-cdn` starts in the frontend's folder and receives the path of the npm modules.
    // After `cd /`, the shell's OLDPWD still names the frontend's folder, so serve.py is found
    // there. The single quotes allow spaces in both paths.
    const QString serve =
        u"'%1/without-cdn' '%2' && cd / && python3 \"$OLDPWD/serve.py\""_s.arg(folder, NpmPackages(folder).modules());
    // The port keeps its default of 5173, which the address in `pages` must match. In `words`,
    // texts of the walk are replaced by those of these pages. As buildChecksTypes is false,
    // validation keeps the steps before the last one.
    return {.example = u"full-stack-html"_s,
            .packages = {},
            .startCommand = serve,
            .previewCommand = serve,
            .walk = {{u"pages"_s, u"http://127.0.0.2:5173/index.html#"_s},
                     {u"refetches"_s, false},
                     {u"keepsSession"_s, true},
                     {u"hasQuietConsole"_s, true},
                     {u"confirm"_s, u"Delete"_s},
                     {u"words"_s, QJsonObject{{u"Create"_s, u"Create *"_s},
                                              {u"Update"_s, u"Update *"_s},
                                              {u"Add New"_s, u"Add Book"_s},
                                              {u"Create User"_s, u"Save"_s},
                                              {u"Update User"_s, u"Save"_s},
                                              {u"Pages is required"_s, u"valueMissing"_s},
                                              {u"Name is required"_s, u"This field is required"_s},
                                              {u"Failed to create book"_s, u"Failed to save"_s},
                                              {u"Failed to update book"_s, u"Failed to save"_s},
                                              {u"Failed to delete book"_s, u"Failed to delete"_s},
                                              {u"Error loading data"_s, u"Error loading book"_s},
                                              {u"could not be reached"_s, u"Create Author"_s}}}},
            .buildChecksTypes = false};
}
