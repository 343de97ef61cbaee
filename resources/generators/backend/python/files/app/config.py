%% if database.setting
import os
import re
from pathlib import Path
from urllib.parse import quote, unquote
%% else
import os
from pathlib import Path
%% end

from dotenv import load_dotenv

ROOT = Path(__file__).resolve().parent.parent
load_dotenv(ROOT / ".env", interpolate=False)

# The naming convention for the columns created_at and updated_at: "snake_case" or "camelCase". The names of all other
# columns are in app/models.
DATABASE_NAMING_CONVENTION = "<%database.naming%>"
%% if database.setting


def database_url():
    """Returns the URL of the database. Its password can be percent-encoded, but it doesn't have to be."""
    match = re.fullmatch(r"([\w+]+://)(?:([^:]*?)(?::(.*))?@)?([^@]+)", os.getenv("<%database.setting%>", ""))
    if not match:
        raise ValueError("Set <%database.setting%> to the address of the database, as in .env.example")
    scheme, user, password, place = match.groups()
    login = ":".join(quote(unquote(part), safe="") for part in (user, password) if part is not None)
    return f"{scheme}{login}@{place}" if login else scheme + place
%% else

DATABASE_PATH = ROOT / (os.getenv("DATABASE_PATH") or "data/database.sqlite")
%% end

