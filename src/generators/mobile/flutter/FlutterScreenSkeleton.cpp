/*
 * Turns one screen of the app's design into the values that fill the template
 * lib/screens/screen.dart. The words of its name and purpose decide whether it gets lists, forms
 * or both. Each form is built from the fields of its model, and helper forms follow for models
 * that the forms refer to. All steps share one list of member names, so a form's variable gets a
 * name that nothing before it has taken. That makes the order matter: fixed names, navigation and
 * lists first, then forms, then helpers.
 */
#include "generators/mobile/flutter/FlutterScreenSkeleton.h"

#include "base/EnumTable.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;

bool isAddScreen(const ScreenDefinition& screen)
{
    // Has to match a whole word of the name, so that "address" doesn't count as "add".
    static const QRegularExpression word(u"^(add|create|new|edit|form)$"_s);
    // Only the start of a word is tested: "enters" counts too, but "center" doesn't.
    static const QRegularExpression purpose(uR"(\b(add new|create new|input|enter))"_s, anyCase);
    // The words above are English. In any language, people leave a screen after saving if it's about one item, accepts
    // text, and has no links.
    const bool isForm = !screen.openedWith.value_or(QString()).isEmpty() && screen.navigatesTo.isEmpty() &&
                        ScreenFlow::acceptsText(screen);
    return isForm || Identifier::words(screen.name).indexOf(word) >= 0 || screen.purpose.contains(purpose);
}

/// Whether the screen both takes and shows data.
bool isComboScreen(const ScreenDefinition& screen, const DartApp& app)
{
    // "The log" and a catalog are shown, not entered.
    static const QRegularExpression takes(
        uR"(\b(add|creat|(?<!the )(?<!a )log|record|enter|select)(e?s|e|ing|ging)?\b)"_s, anyCase);
    // Unlike above, the end of the word is open, so "lists" and "showing" match without listing
    // their endings.
    static const QRegularExpression shows(uR"(\b(view|list|history|display|show|see))"_s, anyCase);
    // An app's only screen has to do both, whatever its purpose says.
    return app.screens.size() == 1 || (screen.purpose.contains(takes) && screen.purpose.contains(shows));
}

// Has to agree with the cases in which generateScreenSkeleton builds forms, because helpersOf
// relies on it to learn what the other screens can enter.
bool hasForm(const ScreenDefinition& screen, const DartApp& app)
{
    return isComboScreen(screen, app) || isAddScreen(screen);
}

/// The name of a field's variable: `_title`, or `_noteTitle` if there's another form. Also adds it to `members`.
QString addVariable(const DartModel& model, const DartField& field, bool isNextToAnother, QStringList& members)
{
    QString name = u'_' + field.name;
    if (isNextToAnother || members.contains(name))
        name = u'_' + Identifier::variableFrom(model.name) + Identifier::typeFrom(field.name);
    // The longer name may be taken as well. Then `_noteTitle` becomes `_noteTitleValue`.
    while (members.contains(name))
        name += u"Value"_s;
    members << name;
    return name;
}

/// What a form shows for an item's field. A record that the field refers to may be gone by now, and a control rejects a
/// choice that isn't in its list.
QString valueOf(const DartField& field, const QString& empty)
{
    const QString value = u"item."_s + field.name;
    // Looks the record up again by its id instead of using the item's copy. For a required `owner`
    // of the model User, this gives `AppService.getUser(item.owner.id)`, and for an optional one
    // `AppService.getUser(item.owner?.id)`.
    if (field.kind == Kind::entity)
        return u"AppService.get%1(%2%3.id)"_s.arg(field.model, value, field.isRequired ? u""_s : u"?"_s);
    const QString present = field.isRequired || empty.isEmpty() ? value : u"%1 ?? %2"_s.arg(value, empty);
    if (field.kind != Kind::entityList || field.model.isEmpty())
        return present;
    return u"AppService.getAll%1().where((%2).contains).toList()"_s.arg(pluralize(field.model), present);
}

