"""The server's models, schemas, and routes."""

