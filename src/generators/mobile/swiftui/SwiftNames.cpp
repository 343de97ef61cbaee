/*
 * Turns the names of an app's design into names that compile in Swift, and adapts its models to
 * Swift structs. `naming` hands the rules for types and fields to `MobileApp::modelsOf`, and
 * `structsOf` then works on the models that come back. There, `embeds` follows the references
 * between models to find a way back to the struct that declares a field, since a Swift struct
 * can't store itself.
 */
#include "generators/mobile/swiftui/SwiftNames.h"

#include "codegen/names/AppIdentifier.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
QString typeName(const QString& name, const QString& suffix, const QStringList& takenNames)
{
    // A type of the app hides the framework's type in every file.
    static const QStringList known =
        u"Any App AppService Array Binding Bool Button Calendar Codable CodingKey Color ContentView Data Date "
        u"DatePicker Decoder Divider Double EmptyView Encoder Environment Error Font ForEach Form Foundation Group "
        u"Hashable Hasher HStack Identifiable Image Int Label List NavigationLink NavigationStack NavigationView "
        u"Observable Observation Optional Picker ProgressView Protocol Scene ScrollView Section Self Set Spacer "
        u"State String Swift SwiftUI TabView Task Text TextField Toggle Type UUID View VStack WindowGroup"_s.split(
            u' ');
    const auto isFree = [&](const QString& any) {
        return !known.contains(any) && !takenNames.contains(any, Qt::CaseInsensitive);
    };
    const bool isScreen = suffix == u"Screen";
    QString result = isScreen && name.endsWith(suffix) ? name.chopped(suffix.size()).append(u"View") : name;
    // `ContentScreen` would become `ContentView`, the name of the root view, so it's
    // `MainContentView` instead.
    if (result == (isScreen ? u"ContentView"_s : u"Task"_s))
        result = isScreen ? u"MainContentView"_s : u"TaskItem"_s;
    // If the first choice is taken, the search restarts from the given name. With `HomeView`
    // taken, `HomeScreen` still ends with the suffix, so the loop makes it `HomeScreenView`.
    if (!isFree(result))
        result = name;
    while (!isFree(result) || (isScreen && result.endsWith(suffix)))
        result += isScreen ? u"View"_s : suffix;
    return result;
}

QString fieldName(const QString& name, const QStringList& takenNames)
{
    static const QStringList known =
        u"as associatedtype break case catch class continue default defer deinit do else enum extension "
        u"fallthrough false fileprivate for func guard if import in init inout internal is let nil operator "
        u"private protocol public repeat rethrows return self static struct subscript super switch throw throws "
        u"true try typealias var where while hashValue intValue rawValue stringValue Any Bool CodingKeys Date Int "
        u"Protocol Self String Type UUID"_s.split(u' ');
    QString result = name;
    // A field `class` becomes `classValue`, or `classValueValue` if `classValue` is taken.
    while (known.contains(result) || takenNames.contains(result))
        result += u"Value"_s;
    return result;
}

/// Whether one struct is the other, or contains it directly. Lists don't count, because they store their
/// items elsewhere.
bool embeds(const QList<EntityDefinition>& models, const QString& outer, const QString& inner, QSet<QString>& seen)
{
    if (outer == inner)
        return true;
    const auto model = std::ranges::find(models, outer, &EntityDefinition::name);
    if (model == models.end() || seen.contains(outer))
        return false;
    // The whole search shares this set, so it ends even if models on the way refer to each other.
    seen << outer;
    return std::ranges::any_of(model->fields, [&](const FieldDefinition& field) {
        return field.type.kind == FieldType::Kind::entity && embeds(models, field.type.entity, inner, seen);
    });
}
} // namespace

const MobileNaming SwiftNames::naming = {typeName, fieldName,
                                         [](const QString& appName) { return projectName(appName).append(u"App"); }};

QString SwiftNames::projectName(const QString& appName)
{
    static const QRegularExpression unfit(uR"([^\p{L}\p{Nd}])"_s);
    // A module can't have the name of one that it imports.
    static const QStringList modules = u"Foundation Observation Swift SwiftUI UIKit"_s.split(u' ');
    // Composing comes first, because the pattern removes combining marks: an é made of two
    // characters would lose its accent. A name like "!!!" ends up empty and becomes MyApp.
    const QString name = appName.normalized(QString::NormalizationForm_C).remove(unfit);
    return name.isEmpty() ? u"MyApp"_s : AppIdentifier::usable(name, modules, u"App"_s);
}

QList<EntityDefinition> SwiftNames::structsOf(QList<EntityDefinition> models)
{
    // The search needs the unchanged models. If `Order` and `Invoice` refer to each other, both
    // references become UUID, whatever their order. In the changed list, the first reference would
    // be gone already, and the second would stay.
    const QList<EntityDefinition> approved = models;
    for (EntityDefinition& model : models) {
        model.fields.removeIf([](const FieldDefinition& field) { return field.name == u"id"; });
        for (FieldDefinition& field : model.fields) {
            QSet<QString> seen;
            // The kind stays `entity`, so the templates write UUID like the name of a model, with
            // `UUID()` as the initial value.
            if (field.type.kind == FieldType::Kind::entity && embeds(approved, field.type.entity, model.name, seen))
                field.type.entity = u"UUID"_s;
        }
    }
    return models;
}

QList<EntityDefinition> SwiftNames::structsOf(const ProjectDesign& design)
{
    return structsOf(MobileApp::modelsOf(design, naming));
}
