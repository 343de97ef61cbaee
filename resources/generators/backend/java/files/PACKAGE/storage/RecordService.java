package <%app.javaPackage%>.storage;

import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.exception.ResourceNotFoundException;
import java.util.Comparator;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import org.springframework.data.repository.ListCrudRepository;

/** Lists, saves, and deletes the records of one entity. In JSON, a reference to another record is its id. */
public abstract class RecordService<T extends StoredRecord> {
    private final String name;
    private final ListCrudRepository<T, Long> repository;
    protected final RecordStore store;
    private final List<RecordStore.Use> usedBy;

    protected RecordService(String name, ListCrudRepository<T, Long> repository, RecordStore store, List<RecordStore.Use> usedBy) {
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

    public List<Map<String, Object>> list() {
        return store.perform(() ->
            repository.findAll().stream().sorted(Comparator.comparing(StoredRecord::getId)).map(this::toJson).toList());
    }

    public Map<String, Object> get(long id) {
        return store.perform(() -> toJson(find(id)));
    }

    public Map<String, Object> create(Map<String, Object> body) {
        return store.perform(() -> save(newRecord(), new RequestValues(body, false)));
    }

    public Map<String, Object> update(long id, Map<String, Object> body) {
%% if database.isSql
        return store.perform(() -> save(store.lock(find(id)), new RequestValues(body, true)));
%% else
        return save(find(id), new RequestValues(body, true));
%% end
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

