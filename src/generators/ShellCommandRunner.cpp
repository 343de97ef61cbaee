#include "generators/ShellCommandRunner.h"

#include "base/Files.h"

using namespace Qt::StringLiterals;

namespace {
constexpr std::chrono::minutes defaultLimit(15);

/// Loads the user's profile and nvm, and adds the usual folders of developer tools to PATH. None of this can fail, and
/// whatever it prints is discarded, because it isn't the tool's output.
const QString shellPrefix =
    uR"({ source ~/.zshrc || source ~/.bashrc || source ~/.bash_profile || true; } >/dev/null 2>&1; )"
    uR"(export NVM_DIR="$HOME/.nvm"; [ -s "$NVM_DIR/nvm.sh" ] && source "$NVM_DIR/nvm.sh" >/dev/null 2>&1 || true; )"
    uR"(export PATH="$PATH:$HOME/flutter/bin:$HOME/development/flutter/bin:$HOME/.pub-cache/bin:/usr/local/bin:)"
    uR"(/opt/homebrew/bin:$HOME/.nvm/versions/node/$(ls -1 $HOME/.nvm/versions/node 2>/dev/null | tail -1)/bin"; )"_s;
} // namespace

Task<ProcessResult> ShellCommandRunner::run(QStringList command, QString folder,
                                            std::optional<std::chrono::milliseconds> limit, std::stop_token stop)
{
    // The folder and the command are arguments of the script, so nothing in them is run as code.
    ProcessCommand shell = ProcessCommand::shell(shellPrefix + uR"(cd "${0:-.}" && "$@")"_s);
    shell.arguments << folder << command;
    ProcessResult result =
        co_await runProcess(shell, {.mergesErrors = true, .limit = limit.value_or(defaultLimit)}, stop);
    // If the disk is full, changing the project's files wouldn't help.
    if (!result.succeeded() && result.output.toLower().contains("no space left on device"))
        throw FileError(FileError::Kind::failed, command.first(), qt_error_string(ENOSPC));
    co_return result;
}

Task<bool> ShellCommandRunner::finds(QString tool, std::stop_token stop)
{
    co_return (co_await run({u"type"_s, u"-P"_s, tool}, {}, {}, stop)).succeeded();
}

QString ShellCommandRunner::timedOutText(std::optional<std::chrono::seconds> limit)
{
    return u"Command timed out after %1 seconds"_s.arg(limit.value_or(defaultLimit).count());
}
