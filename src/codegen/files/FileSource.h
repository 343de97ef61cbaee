#pragma once

#include <optional>
#include <QStringList>
#include <variant>

/// A text from a template or a rule. It is written as it is: no model is asked, and `Stack::accept` doesn't see it.
struct FixedText
{
    QString text;
    /// Only for settings, which people edit: the lines that any order for this project may get.
    QString usual = {};
};

/// Prompts for the whole file, each simpler than the one before. The first usable reply is taken.
struct Ladder
{
    QStringList prompts;
    /// Written when no reply is usable, and the file counts as failed unless it is the README. Without one the user is
    /// asked what to do.
    std::optional<QString> placeholder = {};
};

/// A part of a skeleton that the model writes. It is asked twice at most, in a `Decomposition` once.
struct Gap
{
    QString marker; ///< the text that the reply replaces, which may be the whole skeleton
    QString prompt;
    QString standIn;   ///< replaces it when no reply is usable, and the file counts as failed
    QString name = {}; ///< of an operation, for the log
};

/// A text from a template with gaps, which are filled in their order.
struct Skeleton
{
    QString text;
    QList<Gap> gaps;
};

/// Where the text of a file comes from.
using FileSource = std::variant<FixedText, Skeleton, Ladder>;

/// What is done about a file that the check rejects.
struct Repair
{
    std::optional<FileSource> source = {};       ///< of its new text; without one the file stays as it is
    QString note = {};                           ///< a line for the log, such as why it stays
    std::optional<QString> withSyntaxFixes = {}; ///< is written first, and stays if the source gives no text
};
