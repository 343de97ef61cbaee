/*
 * Prepares a generation job whose model replies and command line tools are scripted. The
 * constructor pairs a phrase from each expected prompt with its reply and makes xcodebuild fail as
 * if Xcode were missing. Tests that need a build call addXcode() before they generate.
 */
#pragma once

#include "generators/JobWithTools.h"

using namespace Qt::StringLiterals;

/// Generates the example's app with a model that completes it, on a computer without Xcode.
struct SwiftUIJob : JobWithTools
{
    static QString view(const QString& name)
    {
        return uR"(```swift
struct %1: View {
    var body: some View {
        List(AppService.getAllBooks()) { book in Text(book.title).foregroundColor(.red) }
            .toolbar { NavigationLink("Add") { AddBookView() } }
    }
}
```)"_s.arg(name);
    }

    SwiftUIJob() : JobWithTools(u"swiftui"_s)
    {
        replies = {{u"struct ShelfView:"_s, view(u"ShelfView"_s)},
                   {u"struct AddBookView:"_s, view(u"AddBookView"_s)},
                   {u"Generate a README"_s, u"# Book Shelf"_s}};
        standIn(u"xcodebuild"_s, "echo \"xcode-select: error: tool 'xcodebuild' requires Xcode\"; exit 1");
        standIn(u"swift"_s, "echo 'Apple Swift version 6.1'");
    }

    void addXcode(const QByteArray& build) const
    {
        // The version query is answered first and exits, so the build script runs only for the
        // other calls.
        standIn(u"xcodebuild"_s, "[ $1 = -version ] && { echo 'Xcode 16.2'; exit; }\n" + build);
    }
};
