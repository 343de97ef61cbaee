#include "e2e/pictures/Email.h"
#include "e2e/pictures/Pictures.h"

#include <QRandomGenerator>
#include <QScreen>

/// Where the small windows open over the middle of the email's empty part.
class WritingPictures : public Pictures
{
protected:
    static bool open(Email& email)
    {
        const QPoint middle = QGuiApplication::primaryScreen()->availableGeometry().center();
        email.setGeometry(middle.x() - 360, middle.y() - 360, 720, 360);
        email.show();
        return comesToFront(email.windowTitle());
    }
};

TEST_F(WritingPictures, Dictation)
{
    // No room is as silent as a microphone that nobody plays into. That is reported as muted.
    QByteArray noise(60 * 16000 * 2, '\0');
    for (qsizetype sample = 0; sample < noise.size(); sample += 2)
        noise[sample] = char(QRandomGenerator::global()->bounded(8));
    writeFile(quorin.home() + u"/noise.raw"_s, noise);
    const Task<> room = sound.play(quorin.home() + u"/noise.raw"_s);
    start({{u"useEnglishSpeechRecognition"_s, true}});
    Email email(u"Thursday"_s);
    ASSERT_TRUE(open(email));
    Picture picture;
    picture.add(email.windowTitle());
    fingers.press({"Control_R", "Shift_L"});
    ASSERT_TRUE(user.sees(u"Listening"_s));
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
    press(u"ctrl+a"_s);
    Picture picture;
    picture.add(email.windowTitle());
    QCursor::setPos(email.mapToGlobal(QPoint(20, 150))); // below the text
    fingers.press({"Control_R", "Alt_L"});
    fingers.release();
    ASSERT_TRUE(comesToFront(u"Rewrite as"_s));
    picture.add(u"Rewrite as"_s).save(u"writing-coach"_s);
}
