#pragma once

#include "base/Json.h"
#include "base/process/Process.h"
#include "support/Await.h"
#include "support/NpmPackages.h"

#include <QJsonArray>

/// The sources that tree-sitter can't parse, with the position of the first error in each. Empty if there are none. The
/// language is dart, kotlin, swift, typescript, or tsx.
inline std::string syntaxErrors(const QString& language, const QStringList& sources)
{
    const QString folder = QStringLiteral("tests/generators/mobile/slow/grammars");
    // WebAssembly's optimizing compiler would take minutes and gigabytes for Swift's grammar.
    const ProcessResult node = await(
        runProcess({.program = QStringLiteral("node"),
                    .arguments = {QStringLiteral("--liftoff-only"), folder + QStringLiteral("/parse.js"), language},
                    .environment = {{QStringLiteral("NODE_PATH"), NpmPackages(folder).modules()}}},
                   {.input = Json::compact(QJsonArray::fromStringList(sources)), .mergesErrors = true}));
    return node.output.toStdString() + (node.succeeded() ? "" : "The parser failed.");
}
