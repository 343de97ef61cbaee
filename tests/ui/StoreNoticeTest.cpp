/*
 * Puts a notice for a sealed table into a window while its key can't be had, checks the sentence
 * shown, then removes the obstacle and clicks the button, which makes the notice disappear.
 */
#include "ui/labels/StoreNotice.h"

#include "base/AppPaths.h"
#include "storage/SealedTable.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QPushButton>
#include <QTemporaryDir>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TEST(StoreNoticeTest, ExplainsAMissingKeyAndRetries)
{
    const std::pair<bool ScriptedSecretStore::*, QString> cases[] = {
        {&ScriptedSecretStore::isLocked, qtTrId("store.locked")},
        // As if the user had canceled the creation of a keyring.
        {&ScriptedSecretStore::refusesWrites, qtTrId("store.keyNotSaved").arg(AppPaths::supportDirectory())},
    };
    for (const auto& [obstacle, sentence] : cases) {
        const QTemporaryDir folder;
        ScriptedSecretStore secrets;
        secrets.*obstacle = true;
        KeychainManager keychain(secrets);
        SealedTableFormat format;
        format.file = u"entries.db"_s;
        format.keychainKeyName = u"Key"_s;
        SealedTable store(format, folder.path(), keychain);

        QWidget window;
        // The layout hands the notice to the window, which is declared after the store and so
        // deletes the notice before the store goes.
        auto* notice = new StoreNotice(store);
        // A widget without a parent opens as a window of its own when shown, so the notice must
        // wait for the layout.
        EXPECT_FALSE(notice->isVisible()) << "shown as a separate window";
        (new QVBoxLayout(&window))->addWidget(notice);
        window.show();
        EXPECT_TRUE(notice->isVisible());
        EXPECT_EQ(notice->findChild<QLabel*>()->text(), sentence);

        secrets.*obstacle = false;
        notice->findChild<QPushButton*>()->click();
        EXPECT_FALSE(notice->isVisible());
    }
}
