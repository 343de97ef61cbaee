<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="audio.error.recognizerUnavailable"><source>Speech recognition isn't available. Its language data is missing: install the package pocketsphinx-en-us.</source><translation>Speech recognition isn't available. Its language data is missing: install the package pocketsphinx-en-us.</translation></message>
<message id="notification.open"><source>Open</source><translation>Open</translation></message>
<message id="key.altGr"><source>AltGr</source><translation>AltGr</translation></message>
<message id="key.both"><source>both %1 keys</source><translation>both %1 keys</translation></message>
<message id="key.chord"><source>%1 + %2</source><translation>%1 + %2</translation></message>
<message id="key.leftAlt"><source>left Alt</source><translation>left Alt</translation></message>
<message id="key.leftControl"><source>left Ctrl</source><translation>left Ctrl</translation></message>
<message id="key.leftSuper"><source>left Super</source><translation>left Super</translation></message>
<message id="key.rightAlt"><source>right Alt</source><translation>right Alt</translation></message>
<message id="key.rightControl"><source>right Ctrl</source><translation>right Ctrl</translation></message>
<message id="key.rightSuper"><source>right Super</source><translation>right Super</translation></message>
<message id="shortcut.dictate"><source>Dictate while it is held</source><translation>Dictate while it is held</translation></message>
<message id="shortcut.rewrite"><source>Rewrite what is selected</source><translation>Rewrite what is selected</translation></message>
<message id="shortcut.showHistory"><source>Clipboard history</source><translation>Clipboard history</translation></message>
<message id="shortcut.typeCommand"><source>Type a command</source><translation>Type a command</translation></message>
<message id="calendar.changesFollowing"><source>This occurrence holds a change to all following ones. Nothing was changed; change it in your calendar program.</source><translation>This occurrence holds a change to all following ones. Nothing was changed; change it in your calendar program.</translation></message>
<message id="calendar.changedMeanwhile"><source>Another program has changed this event or its calendar meanwhile. Nothing was changed; look at the calendar again.</source><translation>Another program has changed this event or its calendar meanwhile. Nothing was changed; look at the calendar again.</translation></message>
<message id="calendar.damaged"><source>%1 is cut off or is no calendar file. It was left as it is.</source><translation>%1 is cut off or is no calendar file. It was left as it is.</translation></message>
<message id="calendar.endBeforeStart"><source>The end lies before the start.</source><translation>The end lies before the start.</translation></message>
<message id="calendar.eventNotFound"><source>Event not found: %1</source><translation>Event not found: %1</translation></message>
<message id="calendar.folderUnusable"><source>The calendar folder %1 can't be read. Check it, or name another as calendarFolder in the settings file.</source><translation>The calendar folder %1 can't be read. Check it, or name another as calendarFolder in the settings file.</translation></message>
<message id="calendar.fromSite"><source>%1 comes from a site and takes no changes: the next synchronisation would undo them.</source><translation>%1 comes from a site and takes no changes: the next synchronisation would undo them.</translation></message>
<message id="calendar.none"><source>There is no calendar yet that Quorin can read.</source><translation>There is no calendar yet that Quorin can read.</translation></message>
<message id="calendar.noneForEvents"><source>None of your calendars takes new events.</source><translation>None of your calendars takes new events.</translation></message>
<message id="calendar.whichForEvents"><source>Which calendar is for new events?</source><translation>Which calendar is for new events?</translation></message>
<message id="calendar.noReply"><source>The calendar doesn't answer. If something was to be changed there, that may have been done: look at it in your calendar program.</source><translation>The calendar doesn't answer. If something was to be changed there, that may have been done: look at it in your calendar program.</translation></message>
<message id="calendar.notFound"><source>There is no calendar named %1.</source><translation>There is no calendar named %1.</translation></message>
<message id="calendar.readOnly"><source>%1 is read-only.</source><translation>%1 is read-only.</translation></message>
<message id="calendar.thereAre"><source>There are: %1.</source><translation>There are: %1.</translation></message>
<message id="calendar.thunderbird"><source>Thunderbird's own calendar is out of Quorin's reach, but reminders that you order here come all the same.</source><translation>Thunderbird's own calendar is out of Quorin's reach, but reminders that you order here come all the same.</translation></message>
<message id="calendar.tooLarge"><source>%1 is too large to be read as a calendar.</source><translation>%1 is too large to be read as a calendar.</translation></message>
<message id="mail.cannotMakeFolder"><source>The mail folder %1 can't be made.</source><translation>The mail folder %1 can't be made.</translation></message>
<message id="mail.folderUnusable"><source>%1 is no Maildir, or can't be read. Check it, or quit Quorin and name another as mailFolder in %2.</source><translation>%1 is no Maildir, or can't be read. Check it, or quit Quorin and name another as mailFolder in %2.</translation></message>
<message id="mail.noMailProgram"><source>No mail program could be opened. Choose one as your desktop's default for mail.</source><translation>No mail program could be opened. Choose one as your desktop's default for mail.</translation></message>
<message id="mail.noSuchMailbox"><source>There is no mailbox named %1.</source><translation>There is no mailbox named %1.</translation></message>
<message id="mail.none"><source>There is no mail on this computer that Quorin can read. It reads the inbox of Thunderbird, once an account is set up there. The user guide tells of another way, under Automation.</source><translation>There is no mail on this computer that Quorin can read. It reads the inbox of Thunderbird, once an account is set up there. The user guide tells of another way, under Automation.</translation></message>
<message id="mail.notAFolderName"><source>Not the name of a mailbox: %1</source><translation>Not the name of a mailbox: %1</translation></message>
<message id="mail.notAnAddress"><source>Not an email address: %1</source><translation>Not an email address: %1</translation></message>
<message id="mail.oddAddress"><source>This address holds characters that no address has, or that can't be seen: %1</source><translation>This address holds characters that no address has, or that can't be seen: %1</translation></message>
<message id="mail.onlyRead"><source>Quorin only reads the mail in Thunderbird. Delete, move and mark it there.</source><translation>Quorin only reads the mail in Thunderbird. Delete, move and mark it there.</translation></message>
<message id="mail.sendmailFailed"><source>sendmail ended with status %1. %2</source><translation>sendmail ended with status %1. %2</translation></message>
<message id="mail.sendmailInterrupted"><source>sendmail didn't finish. The mail may have gone out all the same: check before you send it again.</source><translation>sendmail didn't finish. The mail may have gone out all the same: check before you send it again.</translation></message>
<message id="mail.severalInboxes"><source>There are several inboxes: %1. Quit Quorin and name yours as mailFolder in %2.</source><translation>There are several inboxes: %1. Quit Quorin and name yours as mailFolder in %2.</translation></message>
<message id="mail.thunderbirdInboxOnly"><source>Of the mail in Thunderbird, Quorin reads only the inbox.</source><translation>Of the mail in Thunderbird, Quorin reads only the inbox.</translation></message>
<message id="mail.thunderbirdIndex"><source>Thunderbird's index of an inbox %1: %2. Click that inbox in Thunderbird, then ask again.</source><translation>Thunderbird's index of an inbox %1: %2. Click that inbox in Thunderbird, then ask again.</translation></message>
<message id="mail.thunderbirdIndex.damaged"><source>is damaged</source><translation>is damaged</translation></message>
<message id="mail.thunderbirdIndex.missing"><source>is missing</source><translation>is missing</translation></message>
<message id="mail.thunderbirdIndex.old"><source>is out of date</source><translation>is out of date</translation></message>
<message id="mail.whichMailbox"><source>Which mailbox is meant by “%1”? There are: %2.</source><translation>Which mailbox is meant by “%1”? There are: %2.</translation></message>
<message id="mail.stopped"><source>It was stopped.</source><translation>It was stopped.</translation></message>
<message id="microphone.missing"><source>No microphone was found. Connect one, then try again.</source><translation>No microphone was found. Connect one, then try again.</translation></message>
<message id="microphone.recorderMissing"><source>Quorin can't record: install the package pulseaudio-utils.</source><translation>Quorin can't record: install the package pulseaudio-utils.</translation></message>
<message id="microphone.silent"><source>No sound comes from the microphone. Is it muted?</source><translation>No sound comes from the microphone. Is it muted?</translation></message>
<message id="microphone.unusable"><source>The microphone can't be used. Check it in the sound settings, then try again.</source><translation>The microphone can't be used. Check it in the sound settings, then try again.</translation></message>
<message id="speech.damaged"><source>The files for speech recognition can't be loaded. To repair them, run this in a terminal: %1</source><translation>The files for speech recognition can't be loaded. To repair them, run this in a terminal: %1</translation></message>
</context>
</TS>
