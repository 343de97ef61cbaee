-- The service runs this at every start. ALTER TABLE gives older tables the columns that they lack; where one is there,
-- the service ignores that this fails.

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
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide

-- Before its items referred to their owner, this list had a table of its own. They are taken over once, each by the first
-- of its owners; what the others had stays here, with negative positions.
CREATE TABLE IF NOT EXISTS "<%field.table%>" (
  "owner_id" INTEGER NOT NULL,
  "position" INTEGER NOT NULL,
  "item_id" INTEGER NOT NULL,
  PRIMARY KEY ("owner_id", "position")
);
UPDATE "<%field.targetTable%>" SET "<%field.otherSide.column%>" = (SELECT MIN(l."owner_id") FROM "<%field.table%>" l WHERE l."item_id" = "<%field.targetTable%>"."id")
  WHERE "<%field.otherSide.column%>" IS NULL AND "id" IN (SELECT l."item_id" FROM "<%field.table%>" l WHERE l."position" >= 0);
DELETE FROM "<%field.table%>" WHERE EXISTS (SELECT 1 FROM "<%field.targetTable%>" t WHERE t."id" = "<%field.table%>"."item_id" AND t."<%field.otherSide.column%>" = "<%field.table%>"."owner_id");
UPDATE "<%field.table%>" SET "position" = -1 - "position" WHERE "position" >= 0;
%% end
%% end
%% end
