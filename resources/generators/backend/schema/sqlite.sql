-- The server runs this file whenever it starts. ALTER TABLE adds columns that are missing in older tables. If a column
-- already exists, the server ignores the error.
-- Databases don't store time zones, so "utc_dates" lists the dates that were sent with one.

PRAGMA foreign_keys = ON;
%% for entity in entities

CREATE TABLE IF NOT EXISTS "<%entity.table%>" (
  "id" INTEGER PRIMARY KEY AUTOINCREMENT,
%% for field in entity.columns
%% if field.isReference
  "<%field.column%>" <%field.type.sqlite%> REFERENCES "<%field.targetTable%>" ("id"),
%% else
  "<%field.column%>" <%field.type.sqlite%><%field.default%>,
%% end
%% end
  "utc_dates" VARCHAR(4000),
  "created_at" TEXT NOT NULL,
  "updated_at" TEXT NOT NULL
);
%% for field in entity.columns
%% if field.isReference
ALTER TABLE "<%entity.table%>" ADD COLUMN "<%field.column%>" <%field.type.sqlite%> REFERENCES "<%field.targetTable%>" ("id");
CREATE INDEX IF NOT EXISTS "<%field.index%>" ON "<%field.table%>" ("<%field.column%>");
%% else
ALTER TABLE "<%entity.table%>" ADD COLUMN "<%field.column%>" <%field.type.sqlite%><%field.default%>;
%% end
%% end
ALTER TABLE "<%entity.table%>" ADD COLUMN "utc_dates" VARCHAR(4000);
%% for field in entity.lists

CREATE TABLE IF NOT EXISTS "<%field.table%>" (
  "owner_id" INTEGER NOT NULL REFERENCES "<%entity.table%>" ("id") ON DELETE CASCADE,
  "position" INTEGER NOT NULL,
  "item_id" INTEGER NOT NULL REFERENCES "<%field.targetTable%>" ("id"),
  PRIMARY KEY ("owner_id", "position")
);
CREATE INDEX IF NOT EXISTS "<%field.index%>" ON "<%field.table%>" ("item_id");
%% end
%% end
%% include earlier-lists.inc
%% include former-names.inc
%% for entity in entities
%% if entity.hasFormerLogins

-- Earlier versions of this server stored logins in other columns, which are created here if they're missing.
ALTER TABLE "<%entity.table%>" ADD COLUMN "password_hash" TEXT;
ALTER TABLE "<%entity.table%>" ADD COLUMN "role" TEXT;
UPDATE "<%entity.table%>" SET "account_password_hash" = "password_hash", "account_role" = "role" WHERE "account_password_hash" = '' AND "password_hash" <> '';
%% end
%% end
