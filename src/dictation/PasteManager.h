#pragma once

#include "ai/AIServiceError.h"
#include "ai/prompts/FormattingContext.h"
#include "ai/ReplyText.h"
#include "base/OneAtATime.h"
#include "dictation/Route.h"
#include "dictation/TextDelivery.h"
#include "ui/windows/Alert.h"

#include <QObject>

/// Finds out what a transcript is for, and has it answered.
class PasteManager : public QObject
{
    Q_OBJECT

public:
    static PasteManager& shared();

    /// The first route that matches answers. A text that is for none of them is formatted and pasted.
    void setRoutes(QList<Route> routes) { m_routes = std::move(routes); }

    /// Ends when the transcript has been answered, after those before it. After a stop nothing is pasted or shown. An
    /// error that a route throws is shown to the user, and thrown on. Words that were for something else than they were
    /// taken for can be had as that for some seconds.
    Task<> processAndPasteText(Transcript transcript, std::stop_token stop);
    /// Whether the next one would have to wait.
    bool isAnswering() const { return !m_turn.expired(); }

    /// The requests that are being answered: typed lines, and spoken words that ask for an action.
    QStringList unansweredRequests() const;

    /// For words that may not have been meant for anybody: for some seconds the user can have them written.
    void offerAsText(const Transcript& transcript);

    /// Pastes a model's text. One that is refused is shown, and pasted only if the user says so: nobody waits for that,
    /// and this returns false.
    static Task<bool> pasteReply(Transcript transcript, ReplyText reply, std::stop_token stop = {},
                                 TextDelivery::Way way = TextDelivery::Way::editorOrKeys);

    /// The user wants no answer to these words: they are on the clipboard from now on.
    static void giveBack(const Transcript& transcript);

Q_SIGNALS:
    /// The user has dictated this, whatever becomes of it, or typed it in vain.
    void heard(const Transcript& transcript);
    /// The user wants this transcript processed, once more or as what it was not taken for.
    void reconsidered(const Transcript& transcript);
    /// The user has begun to dictate or type a command for this application; an empty one when none is in front.
    void targetChosen(const Application& target);
    /// A model has made a finished text of what was dictated or typed.
    void formatted(const QString& input, const QString& output, const FormattingContext& context);

private:
    Task<> route(Transcript transcript, std::stop_token stop);
    /// Returns what the words were for, `unknown` when nothing was pasted either.
    Task<Transcript::Purpose> formatAndPaste(Transcript transcript, std::stop_token stop);
    /// Whoever takes the offer doesn't want what the words have begun.
    void offerAs(Transcript::Purpose purpose, Transcript transcript, std::stop_source begun = {});
    /// Of words that would take the place of the selection, though they may be about that.
    Task<> askWhatIsMeant(Transcript transcript, QString written);
    /// Tells of a failure. The user can have the words answered once more, or written: as text that a model finishes,
    /// or as it is.
    Task<> offerAgain(Alert alert, Transcript transcript, Transcript::Purpose written,
                      std::optional<AIServiceError::Kind> failure);
    /// What is pasted all the same when no model has finished the words. Nothing where they would replace the selection
    /// or a typed line is an order, nor while the user can get a failing Ollama to work: the words are on the clipboard
    /// then, and the user is told without being waited for.
    QString withoutModel(const AIServiceError& error, const Transcript& transcript);

    QList<Route> m_routes;
    QList<std::weak_ptr<const QString>> m_requests; ///< until each is answered or cancelled
    OneAtATime m_turns;
    std::weak_ptr<void> m_turn; ///< the one that is being taken
};
