#pragma once

#include "base/Task.h"

#include <QString>

/// What this machine has to build an Android app with; empty is what it lacks.
struct AndroidTools
{
    QString gradleVersion = {};
    QString javaHome = {};
    QString sdk = {};

    /// The usual places are sought below `root`, which only tests give.
    static Task<AndroidTools> find(QString root, std::stop_token stop);
    static QString findJavaHome(const QString& root);
    /// Only a folder with platform-tools is one.
    static QString findAndroidSdk(const QString& root);
    /// "2.0.21"; empty without a compiler, which no build needs.
    static Task<QString> getKotlinVersion(std::stop_token stop);
};
