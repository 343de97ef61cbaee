-- The service runs this at every start. ALTER TABLE gives older tables the columns that they lack; where one is there,
-- the service ignores that this fails.

-- A table may refer to one that is made later.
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

SET FOREIGN_KEY_CHECKS = 1;

