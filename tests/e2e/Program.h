#pragma once

#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

/// The built program, used from outside: with a home of its own, in the X session of the test.
class Program
{
public:
    Program();
    ~Program();

    void start();
    /// As a user does who doesn't see that it runs. That process ends by itself.
    void startAgain();
    /// False when it still runs after ten seconds.
    bool hasEnded();
    /// From the next dictation on. The usual engine takes many seconds to load under the sanitizers.
    void listenWithPocketSphinx(bool isOn = true);
    int exitCode() const { return m_process.exitCode(); }
    qint64 processId() const { return m_process.processId(); }

    QString home() const { return m_home.path(); }

private:
    QTemporaryDir m_home;
    QProcess m_process;
};

/// What a tool such as xdotool prints, without its last line break.
QString output(const QString& tool, const QStringList& arguments);

/// Asks again and again; false when it isn't so after ten seconds.
template <typename Condition> bool eventually(Condition condition)
{
    QElapsedTimer time;
    time.start();
    while (!condition()) {
        if (time.elapsed() > 10'000)
            return false;
        QThread::msleep(10);
    }
    return true;
}
