package <%app.javaPackage%>.model;

import <%app.javaPackage%>.storage.RecordStore;
import <%app.javaPackage%>.storage.StoredRecord;
%% if database.isSql
import jakarta.persistence.*;
%% end
%% if entity.hasDates
import java.time.LocalDateTime;
%% end
%% if entity.hasLists
import java.util.ArrayList;
%% end
import java.util.List;
%% if database.isSql
import org.hibernate.annotations.DynamicUpdate;

@Entity
@DynamicUpdate // saves only the changed fields, so that concurrent requests don't overwrite each other's changes
@Table(name = "\"<%entity.table%>\"")
%% else
import org.springframework.data.mongodb.core.mapping.Document;
import org.springframework.data.mongodb.core.mapping.Field;

@Document("<%entity.table%>")
%% end
public class <%entity.modelFile%> extends StoredRecord {
    public static final List<RecordStore.Use> USED_BY = List.of(
%% for use in entity.usedBy join ","
        new RecordStore.Use("<%use.name%>", "<%use.table%>", "<%use.column%>", "<%use.owner%>")
%% end
    );
%% for field in entity.fields
%% if field.hasMember

%% if database.mongodb
    @Field("<%field.column%>")
%% elif field.otherSide
    @OneToMany(mappedBy = "<%field.otherSide.member%>")
    @OrderBy("id")
%% elif field.isList
    @ManyToMany
    @JoinTable(name = "\"<%field.table%>\"", joinColumns = @JoinColumn(name = "owner_id"), inverseJoinColumns = @JoinColumn(name = "item_id"))
    @OrderColumn(name = "\"position\"")
%% elif field.isReference
    @ManyToOne(fetch = FetchType.LAZY)
    @JoinColumn(name = "\"<%field.column%>\"")
%% else
    @Column(name = "\"<%field.column%>\"")
%% end
%% if field.isList
    private <%field.memberType%> <%field.member%> = new ArrayList<>();
%% else
    private <%field.memberType%> <%field.member%>;
%% end
%% end
%% end
%% for field in entity.fields
%% if field.hasMember

    public <%field.memberType%> get<%field.accessor%>() {
        return <%field.member%>;
    }

%% if field.otherSide
    /** This list isn't stored, because its items refer to this record. Setting the list updates their references. */
    public void set<%field.accessor%>(<%field.memberType%> value) {
%% if field.otherSide.isRequired
        <%field.member%>.stream().filter(item -> !value.contains(item)).forEach(value::add); // the reference is required, so items can't be removed
%% else
        <%field.member%>.stream().filter(item -> !value.contains(item)).forEach(item -> item.set<%field.otherSide.accessor%>(null));
%% end
        value.forEach(item -> item.set<%field.otherSide.accessor%>(this));
        this.<%field.member%> = new ArrayList<>(value.stream().distinct().sorted((one, other) -> Long.compare(one.getId(), other.getId())).toList());
    }
%% else
    public void set<%field.accessor%>(<%field.memberType%> value) {
        this.<%field.member%> = value;
    }
%% end
%% end
%% end
}
