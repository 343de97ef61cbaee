#pragma once

#include "ai/prompts/RewriteAction.h"
#include "base/Task.h"
#include "platform/Application.h"

#include <QPoint>

class RewritePanel;
struct ReplyText;
struct TextOrder;

/// The Writing Coach: replaces the selected text in any application with a version that a model has rewritten.
class RewriteController : public QObject
{
    Q_OBJECT

public:
    static constexpr std::chrono::milliseconds failureTime = 6s; ///< how long the panel shows a failure

    static RewriteController& shared();

    /// Opens the panel for what is selected now; without a selection nothing is shown. Ends the rewrite before it.
    void triggerRewrite();
    /// Nothing of the rewrite is pasted or shown any more.
    void cancelRewrite();

Q_SIGNALS:
    /// The panel is about to open for this application. It's empty if none is active.
    void panelOpening(const Application& target);
    /// The action has produced a text, which is about to be pasted.
    void rewritten(const RewriteAction& action);

private:
    /// Where the user was when they pressed the chord.
    struct Origin
    {
        QPoint pointer; ///< the pointer's position, or where the user is writing if that's on another screen
        std::optional<Application> target;
    };

    RewritePanel& panel();
    void showPanel(const Origin& origin);
    Task<> rewrite(Task<> keyboardIsBack, std::stop_token stop);
    /// Nothing when the user wants none of it.
    Task<std::optional<ReplyText>> runRewriteWithJudge(QString prompt, TextOrder asked, Origin origin,
                                                       std::stop_token stop);
    Task<> fail(QString message, Origin origin, std::stop_token stop);

    RewritePanel* m_panel = nullptr; ///< made when it is first wanted
    std::stop_source m_current;      ///< of the newest rewrite
};
