package <%app.javaPackage%>.storage;

import <%app.javaPackage%>.dto.ApiResponse;
import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.exception.ResourceNotFoundException;
import java.util.ArrayList;
import java.util.HashMap;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;

/** Lists, saves, and deletes the records of one entity. In JSON, a reference to another record is its id. */
public abstract class RecordService<T extends StoredRecord> {
    private final String name;
    private final RecordRepository<T> repository;
    protected final RecordStore store;
    private final List<RecordStore.Use> usedBy;

    protected RecordService(String name, RecordRepository<T> repository, RecordStore store, List<RecordStore.Use> usedBy) {
        this.name = name;
        this.repository = repository;
        this.store = store;
        this.usedBy = usedBy;
    }

    protected abstract T newRecord();

    /** Sets the fields that are in the request. */
    protected abstract void read(T record, RequestValues values);

%% if database.mongodb
    /** Saves the lists that are stored in other records. */
    protected abstract void share(T record, RequestValues values);

%% end
    /** Adds the fields to the response. */
    protected abstract void write(T record, Map<String, Object> json);

    public ApiResponse list(Map<String, String> query) {
        return store.perform(() -> repository.list(query, this::toJson));
    }

    public Map<String, Object> get(long id) {
        return store.perform(() -> toJson(find(id)));
    }

    public Map<String, Object> create(Map<String, Object> body) {
        return store.perform(() -> save(newRecord(), new RequestValues(body, false)));
    }

    public Map<String, Object> update(long id, Map<String, Object> body) {
%% if database.isSql
        return store.perform(() -> change(store.lock(find(id)), body));
%% else
        if (body.get("$previous") == null) {
            return change(find(id), body);
        }
        synchronized (this) { // because nothing locks the record between reading and saving its lists
            return change(find(id), body);
        }
%% end
    }

    private Map<String, Object> change(T record, Map<String, Object> body) {
        Map<String, Object> changes = body.get("$previous") instanceof Map<?, ?> previous ? withCurrentLists(body, previous, toJson(record)) : body;
        return save(record, new RequestValues(changes, true));
    }

    /**
     * Merges changed lists with the current ones, because someone else may have changed them, too. {@code previous}
     * contains the lists as they were before the client's changes. Lists that aren't in it are replaced.
     */
    private static Map<String, Object> withCurrentLists(Map<String, Object> body, Map<?, ?> previous, Map<String, Object> current) {
        Map<String, Object> merged = new HashMap<>(body);
        previous.forEach((key, list) -> {
            if (list instanceof List<?> before && body.get(key) instanceof List<?> chosen && current.get(key) instanceof List<?> now) {
                List<Object> known = idsIn(before);
                List<Object> wanted = idsIn(chosen);
                List<Object> items = new ArrayList<>(now);
                items.removeIf(id -> known.contains(id) && !wanted.contains(id));
                wanted.stream().filter(id -> !known.contains(id) && !items.contains(id)).toList().forEach(items::add);
                merged.put((String) key, items);
            }
        });
        return merged;
    }

    private static List<Object> idsIn(List<?> numbers) {
        return numbers.stream().map(id -> id instanceof Integer number ? (Object) number.longValue() : id).toList();
    }

    public void delete(long id) {
        store.perform(() -> {
            T record = find(id);
            store.release(name, id, usedBy);
            repository.delete(record);
            return null;
        });
    }
%% if database.isSql

    protected static Long idOf(StoredRecord record) {
        return record == null ? null : record.getId();
    }
%% end

    /** The default for a required field that's missing from older records. Dates and references stay null. */
    protected static String orEmpty(String text) {
        return text == null ? "" : text;
    }

    protected static Double orEmpty(Double number) {
        return number == null ? Double.valueOf(0) : number;
    }

    protected static Boolean orEmpty(Boolean flag) {
        return flag != null && flag;
    }

    /** Converts whole numbers, so that the JSON contains 12 instead of 12.0. */
    private static Number plain(Double number) {
        if (number == Math.rint(number) && Math.abs(number) < 1L << 53) {
            return number.longValue();
        }
        return number;
    }

    private T find(long id) {
        return repository.findById(id).orElseThrow(() -> new ResourceNotFoundException(name, id));
    }

    private Map<String, Object> save(T record, RequestValues values) {
        read(record, values);
%% if database.isSql
        return toJson(store.save(repository, record));
%% else
        T saved = store.save(repository, record);
        share(saved, values);
        return toJson(saved);
%% end
    }

    private Map<String, Object> toJson(T record) {
        Map<String, Object> json = new LinkedHashMap<>();
        json.put("id", record.getId());
        write(record, json);
        json.replaceAll((key, value) -> value instanceof Double number ? plain(number) : value);
        json.put("createdAt", StoredRecord.format(record.getCreatedAt()) + "Z");
        json.put("updatedAt", StoredRecord.format(record.getUpdatedAt()) + "Z");
        return json;
    }
}

