#pragma once

#include "base/EnumTable.h"

#include <QList>
#include <QString>

/// What the Writing Coach does with the text: one of its own actions, or whatever the user asks for.
struct RewriteAction
{
    enum Kind { professional, concise, fixGrammar, friendly, assertive, custom };

    Kind kind;
    /// The user's words, only for `custom`.
    QString instruction;

    RewriteAction(Kind kind, QString instruction = {}) : kind(kind), instruction(std::move(instruction)) {}

    /// "Fix Grammar". The settings and the memory use this name, too.
    QString name() const;
    static QString buildRewritePrompt(const QString& text, const RewriteAction& action);
    /// The actions that are named in a list like "Concise,Friendly", in the order of their buttons. All five if the
    /// list doesn't name any.
    static QList<Kind> visibleKinds(const QString& names);

    bool operator==(const RewriteAction&) const = default;
};

struct RewriteActionInfo
{
    RewriteAction::Kind kind;
    QStringView name;
    QStringView emoji;
    QStringView instruction;

    /// The label of its button and its check box.
    QString title() const { return emoji.toString() + u' ' + name.toString(); }
};

/// The actions that work without the user's words, in the order of their buttons.
inline constexpr RewriteActionInfo rewriteActions[] = {
    {RewriteAction::professional, u"Professional", u"🎩",
     u"Rewrite this text in a professional, polished tone. Preserve the original meaning and key information."},
    {RewriteAction::concise, u"Concise", u"✂️",
     u"Make the following text more concise. Remove unnecessary words while keeping the full meaning."},
    {RewriteAction::fixGrammar, u"Fix Grammar", u"✏️",
     u"Fix all grammar, spelling, and punctuation errors in the following text. Preserve the original tone and "
     u"meaning."},
    {RewriteAction::friendly, u"Friendly", u"🤗",
     u"Rewrite the following text in a warm, friendly, conversational tone."},
    {RewriteAction::assertive, u"Assertive", u"💪",
     u"Rewrite the following text in a confident, direct, and assertive tone. Be decisive and clear."},
};
static_assert(isInEnumOrder(rewriteActions, &RewriteActionInfo::kind));
