/*
 * Lists Dart texts with their expected repairs, in two tables for two kinds of repair. The rows of
 * ofChain need just the source and the design, while those of ofErrors also need the analyzer's
 * messages to decide what to change. Rows with a single text mark the limits of a repair: they
 * resemble a mistake but have to stay as they are. When a repair gets broader, a similar row that
 * it must not touch belongs next to it.
 */
#pragma once

#include "generators/mobile/RepairCases.h"

/// Complete Dart files before and after their repair, so that a parser can also read the results.
namespace FlutterRepairCases {
/// An expression before and after. If there's no second one, the first one is already correct.
inline RepairCase value(const std::string& before, const std::string& after = {})
{
    return {"final x = " + before + ";", "final x = " + (after.empty() ? before : after) + ";"};
}

/// For an app with two optional fields: the text `notes` and the flag `inStock`.
inline const std::vector<RepairCase> ofChain = {
    // Duplicate classes
    {"class A {\n  int a = 1;\n}\nclass A\n    extends B {\n  void f() {}\n}\nclass C {}",
     "class A {\n  int a = 1;\n}\nclass C {}"},
    {"class A {\nclass A {\n  int a = 1;\n}\n}", "class A {\n  int a = 1;\n}\n"},
    {"class A {}\nclass A {\n  void f() {", "class A {}"},
    {"class A {}\nfinal x = '''\nclass A {}\n''';"},
    // Methods without a body
    {"class A {\n  Future<void> load();\n  // void b();\n  @override\n  String c(int d);\n}",
     "class A {\n  // void b();\n}"},
    {"class B {}\nabstract class A {\n  void load();\n}\nmixin M {\n  int c();\n}"},
    // A constant and a method with the same name
    {"class A {\n  static const List<int> all = [];\n  static int all() => all[0] + all.length + small[0];\n}",
     "class A {\n  static const List<int> allData = [];\n  static int all() => allData[0] + allData.length + "
     "small[0];\n}"},
    {"class A {\n  static const int all = 1;\n}\nclass B {\n  static int all() => 1;\n}"},
    // Callbacks
    value("items.map((item, index) => Text(item))", "items.map((item) => Text(item))"),
    value("items.map((index, item) => Text(item))", "items.map((item) => Text(item))"),
    value("counts.map((k, v) => MapEntry(k, 0))"),
    value("counts.map((k, v) => entryOf(k, v))"),
    // Button styles
    value("ElevatedButton.styleFrom(side: Side(primary: a), primary: b)",
          "ElevatedButton.styleFrom(side: Side(primary: a), backgroundColor: b)"),
    value("TextButton.styleFrom(primary: a)", "TextButton.styleFrom(foregroundColor: a)"),
    value("OutlinedButton.styleFrom(primary: a)", "OutlinedButton.styleFrom(foregroundColor: a)"),
    value("GridView(primary: false, color: ColorScheme.light(primary: a))"),
    // Lookups as conditions
    value("data['on'] ? 'Yes' : 'No'", "(data['on'] ?? false) ? 'Yes' : 'No'"),
    value("Text(!widget.data['on'] ? a : b)", "Text(!(widget.data['on'] ?? false) ? a : b)"),
    value("[json['a'] ?? '', json['b']?.c, 1 == sizes[0] ? a : b, 1 > sizes[0] ? a : b, \"d[0] ? e\"]"),
    // Optional fields
    value("task.tags != null && task.tags.isNotEmpty", "task.tags?.isNotEmpty ?? false"),
    value("widget.task.tags != null && widget.task.tags.isNotEmpty && on",
          "(widget.task.tags?.isNotEmpty ?? false) && on"),
    value("on || task.tags != null && task.tags.isNotEmpty", "on || (task.tags?.isNotEmpty ?? false)"),
    value("Text(task.notes, maxLines: 1)", "Text(task.notes ?? '', maxLines: 1)"),
    value("widget.item.inStock ? 'In' : 'Out'", "(widget.item.inStock ?? false) ? 'In' : 'Out'"),
    value("Text(task.description, semanticsLabel: task.isActive ? 'On' : 'Off')"),
    // Brackets
    {"class A {\n  void f() {\n    // don't {\n    g('}');",
     "class A {\n  void f() {\n    // don't {\n    g('}');\n}\n}"},
    {"class A {\n  void f() {\n    for (;;) g([h(1);\n  }\n}",
     "class A {\n  void f() {\n    for (;;) g([h(1)]);\n  }\n}"},
    {"class A {}\n}\n// }", "class A {}\n\n// }"},
};

/// The file lib/screens/home_screen.dart, and the analyzer's messages about it.
struct Fix
{
    // Holds one message per line, which the test splits into a list. Fixes that add a required
    // argument find their place by the line number in front of the message, while other fixes
    // search the text for the name in it.
    const char* errors;
    // The second text must be completely repaired, because the test applies the same messages to
    // it again and expects no further change.
    RepairCase text;
};

inline const std::vector<Fix> ofErrors = {
    {"Target of URI doesn't exist",
     {"import 'lib/models/a.dart';\nimport \"lib/screens/b.dart\";", "import '../models/a.dart';\nimport \"b.dart\";"}},
    {"a.dart:2:3 - The named parameter 'child' is required",
     value("[TextButton(onPressed: f, child: a),\nCenter(child: TextButton(onPressed: () => g(')')\n))]",
           "[TextButton(onPressed: f, child: a),\nCenter(child: TextButton(onPressed: () => g(')')\n, child: const "
           "Text('Button')))]")},
    {"a.dart:2:1 - 'icon' is required",
     value("IconButton(\nonPressed: f,\n)", "IconButton(\nonPressed: f,\nicon: const Icon(Icons.add))")},
    {"a.dart:1:1 - 'body' is required", value("Scaffold()", "Scaffold(body: const Center(child: Text('Content')))")},
    {"a.dart:2:1 - 'child' is required", value("Center(\nwidthFactor: Scaffold())")},
    {"a.dart:7:1 - 'child' is required\n'child' is required\na.dart:99999999999999999999:1 - 'child' is required",
     value("Center()")},
    {"The named parameter 'primary' isn't defined",
     value("TextButton.styleFrom(primary: a)", "TextButton.styleFrom(foregroundColor: a)")},
    {"The getter 'close_circle' isn't defined",
     value("[Icons.close_circle_outlined, Icons.close_circle]", "[Icons.cancel_outlined, Icons.cancel]")},
    {"The getter 'caption' isn't defined",
     value("[theme.textTheme.caption, theme.textTheme\n.headline6, photo.caption]",
           "[theme.textTheme.bodySmall, theme.textTheme\n.titleLarge, photo.caption]")},
    {"The named parameter 'padding' isn't defined",
     value("SafeArea(padding: EdgeInsets.only(top: 1, left: 2), child: a)", "SafeArea(child: a)")},
    {"The returned type 'Null' isn't returnable",
     {"import 'a.dart';\nfinal x = [a.firstWhere(f), b.firstWhere((t) => t.id == id, orElse: () => null)];",
      "import 'a.dart';\nimport 'package:collection/collection.dart';\nfinal x = [a.firstWhere(f), b.where((t) => t.id "
      "== id).firstOrNull];"}},
    {"The method 'DetailScreen' isn't defined\na.dart:2:1 - 'child' is required",
     {"import 'a.dart';\nfinal x = Center();",
      "import 'a.dart';\nimport 'detail_screen.dart';\nfinal x = Center(child: const SizedBox());"}},
    {"The method 'DetailScreen' isn't defined", {"import '../screens/detail_screen.dart';"}},
    {"The method 'UnplannedScreen' isn't defined", {"import 'a.dart';"}},
};
} // namespace FlutterRepairCases
