/*
 * Checks generated Go projects in two ways: by repairing code from canned model replies, and by
 * running a service whose names and JSON keys are awkward for Go. Both tests keep the module proxy
 * alive until they end, since every build may need it.
 */
#include "DebianGo.h"
#include "EachService.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(GoStackTest, RepairsCodeOnTheSecondTry)
{
    const DebianGo go;
    BackendJob job;
    job.request.backendFramework = BackendFramework::go;
    job.request.approvedEntities.clear(); // with a data model, the whole service would come from templates
    // The placeholder decides whether this compiles: `tax` and `stillUnknown` are undefined, while
    // 100*1.19 is a valid constant.
    const QString code = u"package handlers\n\nimport \"github.com/gin-gonic/gin\"\n\n"
                         "func RegisterGrossRoutes(group *gin.RouterGroup) {\n"
                         "\tgroup.GET(\"/gross\", func(context *gin.Context) { context.JSON(200, 100*%1) })\n}\n"_s;
    job.replies = {{u"List the files"_s, u"internal/handlers/gross.go\ngo.sum"_s},
                   {u"Fix this error"_s, code.arg(u"stillUnknown")},
                   {u"Fix this error"_s, code.arg(u"1.19")},
                   {u"schema.sql"_s, u"CREATE TABLE net (price REAL);"_s},
                   {u"internal/handlers/gross.go"_s, code.arg(u"tax")}};
    const GenerationStats stats = job.generate();
    ASSERT_EQ(stats.buildValidated, true) << job.log();
    // The draft uses `tax`, the first repair `stillUnknown` and the second 1.19, which makes two
    // fixes.
    EXPECT_EQ(stats.errorsFixed, 2);
    EXPECT_THAT(job.text(u"internal/handlers/gross.go"_s), HasSubstr("1.19"));
    EXPECT_THAT(job.model->prompts.filter(u"Fix this error"_s).last().toStdString(),
                HasSubstr("undefined: stillUnknown"));
}

TEST(GoStackTest, AcceptsLowercaseKeysAndReservedNames)
{
    const DebianGo go;
    BackendJob job;
    job.request.backendFramework = BackendFramework::go;
    // Go leaves `_test.go` files out of builds, and `_windows.go` files out on other systems.
    // `type` and `func` are keywords, and 书 has no upper case, which Go requires of exported
    // names.
    job.request.approvedEntities << EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Type: func (int)\n- Store: a (int)\n- Unit_test: a (int)\n- Db_windows: a (int)\n- 书: a (int)\n"_s);
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    // Keys match in either case. If a body has both spellings, the later one wins, so 5 replaces
    // 9.99.
    RunningService(job.request)
        .expect({{"POST /api/author", R"({"name": "Ada"})", 201, R"({"favorites": []})"},
                 {"POST /api/book", R"({"title": "a", "author": 1, "unitprice": 9.99})", 201, R"({"unitPrice": 9.99})"},
                 {"PUT /api/book/1", R"({"unitPrice": 9.99, "unitprice": 5})", 200, R"({"unitPrice": 5})"},
                 {"GET /api/unit_test", {}, 200, "[]"}});
}
