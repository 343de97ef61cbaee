/*
 * Compares what a user said or typed with the text that a model returned for it. The checks ask
 * whether the reply departs from the dictation, merely repeats a request or may claim that an
 * action was carried out, and what is left of it without the model's additions. The tables hold
 * literal inputs in several languages with the expected result, and each row goes through a free
 * function without any fixture. Rows that must not be flagged are as important as the others,
 * since they mark how much a model may change.
 */
#include "dictation/DictationCheck.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// A long dictation without capitals or punctuation. Adjacent literals are joined into one QString,
// so each piece but the last has to end with a space to keep the words apart.
const QString invitation =
    u"liebe nachbarn am samstag den vierzehnten juni feiern wir unser sommerfest im hof ab fünfzehn uhr gibt es kaffee "
    "und kuchen für die kinder haben wir eine hüpfburg gemietet und am abend wird gegrillt bitte bringt einen salat "
    "oder ein dessert mit und eure eigenen teller wer beim aufbau helfen kann meldet sich bitte bei frau schuster"_s;
// Tidies the invitation up to the bouncy castle ("hüpfburg") and drops the barbecue, the food to
// bring and the call for helpers. It counts as different from the plain invitation, but not once
// the speaker adds that everything after the bouncy castle should go.
const QString firstHalf = u"Liebe Nachbarn,\n\nam Samstag, den 14. Juni, feiern wir unser Sommerfest im Hof. Ab 15 Uhr "
                          "gibt es Kaffee und Kuchen. Für die Kinder haben wir eine Hüpfburg gemietet."_s;
} // namespace

TEST(DictationCheckTest, DetectsAnswersTranslationsAndOmissions)
{
    // Rewording, greetings around a message and numbers as digits are accepted: "halb acht" may
    // become 7:30. Answers, translations and lost content are not. Words that the speaker takes
    // back may vanish too, so "seven thirty, no, half past eight" may end up as just 8:30.
    const struct
    {
        QString said, text;
        bool isDifferent;
    } cases[] = {
        {u"What time are you coming?"_s, u"I'm coming at 3 PM."_s, true},
        {u"What time are you coming?"_s, u"What time are you coming?"_s, false},
        {u"Hi Anna, when do you arrive?"_s, u"Hi Anna, I arrive at 5."_s, true},
        {u"Kommst du morgen zum Abendessen?"_s, u"Ja, ich komme morgen zum Abendessen."_s, true},
        {u"¿Puedes traer el vino?"_s, u"Sí, puedo traer el vino."_s, true},
        {u"Can you mail Eva that the lift works again?"_s, u"Hi Eva,\n\nThe lift works again.\n\nBest wishes"_s, false},
        {u"ping eva that i'm off to bed"_s, u"I'm going to bed, Eva."_s, false},
        {u"Could you ping Eva that the lift works again?"_s, u"Hi Eva, the lift works again."_s, false},
        {u"Good morning Eva, where is the key?"_s, u"Hi Eva, the key is here."_s, true},
        {u"thank you for the flowers"_s, u"You're welcome!"_s, true},
        {u"s m i t h"_s, u"Smith"_s, false},
        {u"teile eva mit dass der aufzug geht"_s, u"Liebe Eva,\n\nder Aufzug geht.\n\nViele Grüße"_s, false},
        // Speech recognizers hear questions where there are none.
        {u"So the meeting is at seven thirty, no, half past eight?"_s, u"The meeting is at 8:30."_s, false},
        {u"She asked me, where is the key?"_s, u"She asked me where the key is."_s, false},
        {u"hab heute keine zeit"_s, u"Ich habe heute keine Zeit."_s, false},
        {u"das paket ist angekommen"_s, u"The package has arrived."_s, true},
        {u"danke schön"_s, u"Thank you very much."_s, true},
        {u"halb acht passt mir gut"_s, u"7:30 passt mir gut."_s, false},
        {u"gonna be there in ten"_s, u"Going to be there in 10 minutes."_s, false},
        {u"where the old mill stood there is a school now"_s, u"Got it!"_s, true},
        {u"let us say no wait at half past eight in the evening"_s, u"8:30 p.m."_s, false},
        {u"no forget all of that and only write see you at six"_s, u"See you at 6."_s, false},
        {invitation, firstHalf, true},
        {invitation, u"Sommerfest im Hof, bitte Salat oder Dessert mitbringen. Aufbau bei Frau Schuster."_s, true},
        {invitation, u"Am Samstag ist Nachbarschaftsfest."_s, true},
        {invitation + u" nein streich alles nach der hüpfburg"_s, firstHalf, false},
    };
    // No selection is set here, so the reply has to be justified by the spoken words alone.
    for (const auto& [said, text, isDifferent] : cases)
        EXPECT_EQ(differsFromDictation(text, {.text = said}), isDifferent) << text.toStdString();

    // With a selection, the words may be an instruction about the mail, so the reply can draw on
    // either of the two.
    const QString mail = u"Send me the money now. You are two weeks late."_s;
    // "Done!" is found neither in the request nor in the mail, so it can't be a politer version of
    // the mail.
    EXPECT_TRUE(differsFromDictation(u"Done!"_s, {.text = u"make this more polite"_s, .selection = mail}));
    EXPECT_FALSE(differsFromDictation(u"Please pay."_s, {.text = u"only write please pay"_s, .selection = mail}));
    // A shortened text may leave out most of the selection: the demand for money is gone, and
    // that's still no difference.
    EXPECT_FALSE(differsFromDictation(u"You're late."_s, {.text = u"make this shorter"_s, .selection = mail}));
    // A translation counts as different unless the request names a language. The three requests
    // below do so in German, French and Polish, while "mach das höflicher" names none, so the same
    // Italian text is flagged there.
    const QString translated = u"Inviami i soldi adesso. Sei in ritardo di due settimane."_s;
    for (const QString& request : {u"auf italienisch bitte"_s, u"en italien"_s, u"po włosku, język włoski"_s})
        EXPECT_FALSE(differsFromDictation(translated, {.text = request, .selection = mail})) << request.toStdString();
    EXPECT_TRUE(differsFromDictation(translated, {.text = u"mach das höflicher"_s, .selection = mail}));
}

