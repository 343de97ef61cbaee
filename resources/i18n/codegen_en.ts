<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="codeGen.buildSucceeded"><source>Build succeeded</source><translation>Build succeeded</translation></message>
<message id="codeGen.generatingCode"><source>Generating Code</source><translation>Generating Code</translation></message>
<message id="codeGen.initializingProject"><source>Installing dependencies...</source><translation>Installing dependencies...</translation></message>
<message id="codeGen.planningPhase"><source>Planning</source><translation>Planning</translation></message>
<message id="codeGen.validatingProject"><source>Checking Project</source><translation>Checking Project</translation></message>
</context>
</TS>
