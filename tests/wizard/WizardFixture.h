/*
 * Base for tests that drive the wizard's real window while the desktop and the secret store are
 * scripted. A test calls open() first, which finds the window and keeps it; the other helpers then
 * search that window for visible widgets, click buttons or send keys. What happens asynchronously
 * is awaited with shows(), which reports the visible text and the log if the wait fails.
 */
#pragma once

#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"
#include "wizard/CodeGenerationController.h"
#include "wizard/CodeGenerationWindowController.h"
#include "wizard/run/GenerationLogView.h"

#include <QLabel>
#include <QStackedWidget>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

/// The wizard's window, opened as a user would.
class WizardFixture : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        desktop = install<Desktop, ScriptedDesktop>();
        install<SecretStore, ScriptedSecretStore>();
    }
    void SetUp() override
    {
        // The disclaimer would otherwise stand in front of the window, and the judge would send
        // requests of its own to the model.
        settings.file().setValue(u"Quorin_CodeGeneration_SuppressDisclaimer"_s, true);
        settings.judgeEnabled.set(false);
    }
    void TearDown() override
    {
        // The pointer is null if the test already got rid of the window, and deleting null does
        // nothing.
        delete window;
        turnEventLoop();
    }

    void open(const QString& sentence = {})
    {
        CodeGenerationController::shared().showCodeGenerationWindow(sentence);
        // A wizard may be closed but still running, so only a visible one counts. If there is
        // none, the previous window stays set.
        for (QWidget* each : QApplication::topLevelWidgets()) {
            if (auto* wizard = qobject_cast<CodeGenerationWindowController*>(each); wizard && wizard->isVisible())
                window = wizard;
        }
    }

    // Returns the first visible match or null. Since the pages of other steps are hidden, the same
    // call finds the name on step 1 and the folder on step 3.
    template <typename Widget> Widget* shown() const
    {
        const QList<Widget*> all = window->findChildren<Widget*>();
        const auto found = std::ranges::find_if(all, &QWidget::isVisible);
        return found == all.end() ? nullptr : *found;
    }
    void click(const QString& text) const
    {
        for (auto* button : window->findChildren<QAbstractButton*>()) {
            if (button->text() == text && button->isVisible() && button->isEnabled())
                return button->click();
        }
        ADD_FAILURE() << "no button " << text.toStdString();
    }
    void tap(Qt::Key key) const
    {
        // Sent straight to the focused widget, so the window needn't be the active one.
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QApplication::sendEvent(window->focusWidget(), &event);
    }
    /// Waits until the wizard or a question in front of it shows this text.
    testing::AssertionResult shows(const QString& text) const
    {
        // Declared outside the lambda so that a failure can print the text of the last attempt.
        QString all;
        const auto containsText = [&] {
            all.clear();
            for (const auto* label : window->findChildren<QLabel*>())
                all += label->isVisible() ? label->text() + u'\n' : QString();
            // QPlainTextEdit isn't a QTextEdit, so neither the log nor the description is searched
            // here.
            for (const auto* view : window->findChildren<QTextEdit*>())
                all += view->isVisible() ? view->toPlainText() + u'\n' : QString();
            return all.contains(text);
        };
        return waitUntil(containsText) ? testing::AssertionSuccess()
                                       : testing::AssertionFailure() << all.toStdString() << log();
    }
    std::string log() const
    {
        const auto* views = window->findChild<QStackedWidget*>();
        return views->findChild<GenerationLogView*>()->toPlainText().toStdString();
    }
    QStringList files() const { return QDir(folder.path()).entryList(QDir::Files, QDir::Name); }

    static inline ScriptedDesktop* desktop = nullptr;
    Settings& settings = Settings::shared();
    QTemporaryDir folder;
    // Becomes null once the window is deleted, which tests wait for.
    QPointer<CodeGenerationWindowController> window;
};
