#include "wizard/run/RunQuestions.h"

#include "base/text/Text.h"

using namespace Qt::StringLiterals;

Alert RunQuestions::aboutFailedFiles(const QList<FileValidationResult>& failures)
{
    constexpr qsizetype shown = 5;
    QString list;
    for (const FileValidationResult& file : failures.mid(0, shown)) {
        list += u"• %1\n"_s.arg(file.filePath);
        if (!file.errors.isEmpty())
            list += u"  %1\n"_s.arg(shortened(file.errors.first(), 200));
    }
    if (failures.size() > shown)
        list += u"  "_s + qtTrId("codeGen.errorsMore").arg(failures.size() - shown) + u'\n';
    return {.title = qtTrId("codeGen.errorsTitle"),
            .message = qtTrId("codeGen.errorsMessage").arg(QString::number(failures.size()), list),
            .choices = {qtTrId("codeGen.errorsSwitchModel"), qtTrId("codeGen.errorsKeepAsIs")},
            .style = Alert::Style::warning};
}

Alert RunQuestions::aboutInvalidResponse(const QString& file, const UnusableResponse& response)
{
    Alert alert{.choices = {qtTrId("codeGen.errorsSwitchModel")},
                .cancel = qtTrId("codeGen.errorsCancelGeneration"),
                .style = Alert::Style::warning};
    if (response.kind == UnusableResponse::Kind::lostConnection) {
        alert.title = qtTrId("codeGen.aiServiceConnectionError");
        alert.message = qtTrId("codeGen.aiServiceConnectionMessage").arg(response.text);
        alert.choices << qtTrId("codeGen.buttonRetry");
    } else if (response.kind == UnusableResponse::Kind::unavailable) {
        alert.title = qtTrId("codeGen.aiServiceUnavailable");
        alert.message = qtTrId("codeGen.aiServiceUnavailableMessage").arg(response.text);
        alert.choices << qtTrId("codeGen.errorsTryAnyway");
    } else {
        const QString beginning = firstCharacters(response.text, 300);
        alert.title = qtTrId("codeGen.aiServiceFileGenerationFailed");
        alert.message = qtTrId("codeGen.aiServiceFileGenerationMessage")
                            .arg(file, beginning == response.text ? beginning : beginning + u"..."_s);
        alert.choices << qtTrId("codeGen.errorsSkipFile");
    }
    return alert;
}

Alert RunQuestions::aboutFailure(const QString& message)
{
    return {.title = qtTrId("codeGen.failedTitle"),
            .message = qtTrId("codeGen.failedMessage").arg(message),
            .choices = {qtTrId("codeGen.failedTryAnother"), qtTrId("codeGen.buttonRetry")},
            .cancel = qtTrId("codeGen.buttonClose"),
            .style = Alert::Style::warning};
}
