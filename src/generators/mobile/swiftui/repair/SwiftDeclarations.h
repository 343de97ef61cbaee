#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes over the types and constants that a Swift file declares.
namespace SwiftDeclarations {
/// An unwrapped model whose field is then changed is a variable.
QString fixIfLetMutation(const ScannedCode& source, const RepairContext& context);
/// A view model that is observed, or publishes, is an `ObservableObject`.
QString fixInventedStateObjects(const ScannedCode& source, const RepairContext&);
/// Of two structs or classes with one name in one scope the second goes, with its body.
QString removeDuplicateTypes(const ScannedCode& source, const RepairContext&);
/// In an app with an entity Task that word means its model, except where it is the language's own.
QString fixTaskTypeConflict(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftDeclarations
