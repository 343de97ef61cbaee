/*
 * Writes the texts of the questions that a run may have to ask, without showing them.
 * RunDialogs::askWithLog() adds the log and displays the result. The first button always offers
 * another model, while the second one, proceed, changes its label with the problem: keep the
 * files, skip one, or try again. WizardRun has to interpret the answer to match that label.
 */
#include "wizard/run/RunQuestions.h"

#include "base/text/Text.h"

using namespace Qt::StringLiterals;

RunQuestion RunQuestions::aboutFailedFiles(const QList<FileValidationResult>& failures)
{
    constexpr qsizetype maxListed = 5;
    QString list;
    // mid() returns the whole list if it has fewer than five files.
    for (const FileValidationResult& file : failures.mid(0, maxListed)) {
        list += u"• %1\n"_s.arg(file.filePath);
        // One error per file is enough here, cut to 200 characters. A file without errors is
        // listed by its path alone.
        if (!file.errors.isEmpty())
            list += u"  %1\n"_s.arg(shortened(file.errors.first(), 200));
    }
    // With 8 failures, five are listed and this line counts the other 3.
    if (failures.size() > maxListed)
        list += u"  "_s + qtTrId("codeGen.errorsMore").arg(failures.size() - maxListed) + u'\n';
    // Passing both strings to one arg() call fills them in together, so a "%1" inside an error
    // text isn't mistaken for a placeholder. That is why the number is converted first.
    return {.alert = {.title = qtTrId("codeGen.errorsTitle"),
                      .message = qtTrId("codeGen.errorsMessage").arg(QString::number(failures.size()), list),
                      .style = Alert::Style::warning},
            .otherModel = qtTrId("codeGen.errorsSwitchModel"),
            .proceed = qtTrId("codeGen.errorsKeepAsIs")};
}

RunQuestion RunQuestions::aboutInvalidResponse(const QString& file, const UnusableResponse& response)
{
    // These parts are the same for all three kinds of problem. The branches below add the title,
    // the message and the second button.
    RunQuestion question{.alert = {.cancel = qtTrId("codeGen.errorsCancelGeneration"), .style = Alert::Style::warning},
                         .otherModel = qtTrId("codeGen.errorsSwitchModel")};
    Alert& alert = question.alert;
    if (response.kind == UnusableResponse::Kind::lostConnection) {
        alert.title = qtTrId("codeGen.aiServiceConnectionError");
        alert.message = qtTrId("codeGen.aiServiceConnectionMessage").arg(response.text);
        // For a lost connection, WizardRun answers this button by going on with the same service.
        // For the other two kinds, it returns keepAsIs.
        question.proceed = qtTrId("codeGen.buttonRetry");
    } else if (response.kind == UnusableResponse::Kind::unavailable) {
        alert.title = qtTrId("codeGen.aiServiceUnavailable");
        alert.message = qtTrId("codeGen.aiServiceUnavailableMessage").arg(response.text);
        question.proceed = qtTrId("codeGen.errorsTryAnyway");
    } else {
        // The reply may be long, so only its first 300 characters are quoted, with dots if
        // something was cut. Only this kind names the file.
        const QString beginning = firstCharacters(response.text, 300);
        alert.title = qtTrId("codeGen.aiServiceFileGenerationFailed");
        alert.message = qtTrId("codeGen.aiServiceFileGenerationMessage")
                            .arg(file, beginning == response.text ? beginning : beginning + u"..."_s);
        question.proceed = qtTrId("codeGen.errorsSkipFile");
    }
    return question;
}

// The cancel button is labeled as closing here, because the attempt is already over.
RunQuestion RunQuestions::aboutFailure(const QString& message)
{
    return {.alert = {.title = qtTrId("codeGen.failedTitle"),
                      .message = qtTrId("codeGen.failedMessage").arg(message),
                      .cancel = qtTrId("codeGen.buttonClose"),
                      .style = Alert::Style::warning},
            .otherModel = qtTrId("codeGen.failedTryAnother"),
            .proceed = qtTrId("codeGen.buttonRetry")};
}
