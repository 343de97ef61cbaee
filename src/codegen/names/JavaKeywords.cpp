/*
 * Builds the list once, on the first call, by splitting one string at its spaces.
 */
#include "codegen/names/JavaKeywords.h"

using namespace Qt::StringLiterals;

const QStringList& javaKeywords()
{
    // The compiler joins these literals, so all but the last must end in a space, or two words
    // would merge.
    static const QStringList words =
        u"abstract assert boolean break byte case catch char class const continue default do double else enum extends "
        u"false final finally float for goto if implements import instanceof int interface long native new null "
        u"package private protected public return short static strictfp super switch synchronized this throw throws "
        u"transient true try void volatile while"_s.split(u' ');
    return words;
}
