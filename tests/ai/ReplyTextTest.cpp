#include "ai/ReplyText.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
struct Case
{
    QString reply;
    QString original;
    QString text; ///< what remains
};

void check(const Case& expected, bool isCode)
{
    const QString text = textFromReply(expected.reply, {.original = expected.original, .isCode = isCode}).text;
    EXPECT_EQ(text.toStdString(), expected.text.toStdString());
}
} // namespace

TEST(ReplyTextTest, RemovesIntroductionsAndRemarks)
{
    const QString said = u"see you at eight at the station"_s;
    const QString text = u"See you at 8 at the station."_s;
    const QString around[] = {
        u"%1"_s,
        u"<think>Hm.</think>\"%1\""_s,
        u"<dictation>\n%1\n</dictation>"_s,
        u"Here is the cleaned-up message:\n\n%1"_s,
        u"Here's the corrected text: %1"_s,
        u"Here's a friendlier version of the text:\n\n“%1”"_s,
        u"**Corrected version:**\n%1"_s,
        u"Sure! Here's the message:\n\n%1\n\nLet me know if you'd like any changes!"_s,
        u"%1\n\n(Note: I only corrected capitalization and punctuation.)"_s,
        u"Hier ist die korrigierte Nachricht:\n\n„%1“"_s,
        u"```\n%1\n```"_s,
        u"Here's the cleaned-up email:\n\nSubject: Tonight\n\n%1\n\n[Your Name]"_s,
        u"**Subject:** Tonight\n\n%1\n[Your Name]\n[Your Position]"_s,
        u"um see you at eight at the station → %1"_s,
        u"→ %1"_s,
        u"<dictation>\nsee you at eight\n</dictation>\n\n%1\n\n<dictation>\nand another"_s,
        u"<chat message>%1</chat message>"_s,
        u"**Professional Version**\n\n%1"_s,
    };
    for (const QString& reply : around)
        check({reply.arg(text), said, text}, false);

    const QString table = u"| Tea | Price |\n|---|---|\n| Mint | 2 |"_s;
    check({u"Here's a table with teas and prices:\n\n"_s + table, u"a table with teas and prices"_s, table}, false);

    const QString list = u"- Shoes\n- Umbrella"_s;
    check({u"Here's a simple packing list for Berlin:\n\n%1\n\nLet me know if you need anything else!"_s.arg(list),
           u"packing list for berlin"_s, list},
          false);
}

TEST(ReplyTextTest, PreservesTheUsersIntroductionsAndRemarks)
{
    const Case cases[] = {
        {u"Here's the message:\nWe are closed."_s, u"here's the message colon new line we are closed"_s, {}},
        {u"Here's the code: 4711"_s, u"tell her the code four seven one one"_s, {}},
        {u"Three things for the fair:\n\n- a stand\n- a badge"_s,
         u"three things for the fair a stand and a badge"_s,
         {}},
        {u"Voici le message :\nNous sommes fermés."_s, u"Das ist die Nachricht:\nWir haben zu."_s, {}},
        {u"Hi Eva.\n\nLet me know if you want any changes."_s, u"Hallo Eva.\n\nSagen Sie, was zu ändern ist."_s, {}},
        {u"The bill is here.\n\nNote: the original follows."_s, u"the bill is here note the original follows"_s, {}},
        {u"Hi Tom,\n\nthe slides are ready.\n\nLet me know if you want any changes."_s,
         u"write tom that the slides are ready and ask whether he wants something else"_s,
         {}},
        {u"The offer stands until May.\n\nNote: the original follows by post."_s, u"offer until may and by post"_s, {}},
        {u"Hi Ann, here is the new version:\nhttps://ann.example/7"_s, u"send ann the link"_s, {}},
        {u"Hi Ann, here's the code:\n\n4711"_s, u"write ann the door opens with four seven one one"_s, {}},
        {u"Here's the guest list:\n\n- Ann\n- Tom"_s, u"send eva the guest list ann and tom"_s, {}},
        {u"Here are the notes of Monday:\n\n- The shop opens at 9."_s, u"list what we wrote down on monday"_s, {}},
        {u"Bring the draft.\n\nNote: it could still be improved."_s, u"bring the draft and say it isn't final"_s, {}},
        {u"Subject: Tiles\n\nHi Eva"_s, u"subject tiles hi eva"_s, {}},
        {u"Subject: Tiles"_s, u"tiles"_s, {}},
        {u"\"Yes,\" she said, \"of course.\""_s, u"yes she said of course"_s, {}},
        {u"\"Yes.\""_s, u"\"yes\""_s, {}},
        {u"\"Yes.\""_s, u"“yes”"_s, {}},
        {u"Run this:\n\n```\nmake\n```\n\nIt takes a minute."_s, u"run this make it takes a minute"_s, {}},
        {u"Click File → Open → Recent."_s, u"click file arrow open arrow recent"_s, {}},
        {u"See you on Monday.\n\nThanks,\nLisa\n\nPS: Lisa has the key."_s,
         u"see you on monday thanks lisa ps lisa has the key"_s,
         {}},
        {u"```sh\nmake\n```\nor\n```sh\nninja\n```"_s, u"make or ninja as code"_s, {}},
    };
    for (const Case& unchanged : cases)
        check({unchanged.reply, unchanged.original, unchanged.reply}, false);
}

