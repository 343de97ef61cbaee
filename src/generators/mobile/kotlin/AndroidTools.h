#pragma once

#include "base/Task.h"

#include <QString>

/// What this computer has for building an Android app. Whatever is missing is empty.
struct AndroidTools
{
    QString gradleVersion = {};
    QString javaHome = {};
    QString sdk = {};

    /// Looks in the usual places below `root`, which only tests set.
    static Task<AndroidTools> find(QString root, std::stop_token stop);
    static QString findJavaHome(const QString& root);
    /// An SDK has to have a folder called platform-tools.
    static QString findAndroidSdk(const QString& root);
    /// "2.0.21". Empty without a compiler, which the build doesn't need.
    static Task<QString> getKotlinVersion(std::stop_token stop);
};
