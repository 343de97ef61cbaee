#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QStringList>

/// A project from Spring Initializr that a Java backend is built into.
struct SpringInitializerConfig
{
    JavaBuildTool buildTool = JavaBuildTool::maven;
    QString groupId = {};
    QString artifactId = {};
    QString javaVersion = {};
    QString springBootVersion = {};
    QString basePackage = {};
    QStringList dependencies = {}; ///< "group:artifact", without test dependencies
    QString applicationClassName = {};
    QString zipPath = {};
    QString extractedPath = {}; ///< the project's root within the unpacked archive

    bool operator==(const SpringInitializerConfig&) const = default;

    /// "pom.xml" or "build.gradle".
    QString buildFile() const;
    /// Files and folders that come with such a project, so they're never planned.
    QStringList importedFiles() const;
    QStringList importedDirectories() const;
    /// "Package: com.example.demo, Java 17, Maven".
    QString summary() const;
};
