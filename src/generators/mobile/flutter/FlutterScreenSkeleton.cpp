#include "generators/mobile/flutter/FlutterScreenSkeleton.h"

#include "codegen/names/Identifier.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileValues.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
constexpr auto anyCase = QRegularExpression::CaseInsensitiveOption;

bool isAddScreen(const ScreenDefinition& screen)
{
    static const QRegularExpression word(u"^(add|create|new|edit)$"_s);
    static const QRegularExpression purpose(uR"(\b(add new|create new|input|enter))"_s, anyCase);
    return Identifier::words(screen.name).indexOf(word) >= 0 || screen.purpose.contains(purpose);
}

/// It both takes and shows data.
bool isComboScreen(const ScreenDefinition& screen, const DartApp& app)
{
    static const QRegularExpression takes(u"add|create|log|record|enter|select"_s, anyCase);
    static const QRegularExpression shows(u"view|list|history|display|show"_s, anyCase);
    return app.screens.size() == 1 || (screen.purpose.contains(takes) && screen.purpose.contains(shows));
}

/// `_title`, or `_noteTitle` where that is taken. Adds it to the members.
QString addVariable(const DartModel& model, const DartField& field, QStringList& members)
{
    QString name = u'_' + field.name;
    if (members.contains(name))
        name = u'_' + model.name.first(1).toLower() + model.name.sliced(1) + Identifier::typeFrom(field.name);
    while (members.contains(name))
        name += u"Value"_s;
    members << name;
    return name;
}

/// The state that holds a new item while it is entered, and the arguments that make the item of it.
QJsonObject formOf(const DartModel& model, QStringList& members)
{
    // In the order of FieldType::Kind.
    constexpr QStringView emptyValues[] = {u"null", u"[]", u"''", u"0", u"false", u"DateTime.now()"};
    QJsonArray variables;
    QJsonArray arguments;
    QJsonArray requiredReferences;
    for (const DartField& field : model.fields) {
        QString value;
        if (field.isIdentity() && (field.kind == Kind::string || field.kind == Kind::number)) {
            value =
                u"DateTime.now().millisecondsSinceEpoch"_s + (field.kind == Kind::string ? u".toString()"_s : u""_s);
        } else {
            const bool isReference = field.kind == Kind::entity;
            value = addVariable(model, field, members);
            variables << QJsonObject{{u"name"_s, value},
                                     {u"type"_s, isReference ? QString(field.type() + u'?') : field.type()},
                                     {u"value"_s, emptyValues[int(field.kind)].toString()}};
            if (isReference && field.isRequired) {
                requiredReferences << value;
                value += u'!';
            }
        }
        arguments << QJsonObject{
            {u"name"_s, field.name}, {u"value"_s, value}, {u"indent"_s, arguments.isEmpty() ? u""_s : u"    "_s}};
    }
    return {{u"name"_s, model.name},
            {u"variables"_s, variables},
            {u"arguments"_s, arguments},
            {u"requiredReferences"_s, requiredReferences}};
}

QJsonArray filesOf(QStringList classes)
{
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
    const bool isOnlyForm = !isCombo && isAddScreen(screen);
    const QStringList links = isCombo ? QStringList() : screen.navigatesTo;

    QStringList members = {u"_isLoading"_s, u"_loadData"_s};
    for (const QString& link : links)
        members << u"_navigateTo"_s + link;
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
    for (const QString& name : isCombo || isOnlyForm ? screen.modelsUsed : QStringList()) {
        forms << formOf(app.model(name), members);
        namedModels << app.model(name).references();
    }

    QStringList otherScreens;
    for (const ScreenDefinition& other : app.screens) {
        if (other.name != screen.name)
            otherScreens << other.name;
    }
    return MobileValues::fill(MobileFramework::flutter, u"lib/screens/screen.dart"_s,
                              {{u"name"_s, screen.name},
                               {u"label"_s, MobileApp::label(screen)},
                               {u"purpose"_s, screen.purpose},
                               {u"elements"_s, screen.uiElements.join(u", ")},
                               {u"modelFiles"_s, filesOf(namedModels)},
                               {u"screenFiles"_s, filesOf(otherScreens)},
                               {u"isOnlyForm"_s, isOnlyForm},
                               {u"lists"_s, lists},
                               {u"forms"_s, forms},
                               {u"links"_s, QJsonArray::fromStringList(links)},
                               {u"hasNoHandlers"_s, screen.modelsUsed.isEmpty() && links.isEmpty()}});
}
