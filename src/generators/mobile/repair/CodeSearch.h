#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "generators/mobile/repair/ScannedCode.h"

/// For passes over languages with braces but without semicolons.
namespace CodeSearch {
/// Matches all of `state.task` or `$0`, not just the last name.
inline const QString receiver = QStringLiteral(R"((?<![\w.$])[\w$]+(?:[!?]*\.\w+)*)");

/// The end of a name. \b doesn't work, because it doesn't count the vowel signs of many alphabets as part of a word.
inline const QString nameEnd = QStringLiteral(R"((?![\w\p{M}]))");

/// Compiles a pattern in which ^ and $ match at every line. Recently used patterns are cached.
QRegularExpression pattern(const QString& text);
/// A pattern for any of these names. Without names, it never matches.
QString anyOf(const QStringList& names);
/// What the first group captures in each match, without duplicates.
QStringList captures(const ScannedCode& source, const QString& pattern);

/// A pattern for fields that pass this test in every model that has them. Leaves out a field if a type in the source
/// has one with the same name, because there's no telling which one is meant.
QString fieldsMatching(const ScannedCode& source, const QList<EntityDefinition>& models,
                       const std::function<bool(const FieldDefinition&)>& test);
/// Like `fieldsMatching`, for fields of this kind. `isRequired` limits them to required or optional ones.
QString fieldsOf(const ScannedCode& source, const QList<EntityDefinition>& models, FieldType::Kind kind,
                 std::optional<bool> isRequired = {});

/// The code of the statement before this position, with empty brackets: "Column()" before a brace.
QString headOf(const ScannedCode& source, qsizetype position);
/// The opening brace of the innermost block around this position, or -1 at the top level.
qsizetype enclosingBlock(const ScannedCode& source, qsizetype position);
/// Whether a declaration is in scope at a later position.
bool isInScope(const ScannedCode& source, qsizetype declaration, qsizetype use);
/// The first position from here on that isn't whitespace.
qsizetype skipWhitespace(const ScannedCode& source, qsizetype position);
/// The whitespace at the beginning of this position's line.
QString indentationAt(const ScannedCode& source, qsizetype position);
} // namespace CodeSearch
