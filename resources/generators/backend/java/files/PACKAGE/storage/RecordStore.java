package <%app.javaPackage%>.storage;

import <%app.javaPackage%>.exception.ApiException;
%% if database.isSql
import jakarta.persistence.EntityManager;
import jakarta.persistence.LockModeType;
%% end
import java.util.List;
%% if database.mongodb
import java.util.Objects;
%% end
import java.util.function.Supplier;
%% if database.isSql
import org.springframework.dao.ConcurrencyFailureException;
import org.springframework.jdbc.core.JdbcTemplate;
import org.springframework.stereotype.Component;
import org.springframework.transaction.support.TransactionTemplate;
%% else
import org.bson.Document;
import org.springframework.data.domain.Sort;
import org.springframework.data.mongodb.core.FindAndModifyOptions;
import org.springframework.data.mongodb.core.MongoTemplate;
import org.springframework.data.mongodb.core.mapping.MongoPersistentProperty;
import org.springframework.data.mongodb.core.mapping.event.AbstractMongoEventListener;
import org.springframework.data.mongodb.core.mapping.event.AfterConvertEvent;
import org.springframework.data.mongodb.core.query.Criteria;
import org.springframework.data.mongodb.core.query.Query;
import org.springframework.data.mongodb.core.query.Update;
import org.springframework.stereotype.Component;
%% end

/** Database operations that the repositories don't support, such as finding the references to a record. */
@Component
public class RecordStore {
    /** A column that refers to records. {@code owner} is the column with the id of the referring record. */
    public record Use(String name, String table, String column, String owner) {}

%% if database.isSql
    private static final int ATTEMPTS = 10;

    private final JdbcTemplate database;
    private final EntityManager entities;
    private final TransactionTemplate transactions;

    public RecordStore(JdbcTemplate database, EntityManager entities, TransactionTemplate transactions) {
        this.database = database;
        this.entities = entities;
        this.transactions = transactions;
    }

    /** Runs {@code work} in a transaction, which is rolled back if it fails. After a deadlock, it's retried. */
    public <T> T perform(Supplier<T> work) {
        for (int attempt = 1;; attempt++) {
            try {
                return transactions.execute(status -> work.get());
            } catch (ConcurrencyFailureException error) {
                if (attempt == ATTEMPTS) {
                    throw error;
                }
            }
        }
    }

    /** Reloads the record, and locks it until the transaction ends. */
    public <T extends StoredRecord> T lock(T record) {
        entities.refresh(record, LockModeType.PESSIMISTIC_WRITE);
        return record;
    }
%% else
    private final MongoTemplate database;

    public RecordStore(MongoTemplate database) {
        this.database = database;
        database.executeCommand("{ ping: 1 }"); // fails at startup if the database is down
%% for entity in entities
%% for field in entity.fields
%% if field.otherSide
        prepareList("<%entity.table%>", "<%field.column%>", "<%field.targetTable%>", "<%field.otherSide.column%>");
%% end
%% end
%% end
    }

    /** MongoDB saves each record on its own, without a transaction. */
    public <T> T perform(Supplier<T> work) {
        return work.get();
    }
%% end

    public <T extends StoredRecord> T save(RecordRepository<T> repository, T record) {
        record.touch();
%% if database.mongodb
        String collection = database.getCollectionName(record.getClass());
        if (record.getId() == null) {
            record.setId(nextId(collection));
            return database.insert(record);
        }
        database.updateMulti(Query.query(Criteria.where("_id").is(record.getId())), changesOf(record), collection);
        return record;
%% else
        return repository.save(record);
%% end
    }
%% if database.mongodb

    /** Returns only the fields that have changed. The others may have been changed by another request. */
    private Update changesOf(StoredRecord record) {
        Document values = new Document();
        database.getConverter().write(record, values);
        Update changes = Update.update("updatedAt", values.get("updatedAt"));
        for (MongoPersistentProperty property : database.getConverter().getMappingContext().getRequiredPersistentEntity(record.getClass())) {
            String name = property.getFieldName();
            if (!property.isIdProperty() && (record.stored_ == null || !Objects.equals(values.get(name), record.stored_.get(name)))) {
                changes.set(name, values.get(name));
            }
        }
        record.stored_ = values;
        return changes;
    }

