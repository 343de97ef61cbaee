#pragma once

#include <optional>
#include <QStringList>
#include <variant>

/// Text from a template or a rule. It's written unchanged: no model is asked, and `Stack::accept` doesn't see it.
struct FixedText
{
    QString text;
};

/// Prompts for the whole file, each simpler than the one before. The first usable reply wins.
struct Ladder
{
    QStringList prompts;
    /// Written if no reply is usable. The file then counts as failed, unless it's the README, which always needs a
    /// placeholder. Without one, the user is asked what to do.
    std::optional<QString> placeholder = {};
};

/// A part of a skeleton that the model writes. The model is asked at most twice, and in a `Decomposition` only once.
struct Gap
{
    QString marker; ///< the text that the reply replaces, which may be the whole skeleton
    QString prompt;
    QString defaultCode; ///< replaces the marker if no reply is usable; the file then counts as failed
    QString name = {};   ///< the operation's name, for the log
};

/// Text from a template, with gaps that are filled in order.
struct Skeleton
{
    QString text;
    QList<Gap> gaps;
};

/// Where the text of a file comes from.
using FileSource = std::variant<FixedText, Skeleton, Ladder>;

/// How to repair a file that the check rejects.
struct Repair
{
    std::optional<FileSource> source = {};       ///< for the new text; if empty, the file stays as it is
    QString note = {};                           ///< a line for the log, such as why the file stays as it is
    std::optional<QString> withSyntaxFixes = {}; ///< corrected text, written first; stays if `source` yields nothing
};