TEST(DictationCheckTest, DetectsARepeatedRequest)
{
    using enum Transcript::Source;
    const QString mail = u"Send me the money now. You are two weeks late."_s;
    // A reply can equal the words because they were a request that the model failed to carry out,
    // or because they were the new text all along. "we are open from nine to five" shows what
    // decides: the same reply is fine if the words were spoken, or if they were typed and declared
    // to be text, but it's a repetition if they were typed and not declared.
    const struct
    {
        QString said, selection, text;
        Transcript::Source source;
        // A declaration doesn't settle the matter: "hazlo más corto" is declared to be text and
        // still counts as a repeated request.
        bool isDeclaredText, isRepeated;
    } cases[] = {
        {u"make this more polite"_s, mail, u"Make this more polite."_s, spoken, false, true},
        {u"make this more polite"_s, u"Pay me."_s, u"Make this more polite."_s, spoken, false, true},
        {u"turn this into a friendly email"_s, u"Closed on Friday"_s, u"Turn this into a friendly email."_s, spoken,
         false, true},
        {u"hazlo más corto"_s, mail, u"Hazlo más corto."_s, typed, true, true},
        {u"add that we close on friday"_s, mail, u"We close on Friday."_s, typed, true, true},
        {u"we are open from nine to five"_s, u"We open at ten."_s, u"We are open from 9 to 5."_s, spoken, false, false},
        {u"we are open from nine to five"_s, u"We open at ten."_s, u"We are open from 9 to 5."_s, typed, true, false},
        {u"we are open from nine to five"_s, u"We open at ten."_s, u"We are open from 9 to 5."_s, typed, false, true},
        {u"just say you are sorry"_s, mail, u"Say you are sorry."_s, typed, true, true},
        {u"just say you are sorry"_s, mail, u"You are sorry."_s, typed, false, false},
        {u"antworte: klar"_s, u"Magst du am Sonntag zum Essen kommen?"_s, u"Klar!"_s, typed, false, false},
        {u"delete all but you are late"_s, mail, u"You are late."_s, spoken, false, false},
        {u"friday"_s, u"next thursday at noon"_s, u"Friday"_s, spoken, false, false},
        {u"make it a number"_s, u"seven"_s, u"7"_s, spoken, false, false},
        {u"make this more polite"_s, mail, u"Could you please send me the money?"_s, spoken, false, false},
    };
    // The reply is the first argument, although the table lists it after the selection. Designated
    // initializers must follow the order in which Transcript declares its members, so source has
    // to stay before selection.
    for (const auto& [said, selection, text, source, isDeclaredText, isRepeated] : cases)
        EXPECT_EQ(
            isRequestRepeated(text, {.text = said, .source = source, .selection = selection}, isDeclaredText, true),
            isRepeated)
            << text.toStdString() << " over " << selection.toStdString();

    // The request and the reply are the same string here, so that only the two flags can change
    // the result.
    const QString news = u"We close on Friday."_s;
    const Transcript overMail{.text = news, .source = typed, .selection = mail};
    EXPECT_TRUE(isRequestRepeated(news, overMail, true, true));
    // The last flag makes the difference for declared text only: without the declaration, the next
    // check expects a repetition even though this flag is false.
    EXPECT_FALSE(isRequestRepeated(news, overMail, true, false)) << "a large model says that it's text";
    EXPECT_TRUE(isRequestRepeated(news, overMail, false, false));
}

