#pragma once

#include "ai/AIServiceError.h"
#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyText.h"
#include "base/OneAtATime.h"
#include "dictation/Route.h"
#include "dictation/TextDelivery.h"

#include <QObject>

/// Finds out what a transcript is for, and passes it to the feature that answers it.
class PasteManager : public QObject
{
    Q_OBJECT

public:
    static PasteManager& shared();

    /// The first matching route answers. If there's none, the text is formatted and pasted.
    void setRoutes(QList<Route> routes) { m_routes = std::move(routes); }

    /// A place in the queue. If the user begins to speak now, their text arrives before those of later requests.
    Task<OneAtATime::Turn> takePlace() { return m_turns.turn(); }
    /// Waits for earlier transcripts, unless one of them is waiting for the user, and ends when this one has been
    /// answered. After a stop, nothing is pasted or shown. If a route throws an error, it's shown to the user and
    /// thrown again. For a few seconds, the user can say that the words were meant for something else.
    Task<> processAndPasteText(Transcript transcript, std::stop_token stop,
                               Task<OneAtATime::Turn> place = shared().takePlace());
    /// Whether the next transcript would have to wait.
    bool isAnswering() const { return !m_currentTurn.expired(); }

    /// The requests that are being answered: typed lines, and spoken words that ask for an action.
    QStringList unansweredRequests() const;

    /// For words that may not have been meant for Quorin. For a few seconds, the user can have them pasted as text.
    void offerAsText(const Transcript& transcript);

    /// Pastes the text from a model. Text that probably isn't what the user wanted (`isDoubtful`) is only shown, and
    /// the user can decide to use it. In that case, returns false without waiting for the decision.
    static Task<bool> pasteReply(Transcript transcript, ReplyText reply, std::stop_token stop = {},
                                 TextDelivery::Way way = TextDelivery::Way::editorOrKeys);

Q_SIGNALS:
    /// The answer to the current transcript gets its own window, so the next one doesn't have to wait for it.
    void nextMayBegin();
    /// The user has dictated or typed these words, whether or not they're answered.
    void heard(const Transcript& transcript);
    /// The user wants this transcript to be processed again, either in the same way or for another purpose.
    void retryRequested(const Transcript& transcript);
    /// The user has started to dictate or type a command. `target` is empty if no application is active.
    void targetChosen(const Application& target);
    /// A model has turned dictated or typed words into finished text.
    void formatted(const QString& input, const QString& output, const FormattingContext& context);

private:
    /// The route for these words, or the end of the list if they're text.
    QList<Route>::const_iterator routeFor(const Transcript& transcript) const;
    Task<> route(Transcript transcript, std::stop_token stop);
    /// Lets a model finish the text. If the model thinks that the words aren't text, pastes nothing, and returns what
    /// they're for.
    Task<std::optional<Transcript::Purpose>> formatAndPaste(Transcript transcript, std::stop_token stop);
    /// Offers to treat the words as a request after this text was pasted for them.
    void offerAsRequest(Transcript transcript, const QString& pasted);
    /// Offers to treat the words as something else. If the user accepts, `begun` stops what the words have started.
    void offerAs(Transcript::Purpose purpose, Transcript transcript, std::stop_source begun = {});
    /// What to paste if no model has finished the text. Empty if the words would replace the selected text, if a typed
    /// line is a request, or if the user can get Ollama to work again. In these cases, the words go to the clipboard,
    /// and an alert says why. This function doesn't wait until the user has closed it. If the user has decided not to
    /// send the text, the words are only offered to them again.
    QString textWithoutModel(const AIServiceError& error, const Transcript& transcript);

    QList<Route> m_routes;
    QList<std::weak_ptr<const QString>> m_requests; ///< each expires when it's answered or canceled
    OneAtATime m_turns;
    std::weak_ptr<void> m_currentTurn; ///< the turn of the transcript that is being answered
};
