#include "ai/models/OwnMachines.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// Those that a server has listed with the host which really answers.
QSet<QString>& passedOn()
{
    static auto* const names = new QSet<QString>;
    return *names;
}
} // namespace

bool OwnMachines::read(AIProvider provider, const QString& model)
{
    const QString name = model.toLower();
    return info(provider).isLocal &&
           (provider != AIProvider::ollama || !(name.endsWith("cloud"_L1) || passedOn().contains(name)));
}

void OwnMachines::note(const QJsonValue& listedModel)
{
    if (!listedModel[u"remote_host"].toString().isEmpty())
        passedOn().insert(listedModel[u"name"].toString().toLower());
}
