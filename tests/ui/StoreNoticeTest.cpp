#include "ui/StoreNotice.h"

#include "storage/SealedTable.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QLabel>
#include <QPushButton>
#include <QTemporaryDir>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TEST(StoreNoticeTest, IsShownWhileItsStoreIsLockedAndLetsTheUserTryAgain)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    secrets.locked = true;
    KeychainManager keychain(secrets);
    SealedTableFormat format;
    format.keychainKeyName = u"Key"_s;
    SealedTable store(format, folder.path(), keychain);

    QWidget window;
    auto* notice = new StoreNotice(store);
    EXPECT_FALSE(notice->isVisible()) << "as a window of its own";
    (new QVBoxLayout(&window))->addWidget(notice);
    window.show();
    EXPECT_TRUE(notice->isVisible());
    EXPECT_EQ(notice->findChild<QLabel*>()->text(), qtTrId("store.locked"));

    secrets.locked = false;
    notice->findChild<QPushButton*>()->click();
    EXPECT_FALSE(notice->isVisible());
}
