/*
 * Translates a design's models and screens into the names that a mobile app's code uses, and
 * answers questions about how the models depend on each other. The constructor does all the
 * renaming: models first, then screens, then the links between them. From then on, the methods
 * expect names as the code has them, not as the design has them. Most of them follow the entity
 * types of fields, directly or through several models.
 */
#include "generators/mobile/MobileApp.h"

#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/ScreenFlow.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// The entry point's type is reserved before anything else is named, so no model or screen can take
// its name. Some platforms have no such type.
QStringList shellTypes(const ProjectDesign& design, MobileNaming naming)
{
    return naming.entry ? QStringList{naming.entry(design.request.appName)} : QStringList();
}
} // namespace

QList<EntityDefinition> MobileApp::modelsOf(const ProjectDesign& design, MobileNaming naming)
{
    QList<EntityDefinition> models = design.entities;
    QStringList types = shellTypes(design, naming);
    QHash<QString, QString> typeOf;
    // All types need their names before the fields are handled, because a field may refer to a
    // model further down the list.
    for (EntityDefinition& model : models) {
        types << naming.type(model.name, u"Model"_s, types);
        typeOf[model.name] = types.last();
        model.name = types.last();
    }
    for (EntityDefinition& model : models) {
        // Each model starts again from the types, so two models can have a field of the same name,
        // but no field shares its name with a type.
        QStringList takenNames = types;
        for (FieldDefinition& field : model.fields) {
            takenNames << naming.field(field.name, takenNames);
            field.name = takenNames.last();
            // An entity that isn't in the design becomes empty, and the field then counts as one
            // without a reference.
            field.type.entity = typeOf.value(field.type.entity);
        }
    }
    return models;
}

MobileApp::MobileApp(const ProjectDesign& design, MobileNaming naming)
    : models(modelsOf(design, naming)), screens(ScreenFlow::linked(design.screens))
{
    QStringList types = shellTypes(design, naming);
    QHash<QString, QString> modelOf;
    QHash<QString, QString> screenOf;
    // `modelsOf` keeps the order and number of the entities, so the same index finds a model under
    // both names.
    for (qsizetype index = 0; index < models.size(); ++index) {
        const QString& approvedName = design.entities[index].name;
        types << (modelOf[approvedName] = models[index].name);
        // "ข่าว" and "ข้าว" both become Khaw, and a later request may swap which of the two is called KhawModel.
        storageKeys[models[index].name] =
            Identifier::withoutMarks(approvedName) == approvedName ? models[index].name : approvedName;
    }
    for (ScreenDefinition& screen : screens) {
        // The item and the title are read while the screen still has its approved name. After the
        // renaming below, they could no longer be derived from it.
        const QString item = ScreenFlow::itemOf(screen);
        screen.title = label(screen); // the screen's name in code may use other letters
        types << naming.type(screen.name, u"Screen"_s, types);
        screenOf[screen.name] = types.last();
        screen.name = types.last();
        screen.openedWith = modelOf.value(item);
        if (!item.isEmpty())
            itemModels[screen.name] = modelOf.value(item);
    }
    // This needs a loop of its own, because a screen may lead to one that comes later and gets its
    // new name only then.
    for (ScreenDefinition& screen : screens) {
        for (QString& name : screen.modelsUsed)
            name = modelOf.value(name);
        for (QString& name : screen.navigatesTo)
            name = screenOf.value(name);
    }
}

QStringList MobileApp::storedModels() const
{
    QStringList names;
    for (const ScreenDefinition& screen : screens)
        names << screen.modelsUsed;
    // Forms let people choose from the records that these models refer to, so the referenced models need lists, too.
    for (qsizetype index = 0; index < names.size(); ++index) {
        for (const FieldDefinition& field : std::ranges::find(models, names[index], &EntityDefinition::name)->fields) {
            if (!field.type.entity.isEmpty() && !names.contains(field.type.entity))
                names << field.type.entity;
        }
    }
    names.removeDuplicates();
    // If no screen names a model, all of them count as stored.
    return names.isEmpty() ? namesOf(models) : names;
}

