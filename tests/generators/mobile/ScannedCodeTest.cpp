/*
 * Checks how source text is split into code and the comments and strings between it, and the
 * features that build on this split. The first tests count letters in the code and compare bracket
 * and argument positions with the original text. The later ones run repair passes and make an
 * outline, where a bracket or word inside a string must not count.
 */
#include "generators/mobile/CodeOutline.h"
#include "generators/mobile/repair/RepairPass.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

TEST(ScannedCodeTest, DistinguishesCodeFromCommentsAndStrings)
{
    // Every X is code. Every Q is in a comment or a string.
    const std::pair<Syntax, const char*> cases[] = {
        {Syntax::dart, "X /* Q /* Q */ Q( */ X // Q'\nX"},
        {Syntax::dart, R"~(r'Q\' X 'Q\'Q ${X['Q}'] + {X}} Q' '''Q'
Q''' X bar'Q${X}')~"},
        {Syntax::dart, "'Q\nX"},
        {Syntax::kotlin, R"~("""Q\""" X """"Q"""" X '"' X "Q${X("Q")}Q" `Q(` X)~"},
        {Syntax::swift, R"~("Q\(X("Q)") + (X))Q" #"Q"Q\(Q)\#(X)\"# X #Preview { X } """
Q"Q
""" X)~"},
        {Syntax::typeScript, "/* /* Q */ X `Q\n${X(`Q`)}` '${Q}' X = /Q'[/(]/ + X / X / <X>X"},
        {Syntax::tsx, R"~(return (<a b="Q(" c={X > 1} // Q
>Q's :( <>{X && <b<X> />}// Q</>{/* Q */}</a>); X < X; f = <X,>(a: X) => useState<X>('Q'))~"},
    };
    for (const auto& [syntax, source] : cases) {
        const ScannedCode code(QString::fromUtf8(source), syntax);
        EXPECT_EQ(code.code().count(u'X'), code.text().count(u'X')) << code.code().toStdString();
        EXPECT_FALSE(code.code().contains(u'Q')) << code.code().toStdString();
        EXPECT_EQ(code.imbalance(), 0) << source;
        // A prefix can end inside a string, comment or interpolation. Even then the code is as
        // long as its text, so a position in one is also valid in the other.
        for (qsizetype cut = 0; cut < code.text().size(); ++cut)
            EXPECT_EQ(ScannedCode(code.text().first(cut), syntax).code().size(), cut);
    }
}

TEST(ScannedCodeTest, MatchesBracketsOfCallsAndArguments)
{
    const QString text = u"f(a: g(')', [1, 2]), /* ) */ b) }"_s;
    const ScannedCode code(text, Syntax::dart);
    EXPECT_EQ(code.matchingBracket(1), text.lastIndexOf(u')'));
    EXPECT_EQ(code.enclosing(text.indexOf(u'b')), 1);
    EXPECT_EQ(code.enclosing(text.size() - 2), -1);
    // The argument starts at 2 and ends at the comma at 19. The commas at 10 and 14 are inside the
    // brackets of g.
    EXPECT_EQ(code.endOfArgument(2), text.indexOf(u", /*"));
    EXPECT_EQ(code.matchingBracket(text.size() - 1), -1);
    EXPECT_EQ(code.imbalance(), 1);
}

TEST(ScannedCodeTest, AppliesRepairsOnlyToCode)
{
    const QList<RepairPass> passes = {
        RepairPass::literal({}, u"old()"_s, u"json['a']"_s),
        RepairPass::pattern({}, uR"((\w+)\['(\w)'\])"_s, u"$1.$2"_s),
        RepairPass::literal({}, u"keep("_s, u"lost"_s),
        RepairPass::pattern({}, uR"(tail[^;]*;)"_s, u"end;"_s),
        RepairPass::literal({}, u"keep"_s, u"lost"_s).onlyIf([](const ScannedCode&, const RepairContext& context) {
            return context.file.role == FileRole::model;
        }),
    };
    // The second pass works on the result of the first: old() becomes json['a'] and then json.a,
    // also in the interpolation. The third would remove an opening bracket and changes nothing.
    // The fourth skips the comment but still finds the tail on the next line.
    EXPECT_EQ(runRepairPasses(passes, {u"keep(old(), 'old() ${old()}'); // tail\ntail 1;"_s, Syntax::dart}, {{}, {}})
                  .toStdString(),
              "keep(json.a, 'old() ${json.a}'); // tail\nend;");
}

TEST(ScannedCodeTest, OutlinesContainOnlyDeclarations)
{
    const QString service = uR"(import { Task } from '../types';
/** Stores. */
export class AppService {
  static save(task: Task): void { // one
    if (task) { log('}'); }
  }

  static totals(): { done: number } {
    return { done: 1 };
  }
})"_s;
    // The braces of a return type stay, while those of a body go with it. The brace in log('}')
    // doesn't end the body early.
    EXPECT_EQ(codeOutline({service, Syntax::typeScript}).toStdString(),
              "export class AppService {\n  static save(task: Task): void\n  static totals(): { done: number }\n}");
}
