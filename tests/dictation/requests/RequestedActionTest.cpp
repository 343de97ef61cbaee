/*
 * Checks when asksForAction takes words as a reminder, calendar or email action rather than as
 * text to insert. The first test ranks the contexts from the one that demands the clearest wording
 * to the most lenient, and runs each sentence through all of them. The second covers chat messages
 * and text without a target, where a similar sentence may be meant for another person.
 */
#include "dictation/requests/RequestedAction.h"
#include "config/Settings.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// A sentence accepted in one context must also be accepted in each more lenient one, which lets a
// single value per row stand for five expected verdicts.
TEST(RequestedActionTest, RecognizesActionsByContext)
{
    /// The first of these in which the words count as a request to Quorin.
    enum From { mail, notes, document, typed, onceSaid, never };
    // "Check email." has the value `notes`: it is refused in a spoken mail, where it could be part
    // of the letter, but accepted in notes, in a document, when typed and as a known request.
    // `never` comes after all the contexts, so such rows are refused everywhere.
    const std::pair<QString, From> cases[] = {
        {u"Please add Lena's birthday to my calendar."_s, mail},
        {u"Delete the newsletter from Fernhill."_s, mail},
        {u"Remind me tomorrow, at ten to call Anna."_s, mail},
        {u"Remind me to call the dentist tomorrow at ten."_s, mail},
        {u"Set a reminder for Friday at nine."_s, mail},
        {u"Check my e-mail."_s, mail},
        {u"What's on my calendar today?"_s, mail},
        {u"Remind me to bring the cake."_s, notes},
        {u"Wake me up at seven."_s, notes},
        {u"Erinnere mich an den Zahnarzt."_s, notes},
        {u"Check email."_s, notes},
        {u"Please show my last five emails."_s, notes},
        {u"Reply to email 2: I'll see you at noon."_s, notes},
        {u"Schedule a call with Anna."_s, document},
        {u"Do I have any new emails?"_s, notes},
        {u"Cancel my meeting with Paul."_s, typed},
        {u"Make an appointment with the hairdresser on Tuesday."_s, typed},
        {u"RSVP yes to Hannah."_s, typed},
        {u"Call the dentist tomorrow at ten."_s, onceSaid},
        {u"Cancel my 3 pm."_s, onceSaid},
        {u"Nudge me at five about the oven."_s, onceSaid},
        {u"Put lunch with Tom on Friday at noon."_s, onceSaid},
        {u"Send an email to Tom saying that I will be late."_s, onceSaid},
        {u"Forward this email to Ann."_s, onceSaid},
        {u"Tell Anna by email that I can't come."_s, onceSaid},
        {u"Tell Bob that one o'clock is fine."_s, onceSaid},
        {u"Could you let Ben know I can't come?"_s, onceSaid},
        {u"Let me know if one o'clock is fine."_s, never},
        {u"Schreib eine E-Mail an meinen Vermieter."_s, never},
        {u"Quelle est la différence entre un rendez-vous et une réunion ?"_s, never},
        {u"Write me an email template for a refund."_s, never},
        {u"I will add it to my calendar."_s, never},
        {u"My email address is anna at example dot com."_s, never},
        {u"The unread books are on the shelf."_s, never},
        {u"Remind me of the holidays in Italy."_s, never},
        {u"Add that the discount ends on Friday."_s, never},
        {u"Delete the last sentence."_s, never},
        {u"Check email addresses before you send the invitations."_s, never},
        {u"Create an event poster."_s, never},
        {u"Any new emails?"_s, notes},
        {u"Any meetings on Monday will be moved to the annex."_s, never},
        {u"Open my email and look at the second page."_s, document},
    };
    // The expectations don't mention `isOn`: recognizing an action must give the same answer
    // whether automation is on or off.
    for (const bool isOn : {false, true}) {
        Settings::shared().automationEnabled.set(isOn);
        for (const auto& [text, first] : cases) {
            // Asks about the current row in one context. The defaults describe speech of unknown
            // purpose, so each call below names only what differs from that.
            const auto asks = [&](ApplicationKind kind, Transcript::Source source = Transcript::Source::spoken,
                                  Transcript::Purpose purpose = Transcript::Purpose::unknown) {
                return asksForAction(
                    {.text = text, .source = source, .target = Application{.kind = kind}, .purpose = purpose});
            };
            // Enumerators compare by their position. For "Schedule a call with Anna." the value is
            // `document`, or 2, so this check (2 <= 0) and the next (2 <= 1) expect false, and the
            // following three expect true.
            EXPECT_EQ(asks(ApplicationKind::mail), first <= mail) << text.toStdString();
            EXPECT_EQ(asks(ApplicationKind::notes), first <= notes) << text.toStdString();
            EXPECT_EQ(asks(ApplicationKind::other), first <= document) << text.toStdString();
            // From here on the target is a mail again, the strictest one, so it is the source or
            // the purpose that makes the difference.
            EXPECT_EQ(asks(ApplicationKind::mail, Transcript::Source::typed), first <= typed) << text.toStdString();
            EXPECT_EQ(asks(ApplicationKind::mail, Transcript::Source::spoken, Transcript::Purpose::request),
                      first <= onceSaid)
                << text.toStdString();
        }
    }
    Settings::shared().automationEnabled.set(false);
}

// In a chat, "remind me" usually speaks to the other person, so even wording that names a day or a
// calendar is refused there.
TEST(RequestedActionTest, IgnoresRequestsToOtherPeople)
{
    for (const QString& text :
         {u"Can you remind me to bring the cake?"_s, u"Remind me tomorrow to bring your book."_s,
          u"Could you put it on my calendar, please?"_s, u"Remind me on Monday and I'll bring the drill."_s,
          u"Delete the email from Tom, it has a virus."_s, u"Set a reminder for Friday. The deadline is at noon."_s}) {
        EXPECT_FALSE(asksForAction({.text = text, .target = Application{.kind = ApplicationKind::message}}))
            << text.toStdString();
    }
    const Application messages{.kind = ApplicationKind::message};
    // Being addressed by name lifts that restriction, and a misheard name still counts. "Quarren"
    // is close enough, while "Karen" in the next check is not and must be treated as another
    // person.
    EXPECT_TRUE(asksForAction({.text = u"Hey, Quarren, can you remind me to call Mum?"_s, .target = messages}));
    EXPECT_FALSE(asksForAction({.text = u"Hey Karen, can you remind me to call Mum?"_s, .target = messages}));
    EXPECT_FALSE(asksForAction({.text = u"Remind me to give you the book."_s})) << "this is part of a letter";
    // No target is set here or in the check before, so the wording decides: "give you" speaks to a
    // reader, while "call Anna about our trip" doesn't.
    EXPECT_TRUE(asksForAction({.text = u"Could you remind me to call Anna about our trip?"_s}));
}
