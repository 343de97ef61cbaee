#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "generators/mobile/repair/ScannedCode.h"

/// What passes for languages with braces and without semicolons look for.
namespace CodeSearch {
/// The whole of `state.task` or `$0`, not its last name.
inline const QString receiver = QStringLiteral(R"((?<![\w.$])[\w$]+(?:[!?]*\.\w+)*)");

/// Where a name ends: \b takes the vowel signs of many scripts for no part of it.
inline const QString nameEnd = QStringLiteral(R"((?![\w\p{M}]))");

/// The compiled pattern, in which ^ and $ match at every line. Those in recent use are compiled once.
QRegularExpression pattern(const QString& text);
/// A pattern for one of these names; without names it never matches.
QString anyOf(const QStringList& names);
/// What the first group holds in each match.
QStringList captures(const ScannedCode& source, const QString& pattern);

/// A pattern for the names of the fields that pass this test in every model that has them. A name that a type in the
/// source gives to a field of its own is left out: nothing tells which of the two is meant.
QString fieldsThat(const ScannedCode& source, const QList<EntityDefinition>& models,
                   const std::function<bool(const FieldDefinition&)>& test);
/// `fieldsThat` are of this kind, or only the required or the optional ones of them.
QString fieldsOf(const ScannedCode& source, const QList<EntityDefinition>& models, FieldType::Kind kind,
                 std::optional<bool> isRequired = {});

/// The code of the statement before this position, with its brackets emptied: "Column()" before a brace.
QString headOf(const ScannedCode& source, qsizetype position);
/// The brace of the innermost block around this position; -1 at the top level.
qsizetype blockAround(const ScannedCode& source, qsizetype position);
/// Whether what is declared at one position is in scope at a later one.
bool isInScope(const ScannedCode& source, qsizetype declaration, qsizetype use);
/// The first position from here on whose code isn't blank.
qsizetype skipBlanks(const ScannedCode& source, qsizetype position);
/// The blanks that the line of this position begins with.
QString indentationAt(const ScannedCode& source, qsizetype position);
} // namespace CodeSearch
