/*
 * Extends Angular's settings with the optional components and layout files, and sets
 * compileEverything as the hook that prepares the project for the compiler. The hook changes files
 * that are already written, so it can't run any earlier.
 */
#include "AngularProof.h"
#include "base/Files.h"
#include "generators/web/WebProject.h"
#include "support/NpmPackages.h"

#include <gtest/gtest.h>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {
/// Makes the compiler check every file, even those that no page imports, and adds what the charts and the modal need.
void compileEverything(const WebProject& project, const QString& folder)
{
    for (const QString& file : {u"page-layout.component.ts"_s, u"page-layout.component.html"_s})
        writeFile(folder + u"/src/app/layout/"_s + file, project.fill(u"angular/src/components/"_s + file).toUtf8());
    // Borrows chart.js from the packages for plain HTML. The link can only be created if
    // node_modules already exists.
    QFile::link(NpmPackages(u"tests/generators/web/slow/html"_s).modules() + u"/chart.js"_s,
                folder + u"/node_modules/chart.js"_s);

    const QString main = folder + u"/src/main.ts"_s;
    // Puts the new provider first: `providers: [a]` becomes `providers: [provideAnimations(), a]`.
    // This depends on the exact spelling in main.ts.
    writeFile(main, "import { provideAnimations } from '@angular/platform-browser/animations';\n" +
                        readFile(main).replace("providers: [", "providers: [provideAnimations(), "));
    const QString configuration = folder + u"/tsconfig.app.json"_s;
    // A pattern that ends in *.d.ts covers declarations only. With *.ts, it covers all TypeScript
    // files in the same folders.
    writeFile(configuration, readFile(configuration).replace("*.d.ts", "*.ts"));
}
} // namespace

TEST(AngularChecksTest, AcceptsUnusualAndEmptyDataModels)
{
    FrontendProof proof = angularProof();
    for (const QString& stem : u"button card input table modal"_s.split(u' '))
        proof.unplannedFiles << u"src/app/shared/components/%1.component.ts"_s.arg(stem);
    // Each of these has a separate HTML template, so the six names give twelve files.
    for (const QString& stem : u"sidebar header bar-chart line-chart pie-chart not-found"_s.split(u' ')) {
        for (const QString& suffix : {u"ts"_s, u"html"_s})
            proof.unplannedFiles << u"src/app/layout/%1.component.%2"_s.arg(stem, suffix);
    }
    proof.beforeChecks = compileEverything;
    proof.passesItsChecks();
}
