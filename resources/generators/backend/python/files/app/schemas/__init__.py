"""The format of request and response bodies, with a module for each entity."""

