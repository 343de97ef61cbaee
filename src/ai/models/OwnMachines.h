#pragma once

#include "config/AIProvider.h"

#include <QObject>

/// Where texts are read. Privacy goes by that: Ollama offers models that it passes on to its own cloud.
class OwnMachines : public QObject
{
    Q_OBJECT

public:
    static OwnMachines& shared();

    /// Whether a text for this model stays on this machine, or on one that the user runs.
    static bool read(AIProvider provider, const QString& model);

    /// Remembers what Ollama tells of a model, which may have any name. `description` is of its list, or of the model
    /// alone.
    void note(const QString& model, const QJsonValue& description);

Q_SIGNALS:
    /// A model that seemed to be on this machine isn't.
    void changed();

private:
    QStringList m_passedOn;
};
