#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes over the types and constants that a Swift file declares.
namespace SwiftDeclarations {
/// An unwrapped model has to be a variable if one of its fields is changed.
QString fixIfLetMutation(const ScannedCode& source, const RepairContext& context);
/// A view model has to be an `ObservableObject` if it's observed or publishes something.
QString fixInventedStateObjects(const ScannedCode& source, const RepairContext&);
/// If two structs or classes in one scope have the same name, removes the second one with its body.
QString removeDuplicateTypes(const ScannedCode& source, const RepairContext&);
/// If the app has an entity Task, this word means its model, except where it's Swift's own Task.
QString fixTaskTypeConflict(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftDeclarations
