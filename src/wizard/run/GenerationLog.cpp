/*
 * Builds the header of a run's log and the names that models go by in it, and saves a finished log
 * where the user wants it. The header and the naming functions only turn their arguments into
 * text, and header() gets the model's name from providerDisplayName(). Saving is a chain of waits:
 * suggestedFileName() supplies a name, askForPath() returns the user's choice or an empty path,
 * and saveLogToFile() then writes the text and reports success or failure in an alert.
 */
#include "wizard/run/GenerationLog.h"

#include "base/Files.h"
#include "platform/Desktop.h"
#include "ui/windows/Alert.h"

#include <QFileDialog>
#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// Asks where to save the log. Returns an empty path if the user cancels.
Task<QString> askForPath(QString fileName, QWidget* parent)
{
    // The desktop folder may be missing, and the dialog then starts in the home folder.
    const QString desktop = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation);
    auto* dialog = new QFileDialog(parent, qtTrId("codeGen.logSavePanelTitle"),
                                   QFileInfo(desktop).isDir() ? desktop : QDir::homePath());
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->setAcceptMode(QFileDialog::AcceptSave);
    dialog->setMimeTypeFilters({u"text/plain"_s});
    dialog->selectFile(fileName);
    // Shared, so that the slot and this coroutine both keep the string alive. It stays empty if
    // the user cancels, because fileSelected then isn't emitted.
    const auto path = std::make_shared<QString>();
    QObject::connect(dialog, &QFileDialog::fileSelected, [path](const QString& selected) { *path = selected; });
    dialog->open();
    // open() returns at once. finished is emitted for a cancel as well as for a choice, so the
    // wait ends either way.
    co_await happened(dialog, &QDialog::finished, forever);
    co_return *path;
}

// Only a full-stack app has two frameworks to name. They are joined with a plus sign, the web one
// first.
QString getFrameworkDisplayName(const CodeGenerationRequest& request)
{
    const QString web = displayName(request.webFramework).toString();
    const QString backend = displayName(request.backendFramework).toString();
    switch (request.appType) {
    case AppType::mobileApp:
        return displayName(request.mobileFramework).toString();
    case AppType::webApp:
        return web;
    case AppType::backendOnly:
        return backend;
    case AppType::fullStack:
        return web + u" + "_s + backend;
    case AppType::script:
        return displayName(request.scriptLanguage).toString();
    }
}
} // namespace

QString GenerationLog::header(const CodeGenerationRequest& request, const ModelChoice& model, const QDateTime& time)
{
    // As long as the title: "Quorin Code Generation Log" has 26 characters.
    const QString rule(26, u'=');
    QStringList lines{u"Quorin Code Generation Log"_s,
                      rule,
                      u"App Name: "_s + request.appName,
                      u"App Type: "_s + displayName(request.appType).toString(),
                      u"Framework: "_s + getFrameworkDisplayName(request),
                      u"LLM: "_s + providerDisplayName(model)};
    if (request.appType == AppType::mobileApp)
        lines << u"Bundle ID: "_s + request.bundleId;
    // Only these two types have a backend, so the other headers leave out the database and the API
    // documentation.
    if (request.appType == AppType::backendOnly || request.appType == AppType::fullStack) {
        lines << u"Database: "_s + displayName(request.databaseType).toString()
              << u"Swagger Documentation: "_s + (request.includeSwagger ? u"Yes"_s : u"No"_s);
    }
    // The empty last item makes the joined text end with a line break. The log view adds another
    // one, which leaves a blank line between the header and the first entry.
    lines << u"Generated: "_s + QLocale().toString(time, u"MMMM d, yyyy 'at' h:mm:ss AP t")
          << u"Output Path: "_s + request.outputPath << rule << QString();
    return lines.join(u'\n');
}

QString GenerationLog::providerDisplayName(const ModelChoice& model)
{
    const QString provider = info(model.provider).displayName.toString();
    return model.ollamaModel.isEmpty() ? provider : u"%1 (%2)"_s.arg(provider, model.ollamaModel);
}

QString GenerationLog::getModelDisplayName(const ModelChoice& model)
{
    static const QMap<AIProvider, QString> names{{AIProvider::anthropic, u"Claude (Anthropic)"_s},
                                                 {AIProvider::gemini, u"Gemini (Google)"_s},
                                                 {AIProvider::openAI, u"OpenAI (GPT-4)"_s}};
    // Ollama can't be in the table, because its name depends on the chosen model. Other providers
    // that the table lacks get the same name as in the header.
    if (model.provider == AIProvider::ollama)
        return u"Ollama (%1)"_s.arg(model.ollamaModel);
    return names.value(model.provider, providerDisplayName(model));
}

QString GenerationLog::suggestedFileName(QString appName)
{
    // Keeps letters, combining marks and digits of every script, so a name that isn't Latin
    // survives.
    static const QRegularExpression unsafeCharacters(uR"([^\p{L}\p{M}\p{N}_])"_s);
    // Hyphens have to be replaced first, or they would be removed too: "My App-2" becomes "My
    // App_2" and then "MyApp_2", not "MyApp2". A name without any permitted character leaves just
    // "_generation_log.txt".
    return appName.replace(u'-', u'_').remove(unsafeCharacters) + u"_generation_log.txt"_s;
}

// The arguments are taken by value because the coroutine outlives the call that starts it. The
// parent may be deleted while a dialog is open, and the QPointer is then null.
Task<> GenerationLog::saveLogToFile(QString text, QString appName, QPointer<QWidget> parent)
{
    const QString path = co_await askForPath(suggestedFileName(appName), parent);
    if (path.isEmpty())
        co_return;
    // A catch block can't contain co_await, so the message is kept until the block has ended.
    std::optional<QString> problem;
    try {
        writeFile(path, text.toUtf8());
    } catch (const FileError& error) {
        problem = error.message();
    }
    if (problem)
        co_return co_await warn(qtTrId("codeGen.logFailedTitle"), *problem, parent);

    enum class Next { nothing, showInFolder };
    const auto next = co_await askToChoose<Next>(
        {.title = qtTrId("codeGen.logSavedTitle"),
         .message = qtTrId("codeGen.logSavedMessage").arg(path),
         .cancel = {}},
        {{Next::nothing, qtTrId("common.ok")}, {Next::showInFolder, qtTrId("codeGen.logSavedShowInFolder")}}, parent);
    // Reached only after a successful save. If the folder can't be shown, the user at least gets
    // its path.
    if (next == Next::showInFolder && !co_await Desktop::shared().showInFolder(path))
        co_await warn(qtTrId("codeGen.folderNotOpened"), QFileInfo(path).absolutePath(), parent);
}
