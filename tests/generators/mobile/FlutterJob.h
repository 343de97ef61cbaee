#pragma once

#include "generators/JobWithTools.h"

using namespace Qt::StringLiterals;

/// Generates the example's app with a model that completes it, and tools that don't find any errors.
struct FlutterJob : JobWithTools
{
    static QString screen(const QString& name, const QString& imports = {})
    {
        return uR"(```dart
import 'package:flutter/material.dart';
%2
class %1 extends StatelessWidget {
  Widget build(BuildContext context) => InkWell(
    onTap: () => Navigator.push(context, MaterialPageRoute(builder: (_) => const AddBookScreen())),
    child: Text(book.notes, maxLines: 1),
  );
}
```)"_s.arg(name, imports);
    }

    FlutterJob() : JobWithTools(u"flutter"_s)
    {
        replies = {{u"class ShelfScreen "_s, screen(u"ShelfScreen"_s)},
                   {u"class AddBookScreen "_s, screen(u"AddBookScreen"_s)},
                   {u"Generate a README"_s, u"# Book Shelf"_s}};
        standInForFlutter("");
        standInForAnalyzer("echo 'No issues found!'");
    }

    /// Creates a `flutter` script that first runs these commands. Like the real tool, it only writes missing files.
    void standInForFlutter(const QByteArray& first) const
    {
        standIn(u"flutter"_s, first + R"(
            [ $1 = --version ] && echo 'Flutter 3.24.3 • channel stable'
            [ $1 = create ] || exit 0
            mkdir -p lib test
            for file in pubspec.yaml README.md lib/main.dart test/widget_test.dart; do
                [ -e $file ] || echo sample >$file
            done)");
    }
    void standInForAnalyzer(const QByteArray& script) const
    {
        standIn(u"dart"_s, "[ $1 = analyze ] || { echo 'Dart SDK version: 3.5.3 (stable)'; exit; }\n" + script);
    }
};
