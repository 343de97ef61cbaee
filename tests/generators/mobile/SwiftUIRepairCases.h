/*
 * Holds the data for testing Swift repairs: a set of entities, code that the chain of passes has
 * to repair, and code that is repaired with the help of a compiler message. The entities and the
 * cases belong together, because expected names, default values and argument orders follow from
 * the fields. An entry with a single text expects no change, and these entries matter as much as
 * the others, since they show where a repair has to stop. When a field or its type changes, the
 * expected texts that use it have to change too.
 */
#pragma once

#include "RepairCases.h"

/// Swift code before and after the repairs. One suite compares the texts, and another parses them.
namespace SwiftUIRepairCases {
// Task has the name of a type in Swift's concurrency library, so the expected code calls it
// TaskItem. The optional fields decide where a fallback is added: details gets an empty string and
// isDone gets false, while the required title stays as it is. Of the dates, dueDate is optional
// and createdAt is required, so one comparison has to be wrapped in map and the other unwrapped.
// Product has a name but no title, which makes a title argument wrong there and right for the
// other two.
inline const char* const entities = R"([
    {"name": "Task", "fields": [{"name": "title", "type": "string"}, {"name": "priority", "type": "number"},
        {"name": "status", "type": "string"}, {"name": "dueDate", "type": "date", "required": false},
        {"name": "isDone", "type": "boolean", "required": false}]},
    {"name": "Note", "fields": [{"name": "title", "type": "string"}, {"name": "createdAt", "type": "date"},
        {"name": "details", "type": "string", "required": false}]},
    {"name": "Product", "fields": [{"name": "name", "type": "string"}, {"name": "price", "type": "number"},
        {"name": "inStock", "type": "boolean"}]}])";

// Goes in front of both texts of a chain case. Without an import, a repair can add one, as for
// code that uses Date, and each expected text would have to include it.
inline const std::string header = "import SwiftUI\n";