/// The state for an item while it's being entered, and the arguments that create it.
QJsonObject formOf(const DartModel& model, bool isNextToAnother, QStringList& members)
{
    // `true` marks the types that can show that an optional field was left empty.
    constexpr auto emptyValues = enumTable<Kind, std::pair<QStringView, bool>>({
        {Kind::entity, {u"null", true}},
        {Kind::entityList, {u"[]", false}},
        {Kind::string, {u"''", false}},
        {Kind::number, {u"0", true}},
        {Kind::boolean, {u"false", false}},
        {Kind::date, {u"DateTime.now()", true}},
    });
    QJsonArray variables;
    QJsonArray arguments;
    QJsonArray requiredReferences;
    for (const DartField& field : model.fields) {
        const auto& [empty, mayBeNull] = emptyValues[int(field.kind)];
        const bool isReference = field.kind == Kind::entity;
        // A reference can be null even if it's required, since nothing is selected at first. A
        // required number or date starts with its value from the table instead.
        const bool isNull = isReference || (mayBeNull && !field.isRequired);
        QString value = addVariable(model, field, isNextToAnother, members);
        variables << QJsonObject{{u"name"_s, value},
                                 {u"type"_s, isNull ? QString(field.type() + u'?') : field.type()},
                                 {u"initial"_s, isNull ? QString() : u" = "_s + empty.toString()},
                                 {u"field"_s, field.name},
                                 {u"ofItem"_s, valueOf(field, isNull ? QString() : empty.toString())}};
        // From here on, `value` is the argument's expression and no longer the variable's name, so
        // the variable had to be recorded first. `_owner!` fails at runtime while nothing is
        // selected, which is why the plain name is also kept in requiredReferences.
        if (isReference && field.isRequired) {
            requiredReferences << value;
            value += u'!';
        } else if (field.kind == Kind::string && !field.isRequired) {
            // The text variable itself can't be null, so empty text stands for a missing value:
            // `_notes.isEmpty ? null : _notes`.
            value = u"%1.isEmpty ? null : %1"_s.arg(value);
        }
        arguments << QJsonObject{{u"name"_s, field.name}, {u"value"_s, value}};
    }
    return {{u"name"_s, model.name},
            {u"variables"_s, variables},
            {u"arguments"_s, arguments},
            {u"requiredReferences"_s, requiredReferences}};
}

/// The models that a screen has a form for. If one model refers to another, a helper form takes care of the latter.
QStringList modelsOfForms(const ScreenDefinition& screen, const DartApp& app)
{
    const QStringList& models = screen.modelsUsed;
    const auto refersTo = [&](const QString& one, const QString& other) {
        return one != other && app.model(one).references().contains(other);
    };
    // The condition reads the full list and not the copy being shortened, so a removed model still
    // counts as referring to others. If Task refers to User, only Task stays. If they refer to
    // each other, the one listed first stays; without comparing their positions, both would go.
    QStringList independentModels = models;
    independentModels.removeIf([&](const QString& name) {
        // The model of the screen's own item stays even if another one refers to it, because its
        // form is the one that changes the item.
        return name != app.itemModels.value(screen.name) && std::ranges::any_of(models, [&](const QString& other) {
                   return refersTo(other, name) &&
                          (!refersTo(name, other) || models.indexOf(other) < models.indexOf(name));
               });
    });
    // Three models that refer to each other in a circle would all be removed. Then each of them
    // gets a form.
    return independentModels.isEmpty() ? models : independentModels;
}

/// Forms for the models that these forms refer to, if this screen shows those models or no other screen has a form for
/// them. An item created in such a form is selected right away.
QJsonArray helpersOf(const QJsonArray& forms, const ScreenDefinition& screen, const DartApp& app, QStringList& members)
{
    QStringList entered;
    for (const ScreenDefinition& other : app.screens) {
        if (hasForm(other, app) && other.name != screen.name)
            entered << other.modelsUsed;
    }
    // A model that this screen shows may get a helper here even if another screen can enter it.
    // This has to come before the forms' own models are added, or they would be taken out again
    // and could get a second form.
    entered.removeIf([&](const QString& name) { return screen.modelsUsed.contains(name); });
    for (const QJsonValue& form : forms)
        entered << form[u"name"].toString();
    QJsonArray helpers;
    QJsonArray all = forms;
    // `all` grows during the loop, so helpers get helpers too: a form for Task brings one for
    // Project, which may bring one for Client. The loop ends even if models refer to each other,
    // as `entered` admits each model only once. Appending could invalidate iterators, hence the
    // index.
    for (qsizetype index = 0; index < all.size(); ++index) {
        const QJsonValue form = all[index];
        const DartModel& model = app.model(form[u"name"].toString());
        const QJsonArray variables = form[u"variables"].toArray();
        for (const DartField& field : model.fields) {
            if (field.model.isEmpty() || entered.contains(field.model))
                continue;
            entered << field.model;
            // Used below without a check: formOf adds a variable for each field of the model, so
            // there is a match.
            const auto variable =
                std::ranges::find_if(variables, [&](const QJsonValue& any) { return any[u"field"] == field.name; });
            QJsonObject helper = formOf(app.model(field.model), true, members);
            // The statement that selects the new item in the form that needed it: `_owner =
            // newItem` for a single reference, `_tags = [..._tags, newItem]` for a list.
            helper[u"choice"] = (field.kind == Kind::entity ? u"%1 = newItem"_s : u"%1 = [...%1, newItem]"_s)
                                    .arg((*variable)[u"name"].toString());
            helpers << helper;
            all << helper;
        }
    }
    return helpers;
}

