#pragma once

#include "base/Files.h"
#include "platform/Microphone.h"

/// Human speech from Debian's package pocketsphinx-testdata, as it would come from a microphone.
namespace Recordings {
inline const QString folder = QStringLiteral("/usr/share/pocketsphinx/test/data/");

/// Somebody says "go forward ten meters."
inline const QString goForward = folder + QStringLiteral("goforward.raw");

inline QByteArray samples(const QString& file)
{
    constexpr int wavHeader = 44;
    return readFile(folder + file).mid(file.endsWith(u".wav") ? wavHeader : 0);
}

/// One of the five sentences from a novel. They have the numbers 870, 880, 890, 920, and 930.
inline QByteArray sentence(int number)
{
    return samples(QStringLiteral("librivox/sense_and_sensibility_01_austen_64kb-0%1.wav").arg(number));
}

inline QByteArray silence(int milliseconds)
{
    return QByteArray(milliseconds * Microphone::sampleRate / 1000 * 2, '\0');
}
} // namespace Recordings
