#pragma once

#include "ai/prompts/RewriteAction.h"
#include "base/Task.h"
#include "platform/Application.h"

#include <QPoint>

class RewritePanel;
struct ReplyText;
struct WritingRequest;

/// The Writing Coach: replaces the selected text in any application with a version that a model has rewritten.
class RewriteController : public QObject
{
    Q_OBJECT

public:
    static constexpr std::chrono::milliseconds failureTime = 6s; ///< how long the panel shows a failure

    static RewriteController& shared();

    /// Opens a panel for the selected text. If nothing is selected, nothing is shown. Rewrites that have already
    /// started continue.
    void triggerRewrite();

Q_SIGNALS:
    /// The panel is about to open. `target` is empty if no application is active.
    void panelOpening(const Application& target);
    void panelCancelled();
    /// The action has produced text, which is about to be pasted.
    void rewritten(const RewriteAction& action);

private:
    /// Where the user was when they pressed the chord.
    struct Origin
    {
        QPoint pointer; ///< the pointer's position, or where the user is writing if that's on another screen
        std::optional<Application> target;
    };

    static void showPanel(RewritePanel& panel, const Origin& origin);
    Task<> rewrite(Task<> focusReturned, std::stop_source source);
    /// Returns nothing if the user rejects or cancels the rewrite, or asks for more than one retry.
    static Task<std::optional<ReplyText>> runRewriteWithJudge(RewritePanel& panel, QString prompt,
                                                              WritingRequest request, Origin origin,
                                                              std::stop_token stop);
    static Task<> fail(RewritePanel& panel, QString message, Origin origin, std::stop_token stop);

    std::stop_source m_pendingRewrite; ///< stops the rewrite that is still waiting for the user's choice
};
