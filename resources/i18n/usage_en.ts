<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="usage.title"><source>Usage Dashboard</source><translation>Usage Dashboard</translation></message>
<message id="usage.summary"><source>%1: %2, %3 tokens</source><translation>%1: %2, %3 tokens</translation></message>
<message id="usage.cost"><source>Cost</source><translation>Cost</translation></message>
<message id="usage.requestsColumn"><source>Requests</source><translation>Requests</translation></message>
<message id="usage.model"><source>Model</source><translation>Model</translation></message>
<message id="usage.provider"><source>Provider</source><translation>Provider</translation></message>
<message id="usage.tokens"><source>Tokens</source><translation>Tokens</translation></message>
<message id="usage.free"><source>Free</source><translation>Free</translation></message>
<message id="usage.costAbove"><source>Over %1</source><translation>Over %1</translation></message>
<message id="usage.costUnknown"><source>Price unknown</source><translation>Price unknown</translation></message>
<message id="usage.chart"><source>Usage by day</source><translation>Usage by day</translation></message>
<message id="usage.models"><source>Usage by model</source><translation>Usage by model</translation></message>
<message id="usage.day"><source>%1: %2, %3</source><translation>%1: %2, %3</translation></message>
<message id="usage.prices"><source>Costs are estimates from the vendors' prices of %1.</source><translation>Costs are estimates from the vendors' prices of %1.</translation></message>
<message id="usage.empty"><source>No requests this month</source><translation>No requests this month</translation></message>
<message id="usage.emptyExplanation"><source>Whatever you ask a language model is counted here, with what it cost.</source><translation>Whatever you ask a language model is counted here, with what it cost.</translation></message>
<message id="usage.spendingTitle"><source>Your AI requests add up</source><translation>Your AI requests add up</translation></message>
<message id="usage.spendingBody"><source>This month they have cost about %1. You are told once a month, from %2 on.</source><translation>This month they have cost about %1. You are told once a month, from %2 on.</translation></message>
<message id="usage.requests" numerus="yes"><source>%Ln requests</source><translation><numerusform>%Ln request</numerusform><numerusform>%Ln requests</numerusform></translation></message>
</context>
</TS>
