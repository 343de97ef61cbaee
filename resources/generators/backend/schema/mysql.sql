-- The server runs this file whenever it starts. ALTER TABLE adds columns that are missing in older tables. If a column
-- already exists, the server ignores the error.
-- Databases don't store time zones, so "utc_dates" lists the dates that were sent with one.

-- Allows references to tables that are created further down.
SET FOREIGN_KEY_CHECKS = 0;
%% for entity in entities

CREATE TABLE IF NOT EXISTS `<%entity.table%>` (
  `id` BIGINT AUTO_INCREMENT PRIMARY KEY,
%% for field in entity.columns
  `<%field.column%>` <%field.type.mysql%><%field.default%>,
%% if field.isReference
  FOREIGN KEY (`<%field.column%>`) REFERENCES `<%field.targetTable%>` (`id`),
%% end
%% end
  `utc_dates` VARCHAR(4000),
  `created_at` DATETIME NOT NULL,
  `updated_at` DATETIME NOT NULL
) CHARACTER SET utf8mb4 COLLATE utf8mb4_bin;
%% for field in entity.columns
%% if field.isReference
ALTER TABLE `<%entity.table%>` ADD COLUMN `<%field.column%>` <%field.type.mysql%>, ADD CONSTRAINT `<%field.index%>` FOREIGN KEY (`<%field.column%>`) REFERENCES `<%field.targetTable%>` (`id`);
%% else
ALTER TABLE `<%entity.table%>` ADD COLUMN `<%field.column%>` <%field.type.mysql%><%field.default%>;
%% end
%% end
ALTER TABLE `<%entity.table%>` ADD COLUMN `utc_dates` VARCHAR(4000);
%% for field in entity.lists

CREATE TABLE IF NOT EXISTS `<%field.table%>` (
  `owner_id` BIGINT NOT NULL,
  `position` INTEGER NOT NULL,
  `item_id` BIGINT NOT NULL,
  PRIMARY KEY (`owner_id`, `position`),
  FOREIGN KEY (`owner_id`) REFERENCES `<%entity.table%>` (`id`) ON DELETE CASCADE,
  FOREIGN KEY (`item_id`) REFERENCES `<%field.targetTable%>` (`id`)
);
%% end
%% end
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide

-- This list used to have its own table, which is created here if it's missing. Now, its items refer to their owner. If an item was in several lists, only the
-- first owner gets it. The other entries stay in the old table, with negative positions.
CREATE TABLE IF NOT EXISTS `<%field.table%>` (
  `owner_id` BIGINT NOT NULL,
  `position` INTEGER NOT NULL,
  `item_id` BIGINT NOT NULL,
  PRIMARY KEY (`owner_id`, `position`)
);
UPDATE `<%field.targetTable%>` SET `<%field.otherSide.column%>` = (SELECT MIN(l.`owner_id`) FROM `<%field.table%>` l WHERE l.`item_id` = `<%field.targetTable%>`.`id`)
  WHERE `<%field.otherSide.column%>` IS NULL AND `id` IN (SELECT l.`item_id` FROM `<%field.table%>` l WHERE l.`position` >= 0);
DELETE FROM `<%field.table%>` WHERE EXISTS (SELECT 1 FROM `<%field.targetTable%>` t WHERE t.`id` = `<%field.table%>`.`item_id` AND t.`<%field.otherSide.column%>` = `<%field.table%>`.`owner_id`);
UPDATE `<%field.table%>` SET `position` = -1 - `position` WHERE `position` >= 0;
%% end
%% end
%% end
%% for entity in entities
%% if entity.formerName

-- Copies the names of existing records to the username column.
UPDATE `<%entity.table%>` SET `username` = SUBSTR(`<%entity.formerName%>`, 1, <%app.maxLength.username%>) WHERE `username` = '' AND `<%entity.formerName%>` <> '';
%% end
%% end
%% for entity in entities
%% if entity.hasFormerLogins

-- Earlier versions of this server stored logins in other columns, which are created here if they're missing.
ALTER TABLE `<%entity.table%>` ADD COLUMN `password_hash` LONGTEXT;
ALTER TABLE `<%entity.table%>` ADD COLUMN `role` LONGTEXT;
UPDATE `<%entity.table%>` SET `account_password_hash` = `password_hash`, `account_role` = `role` WHERE `account_password_hash` = '' AND `password_hash` <> '';
%% end
%% end

SET FOREIGN_KEY_CHECKS = 1;