// An initializer follows the entity's fields: Task(fieldName: "A", status: s) gets title for the
// unknown label and priority: 1 for the missing required number, while the missing optional fields
// are left out. Labels that fit no field, such as createdAt for a task, are dropped, and arguments
// are put in the order of the fields. Missing braces are added at the end: HomeView opens three
// and closes one, so two follow, and the brace in its string doesn't count. Types declared in the
// code win over the entities, so the details of Draft get no fallback.
inline const RepairCase ofChain[] = {
    {"let a = f(.5, x, .25, pair.0, \"(.5\")", "let a = f(0.5, x, 0.25, pair.0, \"(.5\")"},
    {"@Observable struct HomeView {\nvar body: some View { NavigationView { Text(\"{\") }",
     "struct HomeView: View {\nvar body: some View { NavigationStack { Text(\"{\") }\n}\n}"},
    {"if let note = note { note.title = a }\nif let note = note { a = note.title }",
     "if var note = note { note.title = a }\nif let note = note { a = note.title }"},
    {"let a = all.filter { !$0.details.isEmpty && $0.details.contains(b) && !$0.title.isEmpty }",
     "let a = all.filter { !($0.details ?? \"\").isEmpty && ($0.details ?? \"\").contains(b) && !$0.title.isEmpty }"},
    {"let a = [Text(note.details), Text(note.details ?? b), Text(note.title), Text(\"note.details\")]",
     "let a = [Text(note.details ?? \"\"), Text(note.details ?? b), Text(note.title), Text(\"note.details\")]"},
    {"if a && task.isDone { b = task.isDone ? 1 : 2 }",
     "if a && (task.isDone ?? false) { b = (task.isDone ?? false) ? 1 : 2 }"},
    {"struct Draft {\nvar details = \"\"\nvar isDone = false\nvar dueDate = Date()\n}\n"
     "let a = !draft.details.isEmpty && draft.isDone && isToday(draft.dueDate)"},
    {"if a && task.isDone == true && item.inStock { b = self.details.isEmpty }"},
    {"let a = field\n    .textContentType(.body)\n    .textContentType(.name)",
     "let a = field\n    .textContentType(.name)"},
    {"NoteService.shared.saveNote(note: n)\nAppService.saveTask(t)\nsaveNote(note: n)",
     "AppService.shared.saveNote(n)\nAppService.shared.saveTask(t)\nsaveNote(note: n)"},
    {"badgeService.updateBadge(count: 1)\nAppService.shared.deleteNote(at: i)\n"
     "extension AppService { func deleteNote(at i: Int) { } }"},
    {"struct A { @StateObject private var data = AppService.shared }\nstruct B { @Environment(AppService.self) var "
     "data }",
     "struct A { private let data = AppService.shared }\nstruct B { private let data = AppService.shared }"},
    {"struct A {\n@EnvironmentObject var appService: AppService\nvar b = Optional<Int>.none()\n}",
     "struct A {\nprivate let appService = AppService.shared\nvar b = Optional<Int>.none\n}"},
    {"class AViewModel { @Published var a = 1 }\n@Observable class BState { var a = 1 }\nclass CState { }",
     "class AViewModel: ObservableObject { @Published var a = 1 }\n@Observable class BState { var a = 1 }\nclass "
     "CState { }"},
    {"struct A {\n@Environment(\\.presentationMode) var mode\nfunc f() { mode.wrappedValue.dismiss() }\n}",
     "struct A {\n@Environment(\\.dismiss) private var dismiss\nfunc f() { dismiss() }\n}"},
    {"struct A {\n@Environment(\\.presentationMode) var mode\nvar b: Bool { mode.wrappedValue.isPresented }\n}"},
    {"struct A {\nstruct Row { }\n}\nstruct Row { }\nstruct A { var b = 1 }",
     "struct A {\nstruct Row { }\n}\nstruct Row { }"},
    {"func f(a: [Task], b: Task) -> Task { b }", "func f(a: [TaskItem], b: TaskItem) -> TaskItem { b }"},
    {"let a: Task<Void, Never>? = Task(priority: .high) { Task.yield() }\nlet b = Task { }"},
    {"let a = Task(fieldName: \"A\", status: s)", "let a = TaskItem(title: \"A\", priority: 1, status: s)"},
    {"let a = TaskItem(name: n, level: 2, state: \"Open\", createdAt: Date())",
     "let a = TaskItem(title: n, priority: 2, status: \"Open\")"},
    {"let a = Note(\n    details: f(a, b),\n    title: t\n)",
     "let a = Note(\n    title: t,\n    createdAt: Date(),\n    details: f(a, b)\n)"},
    {"let a = Product(title: t, otherField: p, status: inStock)",
     "let a = Product(name: t, price: p, inStock: inStock)"},
    {"let a = [Note(title: t, createdAt: d.formatted()), Text(d.formatted())]",
     "let a = [Note(title: t, createdAt: d), Text(d.formatted())]"},
    {"func saveNote(_ item: Note) { f(Note(title: t, createdAt: Date()), Product(title: t)) }"},
    {"func f(a: Int, date: Date()) { }", "func f(a: Int, date: Date = Date()) { }"},
    {"let a = all.filter { isSameDay($0.dueDate, day) }.filter { $0.createdAt.map { isSameDay($0, Date()) } ?? false }",
     "let a = all.filter { $0.dueDate.map { isSameDay($0, day) } ?? false }.filter { isSameDay($0.createdAt, Date()) "
     "}"},
    {"let a = !isToday(task.dueDate)", "let a = !(task.dueDate.map { isToday($0) } ?? false)"},
    {"struct A {\n@State private var day: Date? = nil\n@State private var color = \"\"\n"
     "var b = [DatePicker(t, selection: $day, displayedComponents: .dateAndTime), ColorPicker(t, selection: "
     "$color)]\n}",
     "struct A {\n@State private var day: Date = Date()\n@State private var color: Color = .white\n"
     "var b = [DatePicker(t, selection: $day, displayedComponents: [.date, .hourAndMinute]), ColorPicker(t, selection: "
     "$color)]\n}"},
    {"let a = [AddTaskView(tasks: $tasks), AddTaskView(onSave: { save() }), RowView(task: $task)]",
     "let a = [AddTaskView(), AddTaskView(onSave: { save() }), RowView(task: $task)]"},
    {"let a = AddressView(address: home)"},
    {"func f() -> Double { return .5 }", "func f() -> Double { return 0.5 }"},
    {"struct AddTaskView {\n@Binding var all: [Note]\n@Binding var isOn: Bool\n@Binding var one: Note\n}\n"
     "struct RowView {\n@Binding var one: Note\n}",
     "struct AddTaskView {\n@State private var all: [Note] = []\n@State private var isOn: Bool = false\n"
     "@State private var one: Note? = nil\n}\nstruct RowView {\n@Binding var one: Note\n}"},
};

/// Repairs that need the compiler's message.
inline const std::pair<const char*, RepairCase> ofErrors[] = {
    {"instance member 'items' cannot be used on type 'A'",
     {"class A {\nprivate var items = 1\nvar other = 2\nstatic func f() {\nlet items = 3\n}\n}",
      "class A {\nprivate static var items = 1\nvar other = 2\nstatic func f() {\nlet items = 3\n}\n}"}},
    {"ambiguous use of 'background'", {"let a = b.background(Color.red)", "let a = b.background(.red)"}},
    {"'navigationBarTitle' is unavailable",
     {"let a = b.navigationBarTitle(t, displayMode: .inline)",
      "let a = b.navigationTitle(t).navigationBarTitleDisplayMode(.inline)"}},
    {"'navigationBarItems' is unavailable", {"let a = b.navigationBarItems(trailing: c)"}},
};
} // namespace SwiftUIRepairCases