QJsonArray MobileApp::values(const QStringList& names) const
{
    QJsonArray values;
    for (const QString& name : names) {
        // Each name has to be one from `models`, because the result of the search is used
        // directly.
        const FieldDefinition* identity = identityOf(*std::ranges::find(models, name, &EntityDefinition::name));
        values << QJsonObject{{u"name"_s, name},
                              {u"key"_s, storageKeys.value(name)},
                              {u"plural"_s, pluralize(name)},
                              {u"list"_s, Identifier::variableFrom(name) + u"List"_s},
                              {u"identity"_s, identity ? identity->name : u"id"_s}};
    }
    return values;
}

QJsonArray MobileApp::modelsEmbedding(const QString& model, const QStringList& stored, const CopiedValue& value) const
{
    QJsonArray holders;
    for (const QString& name : stored) {
        QJsonArray fields;
        for (const FieldDefinition& field : std::ranges::find(models, name, &EntityDefinition::name)->fields) {
            // A field can hold the model itself or another model that has it somewhere inside.
            // `value` is told which, since the two need different code for the copy.
            const bool isModelItself = field.type.entity == model;
            if (isModelItself || embeds(field.type.entity, model))
                fields << QJsonObject{{u"name"_s, field.name}, {u"value"_s, value(field, isModelItself)}};
        }
        if (fields.isEmpty())
            continue;
        QJsonObject holder = values({name}).first().toObject();
        holder[u"fields"] = fields;
        holders << holder;
    }
    return holders;
}

bool MobileApp::embeds(const QString& outer, const QString& inner) const
{
    // A list of types still to visit, which each visited model extends. Types already in it aren't
    // added again, so models that refer to each other can't cause an endless loop. For Order,
    // Customer, and Address in a chain, Order adds Customer, whose field then matches Address.
    // `outer` itself isn't compared, only the types of fields.
    QStringList embedded = {outer};
    for (qsizetype index = 0; index < embedded.size(); ++index) {
        // Fields without an entity put an empty name into the list, which has no holder and so
        // adds nothing.
        const auto holder = std::ranges::find(models, embedded[index], &EntityDefinition::name);
        for (const FieldDefinition& field : holder == models.end() ? QList<FieldDefinition>() : holder->fields) {
            if (field.type.entity == inner)
                return true;
            if (!embedded.contains(field.type.entity))
                embedded << field.type.entity;
        }
    }
    return false;
}

QStringList MobileApp::modelsFor(const ScreenDefinition& screen, const QList<EntityDefinition>& models)
{
    QStringList names = screen.modelsUsed;
    for (const EntityDefinition& model : models) {
        for (const FieldDefinition& field : model.fields) {
            // This tests the screen's own models and not the growing `names`, so references are
            // followed for one step only, unlike in `storedModels`.
            if (screen.modelsUsed.contains(model.name) && !field.type.entity.isEmpty())
                names << field.type.entity;
        }
    }
    names.removeDuplicates();
    return names;
}

const FieldDefinition* MobileApp::identityOf(const EntityDefinition& model)
{
    const auto field = std::ranges::find_if(
        model.fields, [](const FieldDefinition& any) { return any.name.compare(u"id", Qt::CaseInsensitive) == 0; });
    // The pointer leads into the model's own list, so it's valid only as long as that model exists
    // and its fields don't change.
    return field == model.fields.end() ? nullptr : &*field;
}

QString MobileApp::label(const ScreenDefinition& screen)
{
    // "MapViewScreen" loses both endings and becomes "Map", but a screen called just "Screen"
    // keeps its name, because something has to come before the ending.
    static const QRegularExpression suffix(u"(?<=.)(Screen|View|Page)+$"_s);
    // Splits "OrderDetail" into "Order Detail" and, with the second alternative, "PDFFile" into
    // "PDF File".
    static const QRegularExpression wordStart(uR"((?<=[\p{Ll}\p{Nd}])(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll}))"_s);
    return screen.title.isEmpty() ? QString(screen.name).remove(suffix).replace(wordStart, u" "_s) : screen.title;
}
