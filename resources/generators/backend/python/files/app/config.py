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

# How the columns of the time stamps are spelled: "snake_case" or "camelCase". The others stand in app/models.
DATABASE_NAMING_CONVENTION = "<%database.naming%>"
%% if database.setting


def database_url():
    """The address of the database. Its password may be percent-encoded or hold "@" and "/" as they are."""
    match = re.fullmatch(r"([\w+]+://)(?:([^:]*?)(?::(.*))?@)?([^@]+)", os.getenv("<%database.setting%>", ""))
    if not match:
        raise ValueError("<%database.setting%> must name the database: copy .env.example to .env")
    scheme, user, password, place = match.groups()
    login = ":".join(quote(unquote(part), safe="") for part in (user, password) if part is not None)
    return f"{scheme}{login}@{place}" if login else scheme + place
%% else

DATABASE_PATH = ROOT / (os.getenv("DATABASE_PATH") or "data/database.sqlite")
%% end

