-- The server runs this file whenever it starts. ALTER TABLE adds columns that are missing in older tables. If a column
-- already exists, the server ignores the error.
-- Databases don't store time zones, so "utc_dates" lists the dates that were sent with one.

-- Allows references to tables that are created further down.
SET FOREIGN_KEY_CHECKS = 0;
SET group_concat_max_len = 1000000;
SET @now = UNIX_TIMESTAMP();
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

-- If a field has a new type, its column is converted to text. If the field has become a reference, or no longer is one,
-- the old column gets another name, and a new one is added. Text that replaces a reference starts with the name of that
-- record.
SET @names = IFNULL((
  SELECT CONCAT('UPDATE `<%entity.table%>` o SET ', GROUP_CONCAT('`', k.column_name, '` = IFNULL((SELECT t.name FROM (SELECT `id`, `', (
    SELECT c.column_name FROM information_schema.columns c WHERE c.table_schema = DATABASE() AND c.table_name = k.referenced_table_name AND c.data_type = 'longtext'
    ORDER BY c.column_name = 'username' DESC, c.ordinal_position LIMIT 1), '` AS name FROM `', k.referenced_table_name, '`) t WHERE t.id = o.`', k.column_name, '_until_', @now, '`), '''')'))
  FROM information_schema.key_column_usage k WHERE k.table_schema = DATABASE() AND k.table_name = '<%entity.table%>'
    AND k.referenced_table_name IS NOT NULL AND FIND_IN_SET(k.column_name, '<%entity.texts%>')), 'DO 0');
SET @change = IFNULL((
  SELECT CONCAT('ALTER TABLE `<%entity.table%>` ', GROUP_CONCAT('RENAME COLUMN `', column_name, '` TO `', column_name, '_until_', @now, '`'))
  FROM information_schema.columns WHERE table_schema = DATABASE() AND table_name = '<%entity.table%>' AND (
    FIND_IN_SET(column_name, '<%entity.texts%>') AND data_type = 'bigint'
    OR FIND_IN_SET(column_name, '<%entity.references%>') AND data_type IN ('longtext', 'double', 'tinyint', 'datetime'))), 'DO 0');
PREPARE next_change FROM @change;
EXECUTE next_change;
SET @change = IFNULL((
  SELECT CONCAT('ALTER TABLE `<%entity.table%>` ', GROUP_CONCAT('MODIFY `', column_name, '` LONGTEXT'))
  FROM information_schema.columns WHERE table_schema = DATABASE() AND table_name = '<%entity.table%>'
    AND FIND_IN_SET(column_name, '<%entity.texts%>') AND data_type IN ('double', 'tinyint', 'datetime')), 'DO 0');
PREPARE next_change FROM @change;
EXECUTE next_change;
%% for field in entity.columns
%% if field.isReference
ALTER TABLE `<%entity.table%>` ADD COLUMN `<%field.column%>` <%field.type.mysql%>, ADD CONSTRAINT `<%field.index%>` FOREIGN KEY (`<%field.column%>`) REFERENCES `<%field.targetTable%>` (`id`);
%% else
ALTER TABLE `<%entity.table%>` ADD COLUMN `<%field.column%>` <%field.type.mysql%><%field.default%>;
%% end
%% end
ALTER TABLE `<%entity.table%>` ADD COLUMN `utc_dates` VARCHAR(4000);
PREPARE next_change FROM @names;
EXECUTE next_change;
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

SET FOREIGN_KEY_CHECKS = 1;

