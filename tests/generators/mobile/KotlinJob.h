#pragma once

#include "generators/JobWithTools.h"
#include "generators/mobile/kotlin/KotlinStack.h"

#include <QDir>

using namespace Qt::StringLiterals;

/// Generates the example's app with a model that completes it, as if on another computer. At first, that computer
/// doesn't have Android tools.
struct KotlinJob : JobWithTools
{
    const QTemporaryDir machine;
    const QString sources = u"app/src/main/kotlin/org/acme/shelf/"_s;

    static QString screen(const QString& name)
    {
        return uR"(```kotlin
// Track package deliveries
package org.acme.shelf.screens

import org.acme.shelf.AppService

@Composable
fun %1(onNavigate: (String) -> Unit = {}) {
    val query by remember { mutableStateOf("") }
    TextField(value = query, onValueChange = { query = it })
    Button(onClick = { onNavigate("AddBookScreen") }) { Text("Add") }
    LazyColumn(modifier = Modifier.padding(8.dp)) {
        items(AppService.getAllBooks()) { book -> Text(book.notes) }
    }
}
```)"_s.arg(name);
    }

    KotlinJob() : JobWithTools(u"kotlin"_s)
    {
        // These would otherwise lead the search for tools to the computer that runs the tests.
        for (const char* name : {"JAVA_HOME", "ANDROID_HOME", "ANDROID_SDK_ROOT"})
            qunsetenv(name);
        request.bundleId = u"org.acme.shelf"_s;
        replies = {{u"fun ShelfScreen("_s, screen(u"ShelfScreen"_s)},
                   {u"fun AddBookScreen("_s, screen(u"AddBookScreen"_s)},
                   {u"Generate a README"_s, u"# Book Shelf"_s}};
        // 127 is the shell's status for a command that doesn't exist.
        standIn(u"gradle"_s, "exit 127");
        standIn(u"kotlin"_s, "exit 127");
    }

    void addJdk(const QString& home, const QByteArray& script = {}) const
    {
        writeFile(machine.filePath(home + u"/bin/java"_s), "#!/bin/bash\n" + script, ownerOnly | QFileDevice::ExeOwner);
        // A Java home without javac is only a runtime, and the search for a JDK skips it.
        writeFile(machine.filePath(home + u"/bin/javac"_s), "");
    }
    /// Adds Android's tools. `build` is the script that runs when the project's own wrapper starts a build.
    void addTools(const QByteArray& build) const
    {
        standIn(u"gradle"_s, "echo 'Gradle 8.10.2'; [ $1 = wrapper ] || exit 0\n"
                             "mkdir -p gradle/wrapper; echo jar >gradle/wrapper/gradle-wrapper.jar");
        // The project's wrapper starts java, so this script plays the whole Gradle build.
        addJdk(u"usr/lib/jvm/java-17"_s, build);
        QDir(machine.path()).mkpath(u"opt/android-sdk/platform-tools"_s);
    }

    GenerationStats generate()
    {
        return JobWithTools::generate(
            [&](auto design) { return Stacks{std::make_shared<KotlinStack>(design, machine.path())}; });
    }
};
