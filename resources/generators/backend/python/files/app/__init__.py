"""The service: its models, schemas and routes."""

