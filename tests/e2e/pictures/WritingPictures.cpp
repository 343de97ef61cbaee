/*
 * Takes pictures of small windows in front of an email. The email is added first, so it's the
 * lower layer, and the program's window is added on top once it's there.
 */
#include "e2e/pictures/Email.h"
#include "e2e/pictures/Pictures.h"
#include "support/ServerProcess.h"

#include <QScreen>

/// An email to Anna, with one of Quorin's small windows in front of it.
class WritingPictures : public Pictures
{
protected:
    // The email's lower edge is at the middle of the screen, which leaves room below. With the
    // middle at (960, 540), it covers 600 to 1320 across and 180 to 540 down.
    static bool open(Email& email)
    {
        const QPoint middle = QGuiApplication::primaryScreen()->availableGeometry().center();
        email.setGeometry(middle.x() - 360, middle.y() - 360, 720, 360);
        email.show();
        return becomesActive(email.windowTitle());
    }
};

TEST_F(WritingPictures, Dictation)
{
    // Quorin mistakes complete silence for a muted microphone.
    ServerProcess noise;
    noise.launch(u"pacat"_s,
                 {u"--rate=16000"_s, u"--channels=1"_s, u"--format=s16le"_s, u"--volume=3500"_s, u"/dev/urandom"_s});
    start({{u"useEnglishSpeechRecognition"_s, true}});
    Email email(u"Thursday"_s);
    ASSERT_TRUE(open(email));
    Picture picture;
    picture.add(email.windowTitle());
    // The keys stay down, so the program is still listening when the picture is taken.
    fingers.press({"Control_R", "Shift_L"});
    ASSERT_TRUE(user.sees(u"Listening"_s));
    // Playing goes on while the test waits for the words, so the task has to be kept.
    const Task<> voice = sound.play(u"tests/e2e/pictures/tell-anna.wav"_s);
    ASSERT_TRUE(user.sees(u"Monday works"_s));
    picture.add({}).save(u"quorin"_s);
}

TEST_F(WritingPictures, Coach)
{
    start();
    Email email(u"Your photos"_s, u"hey anna, got your photos, they're great!! can you send me the one with the "
                                  "lighthouse again, the file was broken somehow"_s);
    ASSERT_TRUE(open(email));
    // The selection has to be there before the email is added, so that the picture shows it.
    press(u"ctrl+a"_s);
    Picture picture;
    picture.add(email.windowTitle());
    QCursor::setPos(email.mapToGlobal(QPoint(20, 150))); // below the text
    fingers.press({"Control_R", "Alt_L"});
    fingers.release();
    ASSERT_TRUE(becomesActive(u"Rewrite as"_s));
    picture.add(u"Rewrite as"_s).save(u"writing-coach"_s);
}