TEST(ReplyTextTest, RemovesOnlyIntroductionsTheModelAdded)
{
    const QString mail = u"Dear all,\n\nthe lift is out of order: its cable broke.\n\nPlease use the stairs.\n\nTom"_s;
    const QString text = u"Dear all,\n\nThe lift is out of order.\n\nTom"_s;
    const QString shorter = u"make it shorter"_s;
    for (const QString& introduction :
         {u"Here is a more concise version:\n\n"_s, u"**Concise version:**\n\n"_s,
          u"Voici une version plus polie :\n\n"_s, u"Aquí tienes una versión más educada:\n\n"_s,
          u"Ecco una versione più gentile:\n\n"_s, u"Aqui está uma versão mais educada:\n\n"_s,
          u"Hier is een beleefdere versie:\n\n"_s, u"Oto uprzejmiejsza wersja:\n\n"_s,
          u"Вот более вежливый вариант:\n\n"_s}) {
        EXPECT_EQ(textFromReply(introduction + text, {.original = mail, .isRephrased = true}).text, text);
        EXPECT_EQ(
            textFromReply(introduction + text, {.original = shorter, .context = mail, .appliesToSelection = true}).text,
            text);
    }
    const QString yaml = u"command:\n  - serve\n  - --port=80"_s;
    EXPECT_EQ(
        textFromReply(yaml, {.original = u"rename"_s, .context = yaml, .appliesToSelection = true, .isCode = true})
            .text,
        yaml);
    const QString quotation = u"\"There is no lift.\""_s;
    EXPECT_EQ(
        textFromReply(quotation, {.original = u"fix it"_s, .context = quotation, .appliesToSelection = true}).text,
        quotation);
    const QString english = u"Here is the corrected text:\n- one\n- two"_s;
    EXPECT_EQ(textFromReply(english, {.original = u"Oto poprawiony tekst:\n- jeden\n- dwa"_s}).text, english);
}

TEST(ReplyTextTest, ExtractsCodeFromAnAnswer)
{
    const Case cases[] = {
        {u"`ls -la`"_s, u"list all files"_s, u"ls -la"_s},
        {u"$ ls -la"_s, u"list all files"_s, u"ls -la"_s},
        {u"```bash\nls -la\n```\n\nThis lists all files."_s, u"list all files"_s, u"ls -la"_s},
        {u"```sh\npip install x\n```\n```py\ndef g():\n    return 1\n```\nUse it:\n```py\ng()\n```"_s, u"write g"_s,
         u"def g():\n    return 1"_s},
        {u"Use this:\n```python\n    return g\n```"_s, u"return g"_s, u"    return g"_s},
        {u"\n    total = 0\n    return total\n"_s, u"rename s to total"_s, u"    total = 0\n    return total"_s},
        {u"x = 1\n```"_s, u"x is one"_s, u"x = 1"_s},
        {u"\"a string\""_s, u"a string"_s, u"\"a string\""_s},
    };
    for (const Case& expected : cases)
        check(expected, true);
}

TEST(ReplyTextTest, PreservesCodeBlocksInDocuments)
{
    const QString document = u"# Shop\n\n```bash\nmake\n```\n\n```\nshop/\n```\n\n## License\n\n[Your Name]"_s;
    for (const QString& reply :
         {u"%1"_s, u"```markdown\n%1\n```"_s, u"```\n%1\n```"_s, u"Here is the README:\n\n```md\n%1\n```\nEnjoy!"_s})
        EXPECT_EQ(textFromReply(reply.arg(document), {.original = {}, .isDocument = true}).text, document);
}

TEST(ReplyTextTest, RemovesRemarksAfterTheSignature)
{
    const QString mail = u"hey tom, i cant come tomorow because my car is broke. thanks, lisa"_s;
    const QString text = u"Hi Tom,\n\nI can't come tomorrow, as my car has broken down.\n\nThank you,\nLisa"_s;
    const QString reply = text + u"\n\n**Changes made:**\n\n* Corrected spelling."_s;
    EXPECT_EQ(textFromReply(reply, {.original = mail}).text, text);
    EXPECT_EQ(textFromReply(reply, {.original = mail, .context = u"and list your changes"_s}).text, reply);
}

