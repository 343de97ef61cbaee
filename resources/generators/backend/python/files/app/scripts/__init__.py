"""What runs at the start of the service."""

