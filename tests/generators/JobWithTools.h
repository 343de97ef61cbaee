#pragma once

#include "generators/backend/BackendJob.h"

/// A run in which shell scripts take the place of the framework's tools.
struct JobWithTools : BackendJob
{
    explicit JobWithTools(const QString& example) : BackendJob(example)
    {
        qputenv("PATH", m_tools.path().toUtf8() + ':' + m_path);
    }
    ~JobWithTools() { qputenv("PATH", m_path); }

    void standIn(const QString& tool, const QByteArray& script) const
    {
        writeFile(m_tools.filePath(tool), "#!/bin/bash\necho \"${0##*/} $*\" >>\"${0%/*}/calls\"\n" + script,
                  ownerOnly | QFileDevice::ExeOwner);
    }
    /// The command lines that the scripts were called with.
    std::string calls() const { return readFile(m_tools.filePath(QStringLiteral("calls"))).toStdString(); }
    /// The first prompt with these words.
    std::string promptWith(const QString& text) const { return model->prompts.filter(text).value(0).toStdString(); }

    /// The message of the error that ends the run. Empty if it succeeds.
    std::string failure()
    {
        try {
            generate();
        } catch (const Error& error) {
            return error.message().toStdString();
        }
        return {};
    }

private:
    const QByteArray m_path = qgetenv("PATH");
    const QTemporaryDir m_tools;
};
