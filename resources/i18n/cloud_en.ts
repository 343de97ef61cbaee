<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="cloudFailure.badKey"><source>%1 doesn't accept the API key.</source><translation>%1 doesn't accept the API key.</translation></message>
<message id="cloudFailure.forbidden"><source>%1 doesn't allow this with the API key%3</source><translation>%1 doesn't allow this with the API key%3</translation></message>
<message id="cloudFailure.noCredit"><source>The account with %1 has no credit left.</source><translation>The account with %1 has no credit left.</translation></message>
<message id="cloudFailure.noModel"><source>%1 has no model "%2", or doesn't offer it to this account.</source><translation>%1 has no model "%2", or doesn't offer it to this account.</translation></message>
<message id="cloudFailure.promptTooLarge"><source>The request is too long for the context of %2 (%1).</source><translation>The request is too long for the context of %2 (%1).</translation></message>
<message id="cloudFailure.rateLimit"><source>The rate limit of %1 is reached%3</source><translation>The rate limit of %1 is reached%3</translation></message>
<message id="cloudFailure.overloaded"><source>%1 is overloaded. Try again in a minute.</source><translation>%1 is overloaded. Try again in a minute.</translation></message>
<message id="cloudFailure.other"><source>%1 reports an error%3</source><translation>%1 reports an error%3</translation></message>
<message id="cloudFailure.cancelled"><source>The request to %1 was cancelled.</source><translation>The request to %1 was cancelled.</translation></message>
<message id="cloudFailure.unfitKey"><source>The API key for %1 isn't valid.</source><translation>The API key for %1 isn't valid.</translation></message>
<message id="cloudFailure.timedOut"><source>The request to %1 timed out.</source><translation>The request to %1 timed out.</translation></message>
<message id="cloudFailure.interrupted"><source>The connection to %1 was lost.</source><translation>The connection to %1 was lost.</translation></message>
<message id="cloudFailure.certificate"><source>There is no secure connection to %1: its certificate isn't trusted.</source><translation>There is no secure connection to %1: its certificate isn't trusted.</translation></message>
<message id="cloudFailure.noConnection"><source>There is no connection to %1. Check the internet connection.</source><translation>There is no connection to %1. Check the internet connection.</translation></message>
<message id="cloudFailure.notTheVendor"><source>The answer didn't come from %1 but from somewhere on the way. Check the internet connection and the proxy.</source><translation>The answer didn't come from %1 but from somewhere on the way. Check the internet connection and the proxy.</translation></message>
<message id="cloudFailure.unreadable"><source>%1 sent an answer that can't be read.</source><translation>%1 sent an answer that can't be read.</translation></message>
<message id="cloudFailure.outputLimit"><source>%2 (%1) reached its output limit before it wrote an answer.</source><translation>%2 (%1) reached its output limit before it wrote an answer.</translation></message>
<message id="cloudFailure.withheld"><source>%1 held the answer back, perhaps because its rules don't allow the content.</source><translation>%1 held the answer back, perhaps because its rules don't allow the content.</translation></message>
<message id="cloudFailure.empty"><source>%1 sent an empty answer.</source><translation>%1 sent an empty answer.</translation></message>
</context>
</TS>
