/*
 * Puts dictation into a text field that the button reaches through two callbacks. A click starts a
 * recording, whose signals then carry the work: recognized words are joined to the text that the
 * field had at the start, and the final words may lead to `spoken`. `m_recording` doubles as the
 * state, so the button counts as listening while it is set. The owner has to report changes of the
 * field through noticeEdit(), or an edit would be overwritten by the next words.
 */
#include "chat/window/composer/VoiceInputButton.h"

#include "base/Log.h"
#include "base/text/LetterWithoutSpaces.h"
#include "platform/Desktop.h"
#include "platform/VoiceRecording.h"

#include <QEvent>
#include <QPointer>
#include <QToolTip>

using namespace Qt::StringLiterals;

namespace {
// Considers just the first preferred language. English is also the result if the list is empty or
// the recognizer doesn't know that language; checkAvailability() then finds out whether English
// itself is known.
QString spokenLanguage()
{
    const QString english = u"en-US"_s;
    const QString preferred = Desktop::shared().preferredLanguages().value(0, english);
    return SpeechRecognizer::shared().knows(preferred) ? preferred : english;
}

QString joined(const QString& typed, const QString& spoken)
{
    // If either part is empty, no space is added, so dictating "hello" into an empty field gives
    // "hello" without a leading space.
    const bool needsSpace = !typed.isEmpty() && !spoken.isEmpty() && needsSpaceAfter(typed);
    return needsSpace ? typed + u' ' + spoken : typed + spoken;
}
} // namespace

VoiceInputButton::VoiceInputButton(Field field) : IconButton(Symbol::microphone, {}), m_field(std::move(field))
{
    setFixedSize(Theme::step * 8, Theme::step * 8);
    // The second click leaves the connections in place, unlike dropRecording(), so that `ended`
    // can still deliver the final words to end().
    connect(this, &IconButton::clicked, this, [this] { m_recording ? m_recording->finish() : startListening(); });
    showState();
}

VoiceInputButton::~VoiceInputButton() = default;

void VoiceInputButton::startListening()
{
    // Both start out equal, so a later difference between them means that words have arrived.
    m_typed = m_shown = m_field.text();
    m_maySend = true;
    m_recording = std::make_unique<VoiceRecording>(spokenLanguage(), SpeechRecognizer::End::onPause);
    connect(m_recording.get(), &VoiceRecording::heard, this, &VoiceInputButton::showWords);
    connect(m_recording.get(), &VoiceRecording::ended, this, &VoiceInputButton::end);
    connect(m_recording.get(), &VoiceRecording::superseded, this, &VoiceInputButton::stopListening);
    connect(m_recording.get(), &VoiceRecording::obstacleChanged, this,
            [this](const QString& reason) { QToolTip::showText(mapToGlobal(rect().center()), reason, this); });
    connect(m_recording.get(), &VoiceRecording::timedOut, this, [this] {
        // The words so far stay in the field, but end() won't emit `spoken` for them.
        m_maySend = false;
        if (m_shown == m_typed)
            QToolTip::showText(mapToGlobal(rect().center()), qtTrId("recording.nothingHeard"), this);
    });
    connect(m_recording.get(), &VoiceRecording::failed, this, [this](const QString& message) {
        logLine(u"[Quorin] Recognition error: "_s + message);
        m_maySend = false;
        QToolTip::showText(mapToGlobal(rect().center()), message, this);
        // The failure may have a lasting cause, so `m_problem` is determined again.
        start(checkAvailability(), "looking for a microphone");
    });
    showState();
    Q_EMIT listeningChanged();
}

void VoiceInputButton::showWords(const QString& text)
{
    // Starts from `m_typed` each time, because `text` replaces the earlier words: after "Hi",
    // hearing "the" and then "the cat" gives "Hi the cat". `m_shown` must be set before the field,
    // or a noticeEdit() during setText() would take the new words for an edit.
    m_shown = joined(m_typed, text);
    m_field.setText(m_shown);
}

void VoiceInputButton::end(const QString& text)
{
    showWords(text);
    // Comes before `spoken`, so that receivers find the button no longer listening.
    stopListening();
    if (m_maySend && !text.isEmpty())
        Q_EMIT spoken();
}

void VoiceInputButton::stopListening()
{
    if (m_recording)
        dropRecording();
}

void VoiceInputButton::noticeEdit()
{
    if (m_recording && m_field.text() != m_shown)
        dropRecording();
}

void VoiceInputButton::dropRecording()
{
    // Disconnecting first keeps signals sent by finish() from coming back into this button.
    m_recording->disconnect(this);
    m_recording->finish();
    // Delete the recording later, because it may be in the middle of sending a signal.
    m_recording.release()->deleteLater();
    // Needs `m_recording` to be empty already, which release() has seen to.
    showState();
    Q_EMIT listeningChanged();
}

bool VoiceInputButton::event(QEvent* event)
{
    if (event->type() == QEvent::Hide)
        stopListening();
    // The user may have plugged in a microphone in the meantime.
    if (event->type() == QEvent::Show || (event->type() == QEvent::WindowActivate && !m_problem.isEmpty()))
        start(checkAvailability(), "looking for a microphone");
    return IconButton::event(event);
}

Task<> VoiceInputButton::checkAvailability()
{
    // The button can be deleted while the coroutine waits for the microphone, so members may be
    // touched only after checking this pointer.
    const QPointer<VoiceInputButton> self(this);
    const SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    const QString language = spokenLanguage();
    QString problem = qtTrId("audio.error.recognizerUnavailable").arg(recognizer.languageInstallCommand(language));
    if (recognizer.knows(language))
        problem = co_await Microphone::shared().problem();
    if (!self)
        co_return;
    m_problem = problem;
    showState();
}

void VoiceInputButton::showState()
{
    const QString name = m_recording ? qtTrId("chat.stopRecording") : qtTrId("chat.voiceInput");
    setIcon(m_recording ? ::icon(Symbol::stop, Theme::Color::danger) : ::icon(Symbol::microphone));
    setAccessibleName(name);
    setToolTip(m_problem.isEmpty() ? name : m_problem);
    // A problem found during a recording doesn't disable the button, because the user must still
    // be able to stop.
    setEnabled(m_recording || m_problem.isEmpty());
}
