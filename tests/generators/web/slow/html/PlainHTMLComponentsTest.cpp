/*
 * Adds the optional plain HTML components to the settings and lets html/components.py run them.
 */
#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PlainHTMLComponentsTest, RunsOptionalComponentsWithUnusualNames)
{
    FrontendProof proof = plainHTMLProof();
    // Each name becomes part of a path as it stands, so the mixed spelling (barChart, line-chart)
    // matters.
    for (const QString& name :
         u"button card input spinner sidebar header page-layout barChart line-chart pieChart"_s.split(u' '))
        proof.unplannedFiles << u"js/components/%1.js"_s.arg(name);
    proof.unplannedFiles << u"js/components/404.html"_s;
    proof.script = u"html/components.py"_s;
    proof.passesItsChecks();
}
