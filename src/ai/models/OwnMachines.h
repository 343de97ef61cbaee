#pragma once

#include "config/AIProvider.h"

#include <QObject>
#include <QStringList>

/// Where texts are read. Privacy goes by that: Ollama offers models that it passes on to its own cloud.
class OwnMachines : public QObject
{
    Q_OBJECT

public:
    static OwnMachines& shared();

    /// Whether a text for this model stays on this machine, or on one that the user runs.
    static bool read(AIProvider provider, const QString& model);

    /// The first of these Ollama models that is read there, to take where nobody has chosen one; empty when there is
    /// none.
    static QString firstModel(const QStringList& installed);

    /// Remembers what Ollama tells of a model, which may have any name. `description` is of its list, or of the model
    /// alone.
    void note(const QString& model, const QJsonValue& description);

Q_SIGNALS:
    /// A model that seemed to be on this machine isn't.
    void changed();

private:
    QStringList m_passedOn;
};
