#pragma once

#include "base/Json.h"
#include "base/process/Process.h"
#include "support/Await.h"
#include "support/NpmPackages.h"

#include <QJsonArray>

/// The sources that tree-sitter can't parse, each with the place of its first error; empty when all are sound. The
/// language is dart, kotlin, swift, typescript or tsx.
inline std::string syntaxErrors(const QString& language, const QStringList& sources)
{
    const QString folder = QStringLiteral("tests/generators/mobile/slow/grammars");
    // The optimizing compiler of WebAssembly takes minutes and gigabytes for Swift's grammar.
    const ProcessResult node = await(
        runProcess({.program = QStringLiteral("node"),
                    .arguments = {QStringLiteral("--liftoff-only"), folder + QStringLiteral("/parse.js"), language},
                    .environment = {{QStringLiteral("NODE_PATH"), NpmPackages(folder).modules()}}},
                   {.input = Json::compact(QJsonArray::fromStringList(sources)), .joinsErrors = true}));
    return node.output.toStdString() + (node.succeeded() ? "" : "The parser failed.");
}
