package <%app.javaPackage%>.dto;

import <%app.javaPackage%>.exception.ApiException;
import java.time.DateTimeException;
import java.time.LocalDate;
import java.time.LocalDateTime;
import java.time.ZoneOffset;
import java.time.ZonedDateTime;
import java.time.format.DateTimeFormatter;
import java.time.temporal.ChronoUnit;
import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.Optional;
import java.util.function.Function;

/** Parses the values in a request body. If one has the wrong type, the response has status 400. */
public record RequestValues(Map<String, Object> body, boolean isUpdate) {
    /** Whether the request sets this field. An update sets only the fields in its body. */
    public boolean sets(String key) {
        return !isUpdate || body.containsKey(key);
    }

    public String readText(String key, boolean required) {
        return read(key, required, "text", value -> value instanceof String text && text.indexOf(0) < 0 ? text : null);
    }

    public Double readNumber(String key, boolean required) {
        return read(key, required, "a number",
            value -> value instanceof Number number && Double.isFinite(number.doubleValue()) ? number.doubleValue() : null);
    }

    public Boolean readBoolean(String key, boolean required) {
        return read(key, required, "true or false", value -> value instanceof Boolean flag ? flag : null);
    }

    public LocalDateTime readDate(String key, boolean required) {
        return read(key, required, "a date such as 2024-12-12", value -> value instanceof String text ? dateOf(text) : null);
    }

    public boolean hasTimeZone(String key) {
        return body.get(key) instanceof String text && text.matches(".*:.*(Z|[+-]\\d\\d:?\\d\\d)");
    }

    /** Returns the record that the body refers to by its id. */
    public <T> T readReference(String key, boolean required, Function<Long, Optional<T>> find) {
        Long id = read(key, required, "the id of a record", RequestValues::idOf);
        return id == null ? null : existing(key, id, find);
    }

    public <T> List<T> readList(String key, Function<Long, Optional<T>> find) {
        List<?> ids = read(key, false, "an array of ids",
            value -> value instanceof List<?> list && list.stream().allMatch(id -> idOf(id) != null) ? list : null);
        List<T> records = new ArrayList<>();
        if (ids != null) {
            ids.forEach(id -> records.add(existing(key, idOf(id), find)));
        }
        return records;
    }

    private <T> T read(String key, boolean required, String wanted, Function<Object, T> convert) {
        Object given = body.get(key);
        if (given == null || (required && isBlank(given))) {
            ApiException.ensure(!required, 400, key + " is required");
            return null;
        }
        T value = convert.apply(given);
        ApiException.ensure(value != null, 400, key + " must be " + wanted);
        return value;
    }

    /** Also recognizes spaces that {@link String#isBlank} doesn't, such as no-break spaces. */
    private static boolean isBlank(Object value) {
        return value instanceof String text && text.matches("(?U)\\s*");
    }

    private static <T> T existing(String key, long id, Function<Long, Optional<T>> find) {
        return find.apply(id).orElseThrow(() -> new ApiException(400, key + " refers to record " + id + ", which doesn't exist"));
    }

    private static Long idOf(Object value) {
        return value instanceof Integer || value instanceof Long ? ((Number) value).longValue() : null;
    }

    /** Dates without a time start at midnight. Times with a time zone are converted to UTC. */
    private static LocalDateTime dateOf(String text) {
        try {
            var parsed = text.length() == 10
                ? LocalDate.parse(text).atStartOfDay()
                : DateTimeFormatter.ISO_DATE_TIME.parseBest(text.replace(' ', 'T'), ZonedDateTime::from, LocalDateTime::from);
            LocalDateTime date = LocalDateTime.from(parsed instanceof ZonedDateTime zoned ? zoned.withZoneSameInstant(ZoneOffset.UTC) : parsed);
            return date.getYear() >= 1 && date.getYear() <= 9999 ? date.truncatedTo(ChronoUnit.SECONDS) : null;
        } catch (DateTimeException error) {
            return null;
        }
    }
}

