#pragma once

#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"
#include "dictation/DictationSpacing.h"
#include "dictation/Transcript.h"
#include "platform/Pasteboard.h"

#include <functional>

/// Puts text into other applications.
class TextDelivery : public QObject
{
    Q_OBJECT

public:
    static TextDelivery& shared();

    /// Asks an editor's extension to insert the text, so that Quorin doesn't have to press keys. Returns true if it
    /// did.
    using EditorDelivery = std::function<Task<bool>(QString text, QString targetBundleID)>;
    void setEditorDelivery(EditorDelivery deliver) { m_deliverToEditor = std::move(deliver); }

    enum class Way {
        editorOrKeys,
        keysOnly,
        clipboard, ///< unchanged, so that the user can paste it
    };

    /// Puts a model's text where the transcript was dictated or typed, and adapts it to that place. After that, the
    /// clipboard has the user's own copy again.
    ///
    /// If the text can't be pasted, it stays on the clipboard, the user is told, and this returns false. This also
    /// happens if the selected text that it should replace is gone. Text that the user has selected since then isn't
    /// replaced: the new text follows it. A terminal gets the text without a line break at the end, and a dangerous
    /// command only if the user agrees.
    Task<bool> pasteResult(Transcript transcript, QString text, Way way = Way::editorOrKeys, std::stop_token stop = {});
    /// Pastes text that the user has chosen, and leaves it on the clipboard. If the user has switched to other work
    /// since their request, this doesn't interrupt their typing, and then returns them to where they were.
    Task<bool> pasteWithKeys(QString text, Transcript transcript, std::stop_token stop = {})
    {
        return paste(std::move(text), std::move(transcript), {}, std::move(stop));
    }

    /// Whether the text of an earlier request has replaced what was selected when the user began to speak.
    bool hasReplacedSelection(const Transcript& transcript) const;

Q_SIGNALS:
    /// The transcript's selection is about to be replaced. Not every application can undo that.
    void replacing(const Transcript& transcript);
    /// The user has closed the alert that shows this text from a model. Now it's only on the clipboard.
    void setAside(const QString& text, const std::optional<Application>& target);

private:
    /// Lets the editor's extension insert the text. Returns false if there's none.
    Task<bool> insertInEditor(QString text, Application editor);
    /// Pastes text over the selected one, and checks whether that has worked and what got lost.
    Task<bool> pasteOverSelection(QString text, Transcript transcript, FormattingContext context,
                                  Selection::CellReplacement cells, std::stop_token stop);
    /// Gives code the indentation of the cursor's line. Returns nothing if the selected text may not be selected
    /// anymore.
    Task<std::optional<QString>> indented(Transcript transcript, QString code);
    /// `context` says where a model's text goes. There's none for text that the user has chosen, which stays unchanged
    /// and on the clipboard. `cells` replaces the selected cells, if there are any.
    Task<bool> paste(QString text, Transcript transcript, std::optional<FormattingContext> context,
                     std::stop_token stop, Pasteboard::Contents cells = {}, int attemptsLeft = 3);

    EditorDelivery m_deliverToEditor;
    DictationSpacing& m_spacing = DictationSpacing::shared();
    QString m_indentation; ///< of the last code
};
