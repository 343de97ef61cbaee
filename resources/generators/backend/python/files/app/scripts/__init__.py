"""Scripts that run when the server starts."""