TEST(ReplyTextTest, RemovesListsOfCorrections)
{
    const QString said = u"hey tom, i cant come on tuesday until you're car are back from the garage"_s;
    const QString text = u"Hey Tom, I can't come on Tuesday until your car is back from the garage."_s;
    const QString fixGrammar = u"Fix all grammar errors in the following text."_s;
    const QString list = u"\n\n**Changes made:**\n\n* \"you're\" → \"your\"\n* tuesday → Tuesday"_s;
    for (const QString& remark :
         {list, u"\n\n---\n\nExplanation: a name has a capital."_s, u"\n\nI changed \"are\" to \"is\"."_s}) {
        EXPECT_EQ(textFromReply(text + remark, {.original = said}).text, text);
        EXPECT_EQ(textFromReply(u"\""_s + text + u"\""_s + remark, {.original = said, .context = fixGrammar}).text,
                  text);
        EXPECT_EQ(
            textFromReply(text + remark, {.original = u"fix it"_s, .context = said, .appliesToSelection = true}).text,
            text);
    }
    const QString brief = u"Could you please bring the projector?"_s;
    EXPECT_EQ(textFromReply(brief + list, {.original = u"could you brign the beamer please"_s}).text, brief);
    const QString replaced = u"Bring the projector."_s;
    EXPECT_EQ(textFromReply(replaced + u"\n\nChanges made:\n- \"beamer\" → \"projector\""_s,
                            {.original = u"brign the beamer"_s})
                  .text,
              replaced);
    const std::pair<QString, QString> whole[] = {
        {u"announce version two"_s, {}},
        {said, u"correct this, and list the mistakes below it"_s},
        {said + u". changes: none"_s, fixGrammar},
        {u"tell all that version two is ready with a dark mode"_s, {}},
        {said + u" p.s. our new version has a dark mode"_s, fixGrammar},
    };
    for (const auto& [original, request] : whole)
        EXPECT_EQ(textFromReply(text + list, {.original = original, .context = request}).text, text + list);
}

TEST(ReplyTextTest, RemovesRemarksInAnyLanguage)
{
    const struct
    {
        QString request; ///< the request about the selected text
        QString said;
        QString text;
        QString remark;
        bool asksForRemark = false; ///< the user asked for the remark
    } cases[] = {
        {u"korrigiere das"_s, u"Mein Auto ist kaput. Geht Montag?"_s, u"Mein Auto ist kaputt. Geht Montag?"_s,
         u"**Änderungen:**\n- „kaput“ → „kaputt“"_s},
        {u"corrige esto"_s, u"El coche esta roto, vengo el lunes."_s, u"El coche está roto, voy el lunes."_s,
         u"Cambios realizados:\n1. Se añadió una tilde."_s},
        {u"correggi"_s, u"Non vengo perche la macchina e rotta."_s, u"Non vengo perché la macchina è rotta."_s,
         u"Ho apportato le seguenti modifiche:\n- Aggiunti gli accenti"_s},
        {u"corrige ça"_s, u"Ma voiture est cassé."_s, u"Ma voiture est cassée."_s,
         u"Remarque : j'ai corrigé l'accord."_s},
        {u"korrigiere das und erkläre es darunter"_s, u"Mein Auto ist kaput."_s, u"Mein Auto ist kaputt."_s,
         u"Erklärung: Es hat zwei t."_s, true},
    };
    for (const auto& [request, said, text, remark, asksForRemark] : cases) {
        const QString reply = text + u"\n\n"_s + remark;
        EXPECT_EQ(textFromReply(reply, {.original = request, .context = said, .appliesToSelection = true}).text,
                  asksForRemark ? reply : text);
        EXPECT_EQ(textFromReply(reply, {.original = said, .isRephrased = true, .isCorrected = true}).text, text);
    }

    const QString letter = u"Estimados señores:\n\nHe perdido mi tarjeta.\n\nAtentamente,"_s;
    const WritingRequest misspelt{.original = QString(letter).replace(u"At"_s, u"tA"_s), .isCorrected = true};
    EXPECT_EQ(textFromReply(letter, misspelt).text, letter);
    const WritingRequest plain{.original = QString(letter).replace(u'ñ', u'n'), .isCorrected = true};
    EXPECT_EQ(textFromReply(letter + u"\n\nPoprawiono pisownię."_s, plain).text, letter);
}

TEST(ReplyTextTest, RemovesExcessBlankLines)
{
    const QString reply = u"We close on Friday."_s + u"\n \n"_s.repeated(20'000) + u"We open on Monday."_s;
    EXPECT_EQ(textFromReply(reply, {.original = u"closed from friday to monday"_s}).text,
              u"We close on Friday.\n\nWe open on Monday."_s);
}
