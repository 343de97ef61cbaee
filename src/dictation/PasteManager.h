#pragma once

#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"
#include "dictation/NextSentence.h"
#include "dictation/Transcript.h"

#include <functional>

/// One of the features that a transcript can be for. `handle` may give it back by throwing a `MissingInputError`.
struct Route
{
    std::function<bool(const Transcript&)> matches;
    /// True when the overlay is to say that it is done; other answers have a window.
    std::function<Task<bool>(Transcript, std::stop_token)> handle;
};

/// Finds out what a transcript is for, and brings texts into other applications.
class PasteManager : public QObject
{
    Q_OBJECT

public:
    static PasteManager& shared();

    /// The first route that matches answers. A text that is for none of them is formatted and pasted.
    void setRoutes(QList<Route> routes) { m_routes = std::move(routes); }

    /// An editor's extension can take a text in place of the keyboard: the function returns true when it has.
    using EditorDelivery = std::function<Task<bool>(QString text, QString targetBundleID)>;
    void setEditorDelivery(EditorDelivery deliver) { m_deliverToEditor = std::move(deliver); }

    /// Ends when the transcript has been answered. After a stop nothing is pasted or shown. An error that a route
    /// throws is shown to the user, and thrown on. Words that were for something else than they were
    /// taken for can be had as that for some seconds.
    Task<> processAndPasteText(Transcript transcript, std::stop_token stop);

    /// What is selected in the application in front; empty when nothing is, or when the pasteboard couldn't be put back
    /// afterwards. After a stop, an application that hasn't copied yet gets only another moment. `whenSlow` is called
    /// when it has had the keys for a moment and probably has nothing to copy; from then on it needn't stay in front.
    static Task<QString> captureSelectedText(Application frontmost, std::function<void()> whenSlow = {},
                                             std::stop_token stop = {});

    enum class Delivery { editorOrKeys, keysOnly };

    /// Puts the text where the user was writing. Where it can't, the text stays on the pasteboard, the user is told,
    /// and this returns false. Every text of a model passes here: a terminal gets it without its last line break, and a
    /// dangerous one only if the user says so.
    Task<bool> pasteResult(QString text, std::optional<Application> target, Attention asked = {},
                           Delivery delivery = Delivery::editorOrKeys, std::stop_token stop = {});
    /// Only the pasting, for a text that is the user's own. Who has turned to other work since they asked for it is not
    /// interrupted in their typing, and goes on where they were.
    static Task<bool> pasteByKeys(QString text, std::optional<Application> target, Attention asked = {},
                                  std::stop_token stop = {});

    /// The user wants no answer to these words: they are on the clipboard from now on.
    static void giveBack(const QString& words);

Q_SIGNALS:
    /// The user has dictated this, whatever becomes of it.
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
    void offerAs(Transcript::Purpose purpose, Transcript transcript);
    /// Of a typed line that would take the place of the selection, though it may be about that.
    Task<> askWhatIsMeant(Transcript transcript);
    Task<> tellOfFailure(QString title, QString message, Transcript transcript);

    QList<Route> m_routes;
    EditorDelivery m_deliverToEditor;
    NextSentence m_sentences;
};
