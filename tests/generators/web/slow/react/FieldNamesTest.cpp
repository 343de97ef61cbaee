/*
 * Checks that the frontends' key conversion agrees with the backend's. One request supplies both
 * sides: the expected keys come from the backend's tables through jsonKey, and the record's names
 * come from the entities that the web generator uses. For React, Angular, and plain HTML, the
 * generated conversion module is written to a temporary folder, and a Node script converts the
 * record there and back.
 */
#include "../../../backend/BackendJob.h"
#include "base/process/Process.h"
#include "generators/backend/Tables.h"
#include "generators/web/WebFamilies.h"
#include "generators/web/WebProject.h"
#include "generators/web/WebValues.h"
#include "support/NpmPackages.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum WebFramework;

namespace {
/// Converts a record's keys to those of the service and back, with the file that a frontend has for this.
const QString script = uR"(
import { buildSync } from './node_modules/esbuild/lib/main.js';
buildSync({ entryPoints: [process.argv[2]], outfile: 'names.mjs', format: 'esm' });
const names = await import(`${process.cwd()}/names.mjs`);
const sent = (names.toApiObject ?? names.toBackendKeys)(JSON.parse(process.argv[3]));
console.log(JSON.stringify([sent, (names.fromApiObject ?? names.toFrontendKeys)(sent)]));
)"_s;
} // namespace

TEST(FieldNamesTest, ConvertsFieldNamesToSnakeCaseAndBack)
{
    CodeGenerationRequest request = BackendJob(u"full-stack-react"_s).request;
    request.backendFramework = BackendFramework::python;
    // The names cover final and complete capitals (orderID, ISBN), names that are already in
    // snake_case, and letters whose lower case is special: in JavaScript, İ becomes two
    // characters, and the Σ at the end of a word becomes ς. The two entities also spell the same
    // names differently, such as unitPrice and unit_price.
    request.approvedEntities = EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Book: unitPrice (int), orderID (int), ISBN (int), page_count (int), letzteÄnderung (int), "
        u"İstanbul (int), ΤΙΤΛΟΣ (int), größe (int), CreatedAt (date), Email (text)\n"
        u"- Shelf: unit_price (int), pageCount (int), email (text)"_s);
    const QTemporaryDir folder;
    // The script imports esbuild by a path relative to itself, so node_modules must appear next to
    // it.
    QFile::link(NpmPackages(u"tests/generators/web/slow/react"_s).modules(), folder.filePath(u"node_modules"_s));
    writeFile(folder.filePath(u"script.mjs"_s), script.toUtf8());

    // These two keys don't come from the entities' listed fields. The record below has their
    // counterparts, id and createdAt.
    QStringList keys = {u"created_at"_s, u"id"_s};
    const Tables tables(request.approvedEntities, request);
    for (const EntityDefinition& entity : tables.entities()) {
        for (const FieldDefinition& field : entity.fields)
            keys << jsonKey(field.name, request);
    }
    // QJsonObject returns its keys sorted and without duplicates, so the expected list must have
    // the same form. Names that both entities share would otherwise appear twice.
    keys.sort();
    keys.removeDuplicates();
    QJsonObject record{{u"id"_s, 1}, {u"createdAt"_s, 2}};
    for (const EntityDefinition& entity : WebValues::entitiesWithPages({request})) {
        for (const FieldDefinition& field : entity.fields)
            record[field.name] = record.size();
    }

    for (const WebFramework framework : {react, angular, plainHTML}) {
        const WebProject project(webFamily(framework), {request});
        const QList<PlannedFile> files = project.buildFileListWithAuth();
        // The file's name depends on the framework, so both forms are accepted.
        const auto converter = std::ranges::find_if(files, [](const PlannedFile& file) {
            return file.path.contains(u"config/api.") || file.path.contains(u"api.config.");
        });
        // Stops here if no file matches, because the iterator is dereferenced next.
        ASSERT_NE(converter, files.end());
        const QString path = folder.filePath(QFileInfo(converter->path).fileName());
        writeFile(path, project.getStaticFileContent(*converter)->toUtf8());
        // The script sees the module's path as argv[2] and the record as argv[3]. A new process
        // for each framework matters: names.mjs is overwritten every time, and a running Node
        // would keep the module that it had imported first.
        const ProcessResult run =
            await(runProcess({.program = u"node"_s,
                              .arguments = {u"script.mjs"_s, path, QString::fromUtf8(Json::compact(record))},
                              .folder = folder.path()},
                             {.mergesErrors = true}, {}));
        ASSERT_TRUE(run.succeeded()) << run.output.constData();
        const QJsonValue answer = Json::parse(run.output);
        // The first element holds the converted record, and its keys must be exactly those of the
        // backend.
        EXPECT_EQ(answer[0].toObject().keys(), keys) << run.output.constData();
        // The second element has been converted back, so neither a key nor a value may have
        // changed.
        EXPECT_EQ(answer[1].toObject(), record) << run.output.constData();
    }
}
