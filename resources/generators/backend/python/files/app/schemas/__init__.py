"""The bodies of requests, a module for each entity."""

