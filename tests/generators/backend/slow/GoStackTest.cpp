#include "DebianGo.h"
#include "EachService.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(GoStackTest, MendsAFileOfTheModelAtTheSecondTryAndTakesKeysInLowerCase)
{
    const DebianGo go;
    BackendJob job;
    job.request.backendFramework = BackendFramework::go;
    job.request.approvedEntities << EntityDefinition::parseFromText(
        u"DATA MODELS:\n- Type: func (int)\n- Store: a (int)\n- Unit_test: a (int)\n- Db_windows: a (int)\n- 书: a (int)\n"_s);
    const QString code = u"package prices\n\nfunc Gross(net float64) float64 {\n\treturn net * %1\n}\n"_s;
    job.replies = {{u"List the files"_s, u"internal/prices/gross.go\ninternal/handlers/stranger.go\ngo.sum"_s},
                   {u"Fix this error"_s, code.arg(u"stillUnknown")},
                   {u"Fix this error"_s, code.arg(u"1.19")},
                   {u"internal/prices/gross.go"_s, code.arg(u"tax")}};
    const GenerationStats stats = job.generate();
    ASSERT_EQ(stats.buildValidated, true) << job.log();
    EXPECT_EQ(stats.errorsFixed, 2);
    EXPECT_THAT(job.text(u"internal/prices/gross.go"_s), HasSubstr("1.19"));
    EXPECT_THAT(job.model->prompts.last().toStdString(), HasSubstr("undefined: stillUnknown"));

    RunningService(job.request)
        .expect({{"POST /api/author", R"({"name": "Ada"})", 201, R"({"favorites": []})"},
                 {"POST /api/book", R"({"title": "a", "author": 1, "unitprice": 9.99})", 201, R"({"unitPrice": 9.99})"},
                 {"PUT /api/book/1", R"({"unitPrice": 9.99, "unitprice": 5})", 200, R"({"unitPrice": 5})"},
                 {"GET /api/unit_test", {}, 200, "[]"}});
}
