/*
 * Builds a real zip file for the import tests by running a short Python script when an object is
 * created. The static members supply a small valid project for Maven or Gradle, which tests pass
 * on as `files`, possibly changed. The archive lies in a temporary folder, so it exists only as
 * long as the object.
 */
#pragma once

#include "base/Files.h"
#include "base/process/Process.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

/// An archive like those from Spring Initializr, with the project in the folder "demo".
struct SpringArchive
{
    static inline const QString applicationPath = QStringLiteral("src/main/java/org/acme/shop/ShopApplication.java");
    static inline const QByteArray application =
        "package org.acme.shop;\n\nimport org.springframework.boot.autoconfigure.SpringBootApplication;\n\n"
        "@SpringBootApplication\npublic class ShopApplication {}\n";
    // The empty `dependencies` elements, one for managed versions and one in a comment, come
    // before the real one, so a simple text search would find the wrong place. H2 is present for
    // tests only.
    static inline const QByteArray pom = R"(<?xml version="1.0" encoding="UTF-8"?>
<project xmlns="http://maven.apache.org/POM/4.0.0">
	<parent><groupId>org.springframework.boot</groupId><version>3.4.1</version><relativePath/></parent>
	<groupId>org.acme</groupId><artifactId>shop</artifactId><name>Café</name>
	<properties><java.version>21</java.version></properties>
	<dependencyManagement><dependencies></dependencies></dependencyManagement>
	<!-- <dependencies></dependencies> -->
	<dependencies>
		<dependency><groupId>org.springframework.boot</groupId><artifactId>spring-boot-starter-web</artifactId></dependency>
		<dependency><groupId>com.h2database</groupId><artifactId>h2</artifactId><scope>test</scope></dependency>
	</dependencies>
</project>
)";
    static inline const QByteArray gradle = R"(plugins {
	id 'org.springframework.boot' version '3.4.1'
}
group = 'org.acme'
java { toolchain { languageVersion = JavaLanguageVersion.of(21) } }
dependencies {
	implementation 'org.springframework.boot:spring-boot-starter-web'
	testImplementation 'com.h2database:h2'
}
)";

    // Must be declared before `path`, whose initializer uses it.
    QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("demo [1].zip"));

    /// `more` is Python code that adds entries to `archive` that couldn't exist in a folder.
    explicit SpringArchive(const QMap<QString, QByteArray>& files, const QString& more = {})
    {
        // After the script, the arguments are the archive's path and then names and texts in turn,
        // hence the slices from 2 and 3 in steps of two. The script ends with a line break and a
        // space, which puts `more` inside the `with` block while the archive is still open.
        QStringList arguments = {
            QStringLiteral("-c"),
            QStringLiteral(
                "import sys, zipfile\n"
                "with zipfile.ZipFile(sys.argv[1], 'w', zipfile.ZIP_DEFLATED) as archive:\n"
                " for name, text in zip(sys.argv[2::2], sys.argv[3::2]): archive.writestr('demo/' + name, text)\n ") +
                more,
            path};
        for (const auto& [name, text] : files.asKeyValueRange())
            arguments << name << QString::fromUtf8(text);
        // `ASSERT_TRUE` contains a return statement with a value and can't be used in a
        // constructor.
        EXPECT_TRUE(await(runProcess({QStringLiteral("/usr/bin/python3"), arguments})).succeeded());
    }
};
