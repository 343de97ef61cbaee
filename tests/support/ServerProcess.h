#pragma once

#include <QProcess>

/// A program that serves a test and ends with it, also when the test is killed.
class ServerProcess : public QProcess
{
public:
    ~ServerProcess() override { end(); }

    void launch(const QString& program, const QStringList& arguments);
    void end();

    /// Between these two it takes calls and answers none.
    void hang();
    void wake();
};