    /** Remembers each record as it was read, so that only its changes are saved. */
    @Component
    static class ReadDocuments extends AbstractMongoEventListener<StoredRecord> {
        @Override
        public void onAfterConvert(AfterConvertEvent<StoredRecord> event) {
            event.getSource().stored_ = event.getDocument();
        }
    }
%% end

    /** Call this before deleting a record. It fails with status 409 if another record refers to this one. */
    public void release(String name, long id, List<Use> uses) {
        for (Use use : uses) {
            for (long user : usersOf(id, use)) {
                ApiException.ensure(use.name().equals(name) && user == id, 409,
                    name + " " + id + " can't be deleted: " + use.name() + " " + user + " refers to it");
            }
%% if database.isSql
            if (use.name().equals(name)) { // MySQL can't delete a record that refers to itself
                String release = use.owner().equals("id") ? "UPDATE %1$s SET %2$s = NULL WHERE %3$s = ?" : "DELETE FROM %1$s WHERE %3$s = ?";
                database.update(sqlFor(use, release), id);
            }
%% end
        }
    }

    /** Returns the ids of records that refer to this one. Two are enough, because only one can be the record itself. */
    private List<Long> usersOf(long id, Use use) {
%% if database.isSql
        return database.queryForList(sqlFor(use, "SELECT DISTINCT %3$s FROM %1$s WHERE %2$s = ? LIMIT 2"), Long.class, id);
    }

    private static String sqlFor(Use use, String pattern) {
%% if database.mysql
        String name = "`%s`";
%% else
        String name = "\"%s\"";
%% end
        return pattern.formatted(name.formatted(use.table()), name.formatted(use.column()), name.formatted(use.owner()));
    }
%% else
        return database.find(Query.query(Criteria.where(use.column()).is(id)).limit(2), Document.class, use.table())
            .stream().map(user -> user.get("_id", Number.class).longValue()).toList();
    }

    /** Returns the ids of all items that refer to this owner. */
    public List<Long> itemsOf(String table, String column, long owner) {
        Query items = Query.query(Criteria.where(column).is(owner)).with(Sort.by("_id"));
        return database.find(items, Document.class, table).stream().map(item -> item.get("_id", Number.class).longValue()).toList();
    }

    /** Makes the items refer to their owner. Other items lose their reference, unless {@code keepsItems} is true. */
    public void share(String table, String column, long owner, List<Long> items, boolean keepsItems) {
        if (!keepsItems) {
            database.updateMulti(Query.query(Criteria.where(column).is(owner)), Update.update(column, null), table);
        }
        database.updateMulti(Query.query(Criteria.where("_id").in(items)), Update.update(column, owner), table);
    }

    /**
     * Makes it fast to find an owner's items, and converts older lists. Owners used to refer to their items, but now the
     * items refer to their owner.
     */
    private void prepareList(String owners, String list, String items, String reference) {
        database.getCollection(items).createIndex(new Document(reference, 1));
        for (Document owner : database.find(Query.query(Criteria.where(list).ne(null)).with(Sort.by("_id")), Document.class, owners)) {
            Criteria withoutOwner = Criteria.where("_id").in(owner.getList(list, Object.class)).and(reference).is(null);
            database.updateMulti(Query.query(withoutOwner), Update.update(reference, owner.get("_id")), items);
            database.updateMulti(Query.query(Criteria.where("_id").is(owner.get("_id"))), Update.update(list, null), owners);
        }
    }

    private long nextId(String collection) {
        Document counter = database.findAndModify(Query.query(Criteria.where("_id").is(collection)), new Update().inc("last", 1L),
            FindAndModifyOptions.options().upsert(true).returnNew(true), Document.class, "id.counters");
        return counter.get("last", Number.class).longValue();
    }
%% end
}

