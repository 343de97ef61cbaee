/*
 * Runs the plain HTML settings on the task board, with html/board.py instead of the usual walk.
 */
#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PlainHTMLBoardTest, MovesCardsAndEscapesMarkup)
{
    FrontendProof proof = plainHTMLProof();
    proof.example = u"task-board-html"_s;
    proof.script = u"html/board.py"_s;
    proof.worksWithEverythingOn();
}
