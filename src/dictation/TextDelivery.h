#pragma once

#include "base/Task.h"
#include "dictation/NextSentence.h"
#include "dictation/Transcript.h"
#include "platform/Pasteboard.h"

#include <functional>

/// Brings texts into other applications.
class TextDelivery
{
public:
    static TextDelivery& shared();

    /// An editor's extension can take a text in place of the keyboard: the function returns true when it has.
    using EditorDelivery = std::function<Task<bool>(QString text, QString targetBundleID)>;
    void setEditorDelivery(EditorDelivery deliver) { m_deliverToEditor = std::move(deliver); }

    /// A model's text as it fits where the transcript was spoken or typed: in place of the selection, or behind the
    /// sentence before it.
    QString fitted(const Transcript& transcript, const QString& text) const;

    enum class Way {
        editorOrKeys,
        keysOnly,
        clipboard, ///< as it is, for the user to paste
    };

    /// Puts a model's text where the transcript was spoken or typed, as it fits there. Where it can't, the text stays
    /// on the pasteboard, the user is told, and this returns false. Else they have again what they had copied. So it is
    /// when the selection that it was to change is gone. What the user has marked since then stays: the text goes
    /// behind it. A terminal gets it without its last line break, and a dangerous one only if the user says so.
    Task<bool> pasteResult(Transcript transcript, QString text, Way way = Way::editorOrKeys, std::stop_token stop = {});
    /// Only the pasting, for a text that the user has chosen, which stays on the pasteboard. Who has turned to other
    /// work since they asked for it is not interrupted in their typing, and goes on where they were.
    Task<bool> pasteByKeys(QString text, Transcript transcript, std::stop_token stop = {})
    {
        return paste(std::move(text), std::move(transcript), Origin::user, std::move(stop));
    }

private:
    enum class Origin { user, model };
    Task<bool> paste(QString text, Transcript transcript, Origin origin, std::stop_token stop);

    EditorDelivery m_deliverToEditor;
    NextSentence m_sentences;
};
