#pragma once

#include <QProcess>

/// A program that serves a test. It ends with the test, even if the test is killed.
class ServerProcess : public QProcess
{
public:
    ~ServerProcess() override { end(); }

    void launch(const QString& program, const QStringList& arguments);
    void end();

    /// From `hang` to `wake`, the program accepts connections but doesn't answer.
    void hang();
    void wake();
};
