/*
 * Checks the validation of plain HTML frontends at two levels. The first test calls it directly on
 * a folder whose files it writes step by step, and compares the exact list of errors. The others
 * run a whole generation job with an unusable script already in its frontend folder, and expect
 * the build to pass regardless.
 */
#include "generators/web/html/PlainHTMLValidation.h"
#include "../JobWithTools.h"
#include "base/FileHash.h"
#include "base/Files.h"
#include "generators/web/WebAppCoordinator.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;

TEST(PlainHTMLValidationTest, FindsSyntaxErrorsAndMissingFiles)
{
    const QTemporaryDir parent;
    // Quotes, a dollar sign and parentheses in the folder name would break a command that inserts
    // the path into a shell unquoted.
    const QString folder = parent.filePath(u"it's \"$(false)\""_s);
    const auto validate = [&] { return await(PlainHTMLValidation::runBuildValidation(folder, {})); };
    EXPECT_EQ(validate().errorLines(), QStringList{u"No JavaScript files found in %1/js"_s.arg(folder)});

    writeFile(folder + u"/js/app.js"_s,
              "import { a } from './pages/a.js';\nimport b from './b.js';\nimport c from 'c';");
    writeFile(folder + u"/js/pages/a.js"_s, "import '../app.js';\nexport const a = ;");
    // This script is invalid too but lies outside js, and the expected errors don't mention it.
    writeFile(folder + u"/outside.js"_s, "(");
    const BuildResult result = validate();
    EXPECT_EQ(result.outcome, BuildResult::Outcome::failed);
    EXPECT_EQ(result.errorLines(),
              (QStringList{u"js/pages/a.js: js/pages/a.js:2 - SyntaxError: Unexpected token ';'"_s,
                           u"js/app.js: Cannot resolve import './b.js'"_s, u"Missing index.html"_s}));
    EXPECT_THAT(result.output.toStdString(), AllOf(HasSubstr("✓ js/app.js\n❌ js/pages/a.js: 1 error(s)\n"),
                                                   HasSubstr("❌ js/app.js: 1 unresolved import(s)\n")));
}

TEST(PlainHTMLValidationTest, WorksWithoutBuildTools)
{
    BackendJob job(u"web-app-react"_s);
    job.request.webFramework = WebFramework::plainHTML;
    writeFile(job.folder.filePath(u"frontend/js/broken.js"_s), "(");
    EXPECT_EQ(job.generate().buildValidated, true) << job.log();
    EXPECT_THAT(job.text(u"frontend/README.md"_s), HasSubstr("python3 -m http.server 5173"));
}

TEST(PlainHTMLValidationTest, IgnoresPagesRemovedFromTheApp)
{
    const auto frontend = [](auto design) { return Stacks{std::make_shared<WebAppCoordinator>(design)}; };
    JobWithTools job(u"full-stack-html"_s);
    job.standIn(u"node"_s, {});
    job.replies = {{u"authApi.js"_s, u"export function login() {}"_s}};
    for (const QString& path : job.generate(frontend).createdFilePaths)
        job.earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
    // Writing after the hashes were taken makes this page differ from its recorded hash, as if a
    // user had edited it.
    writeFile(job.folder.filePath(u"frontend/js/pages/bookList.js"_s), "import { bookApi } from '../api/bookApi.js';");
    job.request.approvedEntities = {job.request.approvedEntities.first()};
    EXPECT_EQ(job.generate(frontend).buildValidated, true) << job.log();
}
