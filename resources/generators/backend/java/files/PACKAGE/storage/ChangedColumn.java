package <%app.javaPackage%>.storage;

%% if database.sqlite
import jakarta.persistence.AttributeConverter;
import jakarta.persistence.Converter;
%% end
import java.math.BigDecimal;
import java.sql.Connection;
import java.sql.ResultSet;
import java.sql.SQLException;
import java.time.DateTimeException;
import java.time.Instant;
import java.time.LocalDateTime;
%% if database.sqlite
import java.time.format.DateTimeFormatter;
%% end
import java.util.List;
import java.util.Set;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.stream.Stream;
import org.springframework.jdbc.core.JdbcTemplate;
import org.springframework.jdbc.core.ResultSetExtractor;
import org.springframework.jdbc.datasource.SingleConnectionDataSource;
import org.springframework.jdbc.support.JdbcUtils;

/** Replaces columns whose field has a new type, because Hibernate can't read the old ones. */
class ChangedColumn {
    private static final Pattern ADDITION = Pattern.compile("ALTER TABLE (\\S+) ADD COLUMN (?:IF NOT EXISTS )?(\\S+) ([^;]+)");

    /** The pattern matches the names of the type in the schema and in the databases. */
    private enum Type {
        REFERENCE("REFERENCES|BIGINT|INT8"), NUMBER("DOUBLE|FLOAT|REAL"), FLAG("BOOL|BIT|TINYINT|INTEGER"), DATE("DATETIME|TIMESTAMP"), TEXT("");

        private final Pattern names;

        Type(String names) {
            this.names = Pattern.compile(names, Pattern.CASE_INSENSITIVE);
        }

        static Type of(String name) {
            return Stream.of(values()).filter(type -> type.names.matcher(name).find()).findFirst().orElseThrow();
        }

        /** Returns null if the text can't be converted. */
        Object read(String text) {
            try {
                return switch (this) {
                    case REFERENCE -> null;
                    case NUMBER -> finite(new BigDecimal(text).doubleValue());
                    case FLAG -> !Set.of("", "0", "false").contains(text);
                    case DATE -> dateOf(text);
                    case TEXT -> text;
                };
            } catch (NumberFormatException error) {
                return null;
            }
        }
    }

    /**
     * If the column that this statement adds already exists with another type, renames it, and copies its values to a
     * new column. Values that can't be converted stay only in the old one.
     */
    static void renew(Connection connection, String statement) throws SQLException {
        Matcher addition = ADDITION.matcher(statement);
        if (!addition.find()) {
            return;
        }
        JdbcTemplate database = new JdbcTemplate(new SingleConnectionDataSource(connection, true));
        String table = addition.group(1);
        String column = addition.group(2);
        Type type = Type.of(addition.group(3));
        Type olderType = storedType(database, table, column);
        if (type == olderType) {
            return;
        }
        String target = olderType == Type.REFERENCE ? targetOf(connection, table, column) : null;
        String name = target == null ? null : nameColumn(connection, target);
        String older = column.replaceFirst("(?=.$)", "_until_" + Instant.now().getEpochSecond());
        connection.setAutoCommit(false);
        database.execute("ALTER TABLE " + table + " RENAME COLUMN " + column + " TO " + older);
        database.execute(addition.group());
        if (olderType != Type.REFERENCE) {
            List<Object[]> values = database.query("SELECT id, " + older + " FROM " + table + " WHERE " + older + " IS NOT NULL", (row, number) ->
                new Object[] {type.read(JdbcUtils.getResultSetValue(row, 2).toString().replaceFirst("\\.0$", "")), row.getLong(1)});
            values.removeIf(value -> value[0] == null);
            database.batchUpdate("UPDATE " + table + " SET " + column + " = ? WHERE id = ?", values);
        } else if (type == Type.TEXT && name != null) {
            String named = "SELECT t.%s FROM %s t WHERE t.id = %s.%s".formatted(quoted(name), quoted(target), table, older);
            database.execute("UPDATE %s SET %s = (%s) WHERE %s IS NOT NULL".formatted(table, column, named, older));
        }
        connection.commit();
        connection.setAutoCommit(true);
    }

    private static Type storedType(JdbcTemplate database, String table, String column) {
%% if database.sqlite
        String references = "SELECT COUNT(*) FROM pragma_foreign_key_list(%s) WHERE '\"' || \"from\" || '\"' = '%s'".formatted(table, column);
        if (database.queryForObject(references, Long.class) > 0) {
            return Type.REFERENCE;
        }
%% end
        ResultSetExtractor<String> name = rows -> rows.getMetaData().getColumnTypeName(1);
        return Type.of(database.query("SELECT " + column + " FROM " + table + " WHERE 1 = 0", name));
    }

    private static String quoted(String name) {
        return '"' + name + '"';
    }

    /** Returns the table that a column refers to, or null if it contains no references. */
    private static String targetOf(Connection connection, String table, String column) throws SQLException {
        try (ResultSet keys = connection.getMetaData().getImportedKeys(null, connection.getSchema(), table.replace("\"", ""))) {
            while (keys.next()) {
                if (quoted(keys.getString("FKCOLUMN_NAME")).equals(column)) {
                    return keys.getString("PKTABLE_NAME");
                }
            }
        }
        return null;
    }

    /** Returns the column that best identifies a record to people: {@code username}, or the first column with text. */
    private static String nameColumn(Connection connection, String table) throws SQLException {
        String first = null;
        try (ResultSet columns = connection.getMetaData().getColumns(null, connection.getSchema(), table, null)) {
            while (columns.next()) {
                String name = columns.getString("COLUMN_NAME");
                boolean isText = Type.of(columns.getString("TYPE_NAME")) == Type.TEXT && !Set.of("created_at", "updated_at", "utc_dates").contains(name);
                if (name.equals("username") || (isText && first == null)) {
                    first = name;
                }
            }
        }
        return first;
    }

    private static Double finite(double number) {
        return Double.isFinite(number) ? number : null;
    }

    private static LocalDateTime dateOf(String text) {
        try {
            LocalDateTime date = LocalDateTime.parse(text.length() == 10 ? text + "T00:00" : text.replace(' ', 'T'));
            return date.getYear() >= 1 && date.getYear() <= 9999 ? date : null;
        } catch (DateTimeException error) {
            return null;
        }
    }
%% if database.sqlite

    /**
     * SQLite stores dates as text. If a field wasn't always a date, its column may contain other text, which is read as
     * null.
     */
    @Converter(autoApply = true)
    static class StoredDate implements AttributeConverter<LocalDateTime, String> {
        @Override
        public String convertToDatabaseColumn(LocalDateTime date) {
            return date == null ? null : DateTimeFormatter.ISO_LOCAL_DATE_TIME.format(date);
        }

        @Override
        public LocalDateTime convertToEntityAttribute(String text) {
            return text == null ? null : dateOf(text);
        }
    }
%% end
}
