/*
 * Checks how the `result.json` of an earlier generation affects the next job: its entities protect
 * stored fields, and its settings fill in what the job leaves out.
 */
#include "codegen/headless/ProjectRecord.h"

#include "base/Files.h"
#include "ModelSummary.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(ProjectRecordTest, PreservesOldFieldsWhenTypesChange)
{
    const QTemporaryDir folder;
    writeFile(folder.filePath(u"result.json"_s),
              R"({"fileHashes": {"a": "b"}, "entities": [{"name": "Rental", "fields": [
        {"name": "deposit", "type": "string"}, {"name": "people", "type": "string"}, {"name": "phone", "type": "string"}]}]})");
    const auto entities = [&](const QList<EntityDefinition>& approved) {
        CodeGenerationRequest request{.appType = AppType::backendOnly, .approvedEntities = approved};
        GenerationRun run;
        ProjectRecord(folder.path()).applyTo(request, run);
        return summary(request.approvedEntities);
    };
    // Leaves out `phone`, which must not come back: only a field whose type changes is preserved.
    const auto rental = [](FieldType::Kind deposit) {
        return QList<EntityDefinition>{{u"Rental"_s, u"Rentals"_s, {{u"deposit"_s, {deposit}}, {u"people"_s}}}};
    };
    // The old field keeps its name, so stored values still match, and becomes optional. The
    // boolean gets the name `depositNew` but the plain label.
    EXPECT_EQ(entities(rental(FieldType::Kind::boolean)),
              u"Rental/Rentals: depositNew (Deposit) boolean, deposit (Deposit (old))? string, people string"_s);
    EXPECT_EQ(entities(rental(FieldType::Kind::string)), u"Rental/Rentals: deposit string, people string"_s);
}

TEST(ProjectRecordTest, NoticesNewSettings)
{
    const QTemporaryDir folder;
    writeFile(folder.filePath(u"result.json"_s),
              R"({"fileHashes": {"a": "b"}, "settings": {"appName": "Club", "includeSwagger": false}})");
    const ProjectRecord record(folder.path());
    // A different `problemSolving` text doesn't count as a new setting, whereas `includeAuth`
    // below does, since the record doesn't contain it.
    const QJsonObject job{{u"testId"_s, u"club"_s}, {u"problemSolving"_s, u"Add logins"_s}};
    EXPECT_TRUE(record.hasSettings(record.withSettings(job)));
    QJsonObject withLogins = job;
    withLogins[u"includeAuth"_s] = true;
    EXPECT_FALSE(record.hasSettings(record.withSettings(withLogins)));
}