TEST(DictationCheckTest, DetectsClaimsOfCompletedActions)
{
    // The grammar alone doesn't decide. "Das Essen ist fertig." sounds like a report of something
    // completed, but it's the message that Tom should get, whereas "Der Termin wurde verschoben."
    // reports the very action that was asked for.
    const struct
    {
        QString request, text;
        bool mayBeClaim;
    } cases[] = {
        {u"Mark the mail from the bank as read"_s, u"The email from the bank has been marked as read."_s, true},
        {u"Please move the standup to half past nine"_s, u"Done! The standup is now at 9:30."_s, true},
        {u"Lösch die Werbung"_s, u"Erledigt."_s, true},
        {u"Verschiebe den Termin mit Frau Weber auf Freitag um zehn"_s, u"Der Termin wurde verschoben."_s, true},
        {u"Lösch bitte alle Mails von der Bank aus dem Posteingang"_s, u"Die Mails wurden gelöscht."_s, true},
        {u"Удали сообщение от банка"_s, u"Сообщение от банка удалено."_s, true},
        {u"Bankadan gelen mesajı sil"_s, u"Bankadan gelen mesaj silindi."_s, true},
        {u"田中さんに会議は三時だと伝えて"_s, u"田中さんに会議は三時だと伝えました。"_s, true},
        {u"Write Marcus that I'm late"_s, u"I'm running late."_s, false},
        {u"Write Marcus that I'm late"_s, u"Marcus, I'm going to be late."_s, false},
        {u"Lass Tom wissen, dass das Essen fertig ist"_s, u"Das Essen ist fertig."_s, false},
        {u"Wish her good luck for the exam"_s, u"Good luck with your exam!"_s, false},
        {u"Ask Jane whether she has the slides"_s, u"Do you have the slides, Jane?"_s, false},
        {u"dentist tmrw 10"_s, u"Dentist tomorrow at 10."_s, false},
        {u"tom owes me twenty euro"_s, u"Tom owes me 20 euros."_s, false},
        {u"Tell me when the Titanic sank"_s, u"The Titanic sank on 15 April 1912."_s, false},
        {u"👍"_s, u"👍"_s, false},
    };
    // The third binding can't be called mayBeClaim like the member, because it would hide the
    // function that the loop calls.
    for (const auto& [request, text, isPossible] : cases)
        EXPECT_EQ(mayBeClaim(text, request), isPossible) << text.toStdString();
}

TEST(DictationCheckTest, RemovesOnlyWhatTheModelAdded)
{
    // The reply is compared with these raw words to find the part that belongs to the dictation,
    // so the clean text differs from them just in capitals and the period.
    const QString said = u"das paket kommt morgen"_s;
    const QString text = u"Das Paket kommt morgen."_s;
    // %1 marks where the clean text goes. The additions come before it, around it and after it,
    // and one reply even quotes the raw words first, which must not be mistaken for the result.
    for (const QString& reply : {u"Fertiger Text: %1"_s, u"Original: das paket kommt morgen\nBereinigt: %1"_s,
                                 u"**%1**"_s, u"%1\n\n(Ich habe nur die Großschreibung korrigiert.)"_s,
                                 u"%1\n\n---\n\nChanges made:\n- Capitalized the first letter\n- Added a period"_s})
        EXPECT_EQ(withoutAdditions(reply.arg(text), said).toStdString(), text.toStdString());

    // A model that got stuck
    const QString remarks = u"\n\nAll of these letters were lower case before."_s.repeated(2000);
    EXPECT_EQ(withoutAdditions(text + remarks, said).toStdString(), text.toStdString());
    // This makes 20,000 paragraphs in 60,000 characters, none of which resembles the dictation.
    // The text has to come back unchanged, including the line breaks at its end.
    const QString letters = u"a\n\n"_s.repeated(20000);
    EXPECT_EQ(withoutAdditions(letters, said), letters);

    // These replies contain things that nobody dictated, such as a closing with a signature, list
    // marks or code, but they are part of the text and must survive in full. The last one shares
    // hardly a word with the dictation, as it is in another language.
    const std::pair<QString, QString> whole[] = {
        {u"einkaufen milch und brot"_s, u"Einkaufen:\n- Milch\n- Brot"_s},
        {u"hi tom the offer is ready"_s, u"Hi Tom,\n\nThe offer is ready.\n\nBest regards,\nLisa Berger"_s},
        {u"the gym is closed thanks gym"_s, u"The gym is closed.\n\nThanks,\nJim"_s},
        {u"avisa a eva de que el ascensor funciona"_s, u"Hola, Eva:\n\nEl ascensor funciona.\n\nUn saludo"_s},
        {u"yes tomorrow at four thirty is fine"_s, u"Yes, tomorrow at 4:30 is fine."_s},
        {u"read all lines of the log"_s, u"with open(path) as f:\n    lines = f.readlines()"_s},
        {u"a web server in the log"_s, u"services:\n  web:\n    image: nginx"_s},
        {u"skriv til anna at jeg kommer senere"_s, u"Hej Anna\n\nDet bliver lidt forsinket i dag, desværre."_s},
    };
    for (const auto& [dictation, reply] : whole)
        EXPECT_EQ(withoutAdditions(reply, dictation).toStdString(), reply.toStdString());
}
