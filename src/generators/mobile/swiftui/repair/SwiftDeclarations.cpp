/*
 * Repairs declarations in generated Swift by searching the scanned code with patterns and
 * returning the whole text, changed or not. The passes share no state and don't call each other.
 * Two of them take names from the design's entities, so they depend on how `SwiftNames` turns
 * entities into structs. The other two go by the file alone.
 */
#include "generators/mobile/swiftui/repair/SwiftDeclarations.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/Edits.h"
#include "generators/mobile/swiftui/SwiftNames.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

QString SwiftDeclarations::fixIfLetMutation(const ScannedCode& source, const RepairContext& context)
{
    const QString fields =
        fieldsMatching(source, SwiftNames::structsOf(context.design), [](const FieldDefinition&) { return true; });
    // `\K` drops `if ` from the match, so just the word `let` is swapped. The lookahead captures
    // the name and the opening brace without consuming them.
    return source.replaced(
        pattern(uR"(\bif \Klet(?= (\w+)(?: = [\w.]+)? (\{)))"_s), [&](const QRegularExpressionMatch& match) {
            const qsizetype open = match.capturedStart(2);
            // For `if let note = note {`, this finds `note.title = a`, `note.count += 1`, and
            // `note.isDone.toggle()` in the block. The spaces around the operator keep `note.title
            // == a` from counting as a change.
            const QRegularExpression change =
                pattern(uR"((?<![\w.])%1\.%2( [-+]?= |\.toggle\())"_s.arg(match.captured(1), fields));
            return source.code().mid(open, source.matchingBracket(open) - open).contains(change) ? u"var"_s
                                                                                                 : match.captured();
        });
}

QString SwiftDeclarations::fixInventedStateObjects(const ScannedCode& source, const RepairContext&)
{
    // Capture 1 is an `@Observable` up to two words before `class`, and such a class stays as it
    // is. The brace has to follow the name, so a class that already has a superclass or protocol
    // doesn't match.
    return source.replaced(
        pattern(uR"((@Observable\s+(?:\S+\s+){0,2}?)?\bclass (\w+(?:ViewModel|State))\s*\{)"_s),
        [&](const QRegularExpressionMatch& match) {
            const qsizetype open = match.capturedEnd() - 1;
            const bool isObserved =
                source.code().mid(open, source.matchingBracket(open) - open).contains(u"@Published") ||
                source.contains(pattern(uR"(@(State|Observed|Environment)Object\b.*\b%1\b)"_s.arg(match.captured(2))));
            return isObserved && !match.hasCaptured(1) ? u"class %1: ObservableObject {"_s.arg(match.captured(2))
                                                       : match.captured();
        });
}

QString SwiftDeclarations::removeDuplicateTypes(const ScannedCode& source, const RepairContext&)
{
    const QString& code = source.code();
    // Maps a scope and a type name to the start of the first declaration. The scope is part of the
    // key because two types may each contain a nested `Row`. A third copy is compared with the
    // first one too.
    QHash<std::pair<qsizetype, QString>, qsizetype> first;
    Edits edits;
    for (
        const QRegularExpressionMatch& match : source.matches(pattern(
            uR"((?:\n\s*|\A)(?:(?:@\w+|final|private|fileprivate|public)\s+)*(?:struct|class) (?!func|var|let)(\w+)[^{}]*\{)"_s))) {
        const std::pair key{source.enclosing(match.capturedStart(1)), match.captured(1)};
        const qsizetype close = source.matchingBracket(match.capturedEnd() - 1);
        if (!first.contains(key))
            first[key] = match.capturedStart();
        // Each branch of an `#if` may declare the same type.
        else if (close >= 0 && !code.first(match.capturedStart()).sliced(first[key]).contains(pattern(u"#(if|else)"_s)))
            edits.replace(match.capturedStart(), close + 1, {});
    }
    return edits.appliedTo(source.text());
}

QString SwiftDeclarations::fixTaskTypeConflict(const ScannedCode& source, const RepairContext& context)
{
    // The position in the entity list is used for the list of structs below, so both lists must
    // have the same order.
    const qsizetype index = namesOf(context.design.entities).indexOf(u"Task");
    if (index < 0)
        return source.text();
    // With a struct called `TaskItem`, `Task(title: a)` becomes `TaskItem(title: a)`, and
    // `Task.self` becomes `TaskItem.self`. `Task.sleep`, `Task<Void, Never>`, `Task()`, and
    // `Task(priority: .high)` stay.
    const QString model = SwiftNames::structsOf(context.design)[index].name;
    // Before a brace, `Task` is a type only after a colon, an arrow, or `struct`. Otherwise, it starts a task.
    return source.replaced(
        pattern(uR"((?:\bvar \w+: |-> |struct |extension )\KTask(?= ?\{))"
                uR"(|(?<!\w|Concurrency\.)Task\b(?!<| ?\{|\.(?!self\b|ID\b)|\((\)|\s*(priority|operation):)))"_s),
        [&](const QRegularExpressionMatch&) { return model; });
}
