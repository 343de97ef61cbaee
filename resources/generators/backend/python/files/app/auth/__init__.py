"""Accounts, sessions, and access control."""

