/*
 * Checks that requests without an answer and unsent drafts survive the end of the program, while
 * finished ones are forgotten. `keep` returns a handle, and its lifetime stands for the work on a
 * request: dropping it forgets the text, unless `keepAll` was called before. The tests share a
 * folder and a keychain between several `UnfinishedTexts`, so that a later one finds what an
 * earlier one has saved.
 */
#include "storage/UnfinishedTexts.h"

#include "base/Files.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;
using Panel = UnfinishedTexts::Panel;

/// Each `UnfinishedTexts` is a run of the program.
class UnfinishedTextsTest : public testing::Test
{
protected:
    // Starts another run on the same folder and returns what it finds there. Loading goes on in
    // the event loop, so the list is read only after `isLoaded`. Sorting makes the result
    // independent of the order of saving.
    QStringList leftOver()
    {
        UnfinishedTexts next(folder.path(), keychain);
        EXPECT_TRUE(waitUntil([&] { return next.isLoaded(); }));
        QStringList texts;
        for (const UnfinishedText& text : next.leftOver())
            texts << text.text;
        texts.sort();
        return texts;
    }

    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
};

TEST_F(UnfinishedTextsTest, RestoresUnansweredRequestsAfterARestart)
{
    const QString request = u"Log in with the password hunter2, "_s + QString(500, u'x');
    UnfinishedTexts texts(folder.path(), keychain);
    const auto cutOff = texts.keep(request);
    // The returned handle is dropped at once, so this request counts as done and mustn't turn up
    // later.
    texts.keep(u"answered"_s);
    auto closed = texts.keep(u"closed by the end of the program"_s);
    texts.setDraft(Panel::request, u"half a requ"_s);
    const QList<ChatAttachment> files{{u"a.txt"_s, u"Dear Anna"_s, true}};
    texts.setDraft(Panel::chat, u"half a question"_s, files);
    EXPECT_THAT(texts.leftOver(), IsEmpty()) << "Quorin is still working on them";
    // This must precede `reset`. Otherwise, dropping the handle would forget the text, as it did
    // for "answered".
    texts.keepAll();
    closed.reset();
    texts.flush();
    // Sorting puts capitals before small letters, so "Log in" precedes "closed".
    EXPECT_THAT(leftOver(), ElementsAre(request, u"closed by the end of the program"_s));
    for (const QString& file : QDir(folder.path()).entryList(QDir::Files))
        EXPECT_FALSE(readFile(folder.filePath(file)).contains("hunter2")) << file.toStdString();

    UnfinishedTexts next(folder.path(), keychain);
    EXPECT_TRUE(waitUntil([&] { return next.draft(Panel::request) == u"half a requ"_s; }));
    EXPECT_EQ(next.draft(Panel::chat), u"half a question"_s);
    EXPECT_EQ(next.draftWithFiles(Panel::chat).files, files);
}

TEST_F(UnfinishedTextsTest, CrashesLoseAtMostOneSecond)
{
    UnfinishedTexts texts(folder.path(), keychain);
    const auto request = texts.keep(u"Greet Anna"_s);
    // Nothing calls `flush`, so the text must be saved from the event loop alone. Each check
    // starts a new run, and `request` must stay alive meanwhile, or the text would be forgotten.
    EXPECT_TRUE(waitUntil([this] { return leftOver() == QStringList{u"Greet Anna"_s}; }));
}

TEST_F(UnfinishedTextsTest, PreservesDraftsWhileTheKeyringIsLocked)
{
    secrets.isLocked = true;
    UnfinishedTexts texts(folder.path(), keychain);
    texts.setDraft(Panel::request, u"first"_s);
    texts.setDraft(Panel::request, u"second"_s);
    texts.setDraft(Panel::instruction, u"cancelled"_s);
    // An empty draft withdraws the earlier one, even before anything could be loaded or saved.
    texts.setDraft(Panel::instruction, {});
    EXPECT_EQ(texts.draft(Panel::request), u"second"_s);
    EXPECT_EQ(texts.draft(Panel::instruction), QString());
    await(keychain.unlock());
    EXPECT_TRUE(waitUntil([&] { return texts.isLoaded(); }));
    // Loading ends after the draft was set and mustn't replace it with older contents.
    EXPECT_EQ(texts.draft(Panel::request), u"second"_s);
}

TEST_F(UnfinishedTextsTest, ForgetsSentTextDespiteAFullDisk)
{
    UnfinishedTexts words(folder.path(), keychain);
    ASSERT_TRUE(waitUntil([&] { return words.isLoaded(); }));
    auto answered = words.keep(u"Greet Anna"_s);
    words.setDraft(Panel::chat, u"What's the time?"_s);
    // Both texts must be on the disk first. Otherwise, there would be nothing to remove from it
    // below.
    words.flush();
    {
        const FullDisk full;
        answered.reset();
        words.setDraft(Panel::chat, {});
    }
    EXPECT_TRUE(words.draft(Panel::chat).isEmpty());
    // Forgetting couldn't be written while the disk was full, so it has to be caught up on now. If
    // it were dropped, the next run would offer the answered request again.
    words.flush();
    EXPECT_THAT(leftOver(), IsEmpty());
}
