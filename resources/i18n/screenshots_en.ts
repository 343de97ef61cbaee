<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="screenshots.renamed"><source>Screenshot Renamed</source><translation>Screenshot Renamed</translation></message>
</context>
</TS>
