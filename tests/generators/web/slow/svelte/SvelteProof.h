/*
 * Provides the settings for SvelteKit: the example, its packages, the optional files, and the
 * texts in which its pages differ from the walk's defaults. The commands and the port keep their
 * defaults.
 */
#pragma once

#include "../FrontendProof.h"

/// SvelteKit's tools take three times as long as the others, so each check is a suite with its own time limit.
inline FrontendProof svelteProof()
{
    using namespace Qt::StringLiterals;
    // The two paths with {Name} stand for one file per entity, while the others are single files.
    QStringList paths = {u"src/routes/+error.svelte"_s, u"src/lib/components/{Name}Form.svelte"_s,
                         u"src/lib/schemas/{Name}Schema.ts"_s};
    // The pieces form one string before it is split, so each piece but the last must end with a
    // space. Without it, two names would merge into "layout/Sidebarlayout/Header".
    for (const QString& component : u"ui/Button ui/Card ui/Input ui/Table ui/Modal ui/LoadingSpinner layout/Sidebar "
                                    u"layout/Header layout/PageLayout "
                                    u"charts/BarChart charts/LineChart charts/PieChart"_s.split(u' '))
        paths << u"src/lib/components/%1.svelte"_s.arg(component);
    // With buildChecksTypes set to false, validation runs the steps before the build as well,
    // because the build alone would miss type errors.
    return {.example = u"full-stack-svelte"_s,
            .packages = u"tests/generators/web/slow/svelte"_s,
            .walk = {{u"keepsSession"_s, true},
                     {u"words"_s, QJsonObject{{u"Page not found"_s, u"Not Found"_s},
                                              {u"could not be reached"_s, u"Create Author"_s}, // the page stays open
                                              {u"Reset your password"_s, u"Forgot Password"_s},
                                              {u"Send reset link"_s, u"Send Reset Link"_s},
                                              {u"Reset password"_s, u"Reset Password"_s}}}},
            .unplannedFiles = paths,
            .buildChecksTypes = false};
}
