/*
 * Feeds PieceDecoder with artificial sound and checks where it cuts speech into pieces and what it
 * does with the model's answers. Both the speech detector and the model are simple functions here,
 * so the results depend on nothing but the decoder. Each call of the model is recorded in
 * "pieces", including those for previews by textSoFar(), so the tests can tell when speech was
 * transcribed again.
 */
#include "platform/linux/speech/PieceDecoder.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using testing::DoubleNear;
using testing::Pointwise;

/// Everything except zeros counts as speech, and the model is a function that the test provides.
class PieceDecoderTest : public testing::Test
{
protected:
    // Sound has 16,000 samples per second, so 0.2 seconds are 3,200 samples.
    void feed(double seconds, qint16 level) { decoder.feed(std::vector<qint16>(size_t(seconds * 16000), level)); }
    void speak(double seconds) { feed(seconds, 8000); }
    void pause(double seconds) { feed(seconds, 0); }

    /// The length of each piece that the model was given, in seconds, with a quarter of a second of silence.
    std::vector<double> pieces;
    // By default, the text is the number of the call, as the piece is added before the model is
    // asked. Tests can replace this function at any time, because the decoder reaches it through
    // the fixture.
    std::function<QString(double seconds)> model = [this](double) { return QString::number(pieces.size()); };
    PieceDecoder decoder{[](std::span<const float> window) { return window.front() != 0; },
                         [this](std::span<const float> piece) {
                             pieces.push_back(double(piece.size()) / 16000);
                             return model(pieces.back());
                         }};
};

TEST_F(PieceDecoderTest, SplitsSpeechAtPauses)
{
    pause(5);
    EXPECT_TRUE(decoder.textSoFar().isEmpty());
    speak(1), pause(0.5), speak(1), pause(1.1); // a breath doesn't end a short piece
    speak(5), pause(0.5);                       // but it ends a long one
    speak(0.5);
    EXPECT_EQ(decoder.end().toStdString(), "1 2 3");
    // The first piece has 1 + 0.5 + 1 = 2.5 seconds of speech and breath plus 0.75 of silence. The
    // last has 0.5 plus only 0.65, as no pause follows it.
    EXPECT_THAT(pieces, Pointwise(DoubleNear(0.04), {3.25, 5.75, 1.15}));
}

TEST_F(PieceDecoderTest, SplitsLongSpeechAtQuietMoments)
{
    // A level of 100 isn't zero, so the detector finds no pause in these ten minutes. The cuts
    // have to come from the loudness, once per 11.8 + 0.2 seconds.
    for (int sentence = 0; sentence < 50; ++sentence)
        speak(11.8), feed(0.2, 100);
    decoder.end();
    EXPECT_THAT(pieces, Pointwise(DoubleNear(0.15), std::vector(50, 12.25)));
    // 50 × 12.25 = 612.5, so no speech is lost or used twice at the cuts.
    EXPECT_NEAR(std::accumulate(pieces.begin(), pieces.end(), 0.0), 612.5, 0.04);
}

TEST_F(PieceDecoderTest, FinalTextIncludesSpeechMissingFromThePreview)
{
    speak(1);
    EXPECT_EQ(decoder.textSoFar().toStdString(), "1");
    speak(0.2);
    EXPECT_EQ(decoder.textSoFar().toStdString(), "1");
    // The 0.2 seconds were too little for a new preview, but the end asks the model a second time.
    EXPECT_EQ(decoder.end().toStdString(), "2");
}

TEST_F(PieceDecoderTest, DoesNotDecodeFinishedSpeechTwice)
{
    speak(1), pause(0.05);
    decoder.textSoFar();
    pause(0.2);
    // Only silence has followed the preview, so its text is used and the model isn't called again.
    EXPECT_EQ(decoder.end().toStdString(), "1");
}

TEST_F(PieceDecoderTest, TriesAgainAfterAnEmptyPreview)
{
    // An empty answer makes the decoder ask once more with faster speech, so the first
    // transcription uses up both empty answers.
    model = [this](double) { return pieces.size() <= 2 ? QString() : u"Yes."_s; };
    speak(1), pause(0.05);
    EXPECT_EQ(decoder.textSoFar().toStdString(), "");
    pause(0.2);
    EXPECT_EQ(decoder.end().toStdString(), "Yes.");
}

TEST_F(PieceDecoderTest, DetectsPausesOnlyAfterWords)
{
    model = [this](double) { return pieces.size() <= 2 ? QString() : u"Yes."_s; };
    speak(0.2), pause(3); // a cough
    EXPECT_FALSE(decoder.hasPaused());
    speak(1), pause(1.4);
    EXPECT_FALSE(decoder.hasPaused());
    // The pause is now 1.4 + 0.3 = 1.7 seconds long, which is enough.
    pause(0.3);
    EXPECT_TRUE(decoder.hasPaused());
}

TEST_F(PieceDecoderTest, SplitsSpeechWhenTheModelLoops)
{
    model = [](double seconds) { return seconds > 7 ? u"and so on "_s.repeated(10) : u"No, no, no."_s; };
    // The whole is 8.25 seconds long and makes the model loop. Cut in the middle of the quiet
    // moment, the parts have 3 + 0.1 + 0.25 and 0.1 + 4.8 + 0.25 seconds, both below 7. Three
    // times "no" isn't taken for a loop.
    speak(3), feed(0.2, 100), speak(4.8);
    EXPECT_EQ(decoder.end().toStdString(), "No, no, no. No, no, no.");
    EXPECT_THAT(pieces, Pointwise(DoubleNear(0.1), {8.25, 3.35, 5.15}));
}

TEST_F(PieceDecoderTest, RemovesRepeatedPhrases)
{
    model = [](double) { return u"Well"_s + u", you know"_s.repeated(10) + u'.'; };
    speak(0.8);
    EXPECT_EQ(decoder.end().toStdString(), "Well, you know.");
}

TEST_F(PieceDecoderTest, UsesTodaysSpelling)
{
    const std::pair<QString, QString> cases[] = {
        {u"To-morrow? Any one is free to-day, but not to-night. Good-bye."_s,
         u"Tomorrow? Anyone is free today, but not tonight. Goodbye."_s},
        {u"Every one is free to morrow, but ten per cent are late."_s,
         u"Everyone is free tomorrow, but ten percent are late."_s},
        {u"The day-to-day work changes from day to day."_s, {}},
        {u"Every one of us works from day to night, but only two at any one time."_s, {}},
    };
    for (const auto& [heard, text] : cases) {
        model = [heard](double) { return heard; };
        // Another second is enough for a new preview. Without a pause it's all one piece, so the
        // new answer replaces the one before. An empty expectation means that the text stays as it
        // was heard.
        speak(1);
        EXPECT_EQ(decoder.textSoFar().toStdString(), (text.isEmpty() ? heard : text).toStdString());
    }
}

TEST_F(PieceDecoderTest, NeverReplacesWordsWithNothing)
{
    // 1.6 seconds become 1.85 with the added silence, which is too long for this model until the
    // speech is made faster.
    model = [](double seconds) { return seconds > 1 && seconds < 1.5 ? u"Yes."_s : QString(); };
    speak(1.6);
    EXPECT_EQ(decoder.textSoFar().toStdString(), "Yes.") << "transcribes it again, but faster";
    speak(1);
    EXPECT_EQ(decoder.end().toStdString(), "Yes.");
}
