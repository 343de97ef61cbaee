package <%app.javaPackage%>.storage;

%% if database.isSql
import jakarta.persistence.Column;
import jakarta.persistence.GeneratedValue;
import jakarta.persistence.GenerationType;
import jakarta.persistence.Id;
import jakarta.persistence.MappedSuperclass;
%% else
import org.bson.Document;
import org.springframework.data.annotation.Id;
import org.springframework.data.annotation.Transient;
import org.springframework.data.mongodb.core.mapping.Field;
%% end
import java.time.LocalDateTime;
import java.time.ZoneOffset;
import java.time.format.DateTimeFormatter;
import java.time.temporal.ChronoUnit;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;

/** The fields that every record has. All times are in UTC. */
%% if database.isSql
@MappedSuperclass
%% end
public abstract class StoredRecord {
%% if database.isSql
    @Id
    @GeneratedValue(strategy = GenerationType.IDENTITY)
    private Long id;

    @Column(name = "created_at")
    private LocalDateTime createdAt;

    @Column(name = "updated_at")
    private LocalDateTime updatedAt;

    /**
     * The keys of dates that were sent with a time zone, because databases don't store time zones. The underscore keeps
     * the name from clashing with a field of an entity.
     */
    @Column(name = "utc_dates")
    private String utcDates_;
%% else
    @Id
    private Long id;

    private LocalDateTime createdAt;

    private LocalDateTime updatedAt;

    /** The keys of dates that were sent with a time zone, because databases don't store time zones. */
    @Field("utcDates")
    private String utcDates_;

    /** The document as it is in the database. The underscore keeps the name from clashing with a field of an entity. */
    @Transient
    Document stored_;
%% end

    public static LocalDateTime now() {
        return LocalDateTime.now(ZoneOffset.UTC).truncatedTo(ChronoUnit.SECONDS);
    }

    /** Formats a date for responses: 2024-12-12T00:00:00. */
    public static String format(LocalDateTime date) {
        return date == null ? null : DateTimeFormatter.ISO_LOCAL_DATE_TIME.format(date);
    }

    /** Formats one of the record's dates. If it was sent with a time zone, it's in UTC, so a "Z" is appended. */
    public String format(String key, LocalDateTime date) {
        return date != null && utcKeys().contains(key) ? format(date) + "Z" : format(date);
    }

    public void setUtc(String key, boolean isUtc) {
        Set<String> keys = utcKeys();
        if (isUtc) {
            keys.add(key);
        } else {
            keys.remove(key);
        }
        utcDates_ = String.join(",", keys);
    }

    private Set<String> utcKeys() {
        return utcDates_ == null || utcDates_.isEmpty() ? new TreeSet<>() : new TreeSet<>(List.of(utcDates_.split(",")));
    }

    public void touch() {
        updatedAt = now();
        if (createdAt == null) {
            createdAt = updatedAt;
        }
    }

    public Long getId() {
        return id;
    }

    public void setId(Long id) {
        this.id = id;
    }

    public LocalDateTime getCreatedAt() {
        return createdAt;
    }

    public LocalDateTime getUpdatedAt() {
        return updatedAt;
    }
}