QJsonArray filesOf(QStringList classes)
{
    // A model can be used by the screen, have a form and be referred to by another, but its file
    // should be listed once.
    classes.removeDuplicates();
    QJsonArray files;
    for (const QString& name : std::as_const(classes))
        files << DartNames::fileName(name);
    return files;
}
} // namespace

QString generateScreenSkeleton(const ScreenDefinition& screen, const DartApp& app)
{
    const bool isCombo = isComboScreen(screen, app);
    // A screen that also counts as a combo keeps its lists.
    const bool isOnlyForm = !isCombo && isAddScreen(screen);
    const QString item = app.itemModels.value(screen.name);

    // Reserved up front, because formOf avoids only names that are already here. A Task's field
    // called `item` becomes `_taskItem` instead of a second `_item`.
    QStringList members = {u"_item"_s, u"_loadData"_s};
    QJsonArray links;
    QStringList linkedScreens;
    for (const QString& link : screen.navigatesTo) {
        members << u"_navigateTo"_s + link;
        linkedScreens << link;
        links << QJsonObject{{u"name"_s, link}, {u"item"_s, app.itemModels.value(link)}};
    }
    QJsonArray lists;
    for (const QString& name : screen.modelsUsed) {
        members << u"_save"_s + name;
        if (!isOnlyForm) {
            members << app.model(name).listVariable();
            lists << app.model(name).values();
        }
    }

    QStringList namedModels = screen.modelsUsed;
    QJsonArray forms;
    for (const QString& name : isCombo || isOnlyForm ? modelsOfForms(screen, app) : QStringList()) {
        QJsonObject form = formOf(app.model(name), false, members);
        // Without a model for the screen's item, `item` is empty and matches no form.
        form[u"changesItem"] = name == item;
        forms << form;
    }
    // Has to follow the loop above: helpersOf skips models that already have a form, and its
    // variables must avoid the names used there.
    const QJsonArray helpers = helpersOf(forms, screen, app, members);
    QJsonArray allForms = forms;
    for (const QJsonValue& helper : helpers)
        allForms << helper;
    for (const QJsonValue& form : std::as_const(allForms))
        namedModels << form[u"name"].toString() << app.model(form[u"name"].toString()).references();
    // A linked screen's item may be of a model that this screen doesn't use otherwise.
    for (const QJsonValue& link : std::as_const(links)) {
        if (const QString openedModel = link[u"item"].toString(); !openedModel.isEmpty())
            namedModels << openedModel;
    }

    // A pure form edits the item it was opened with, so showsItem is false there, although one of
    // its forms may have changesItem set.
    return MobileValues::fill(MobileFramework::flutter, u"lib/screens/screen.dart"_s,
                              {{u"name"_s, screen.name},
                               {u"label"_s, MobileApp::label(screen)},
                               {u"modelFiles"_s, filesOf(namedModels)},
                               {u"screenFiles"_s, filesOf(linkedScreens)},
                               {u"isOnlyForm"_s, isOnlyForm},
                               {u"item"_s, item},
                               {u"showsItem"_s, !isOnlyForm && !item.isEmpty()},
                               {u"hasStart"_s, !lists.isEmpty() || !item.isEmpty()},
                               {u"lists"_s, lists},
                               {u"allForms"_s, allForms},
                               {u"forms"_s, forms},
                               {u"helpers"_s, helpers},
                               {u"links"_s, links}});
}
