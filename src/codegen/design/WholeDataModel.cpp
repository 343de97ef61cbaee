/*
 * Reads the entities from a reply and checks them against the stored ones. If some are missing,
 * the model is asked a second time, and both answers are merged. In the end,
 * EarlierModel::completed() combines the result with the earlier entities, given the names that
 * the second answer lists as removed.
 */
#include "codegen/design/WholeDataModel.h"

#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/LooseJson.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/design/WithEarlier.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
QList<EntityDefinition> entitiesIn(const QString& reply, const CodeGenerationRequest& request)
{
    if (request.appType == AppType::mobileApp) // the data model is one section of many
        return DataModel::parseEntitiesFromRequirements(reply, {}, false, request.earlierEntities);
    return DataModel::parseAnswer(reply, request.includeAuth, request.earlierEntities);
}

/// What the model says should go.
QStringList removedIn(const QString& reply)
{
    QStringList names;
    for (const QJsonValue& value : LooseJson::valuesIn(reply)) {
        const QJsonValue removed = value[u"removed"];
        // toString() is empty for a list, and toArray() is empty for a string, so both forms can
        // be read in a row: "Tag" gives "Tag", and ["Tag", "Note"] gives an empty name, "Tag", and
        // "Note".
        names << removed.toString(); // of a single one, models make no list
        for (const QJsonValue& name : removed.toArray())
            names << name.toString();
    }
    return names;
}

/// What the first answer doesn't mention stays, whatever type the second one gives it while listing it all.
void keepTypes(QList<EntityDefinition>& second, const QList<EntityDefinition>& first,
               const QList<EntityDefinition>& earlier)
{
    for (EntityDefinition& entity : second) {
        const EntityDefinition* before = namesake(earlier, entity.name);
        // The second answer is trusted for entities that are new or that the first one mentions,
        // and for all of them if the first one had none.
        if (!before || first.isEmpty() || namesake(first, entity.name))
            continue;
        for (FieldDefinition& field : entity.fields) {
            if (const FieldDefinition* known = namesake(before->fields, field.name)) {
                const QString label = field.label;
                // Replaces the whole definition, so the label has to be saved before. If a stored
                // text field "phone" comes back as a number, it stays text but gets its new label.
                // Fields that weren't stored remain as answered.
                field = *known;
                field.label = label;
            }
        }
    }
}

/// Asked for what is missing, a model may give that alone. Then what it has said before counts, too, unless something
/// is called so by now.
QList<EntityDefinition> withFirstAnswer(const QList<EntityDefinition>& first, const QList<EntityDefinition>& second)
{
    const auto isCalled = [](const QString& word, const QString& name) {
        return Identifier::isSame(Identifier::from(word), Identifier::from(name));
    };
    // An entity from the first answer is left out if one in the second has the same plural name,
    // as that's most likely the same one under another name.
    QList<EntityDefinition> all = withEarlier(first, second, [&](const EntityDefinition& before) {
        return std::ranges::any_of(
            second, [&](const EntityDefinition& now) { return isCalled(now.pluralName, before.pluralName); });
    });
    for (EntityDefinition& entity : all) {
        // The merge above takes entities found in both answers from the second, so their fields
        // have to be merged separately. If the first answer has "weight" and the second has
        // "netWeight" with the label "weight", "weight" isn't added again.
        if (const EntityDefinition* before = namesake(first, entity.name))
            entity.fields = withEarlier(before->fields, entity.fields, [&](const FieldDefinition& field) {
                return std::ranges::any_of(entity.fields,
                                           [&](const FieldDefinition& now) { return isCalled(now.label, field.name); });
            });
    }
    return all;
}
} // namespace

Task<QList<EntityDefinition>> wholeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                             CodeGenerationRequest request, QString reply)
{
    // Refers to the coroutine's own copy of the request, so it stays valid while waiting.
    const QList<EntityDefinition>& earlier = request.earlierEntities;
    QList<EntityDefinition> entities = entitiesIn(reply, request);
    const auto missingIn = [&](const QList<EntityDefinition>& answer, const QList<EntityDefinition>& wanted) {
        QStringList names = EarlierModel::missing(wanted, answer);
        if (request.includeAuth)
            names.removeAll(EntityDefinition::authUser().name); // the prompt asks for no entity of the accounts
        return names;
    };
    const QStringList missing = missingIn(entities, earlier);
    // Nothing is missing, so there is nothing to remove either. This is also the way out if there
    // are no earlier entities.
    if (missing.isEmpty())
        co_return EarlierModel::completed(earlier, entities, {});

    run->log(
        u"The data model lacks what is stored already (%1), so the model is asked about it"_s.arg(missing.join(u", ")));
    QString answer;
    try {
        answer =
            co_await askForText(run, service, ModelDesignSupport::buildWholeModelPrompt(request, entities, missing));
    } catch (const AIServiceError& error) {
        // If the question doesn't fit, the work goes on with an empty answer. Other errors go to
        // the caller.
        if (error.kind != AIServiceError::Kind::promptTooLarge)
            throw;
    }
    const QStringList removed = removedIn(answer);
    if (QList<EntityDefinition> second = entitiesIn(answer, request); !second.isEmpty()) {
        keepTypes(second, entities, earlier);
        // What the answer lists as removed isn't expected in it: with Order, Customer, and Tag
        // stored, an answer with Order and Customer that removes Tag is whole and replaces the
        // first one. An answer with only Customer lacks Order and is merged.
        const bool isWhole = missingIn(second, EarlierModel::completed(earlier, second, removed)).isEmpty();
        entities = isWhole ? second : withFirstAnswer(entities, second);
    }
    co_return EarlierModel::completed(earlier, entities, removed);
}
