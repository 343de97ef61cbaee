"""Accounts, sessions and the checks in front of routes."""

