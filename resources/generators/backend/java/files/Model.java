package <%app.javaPackage%>.model;

import <%app.javaPackage%>.storage.RecordStore;
import <%app.javaPackage%>.storage.StoredRecord;
%% if database.isSql
import jakarta.persistence.*;
%% end
import java.time.LocalDateTime;
import java.util.ArrayList;
import java.util.List;
%% if database.isSql

@Entity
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

%% if database.mongodb
    @Field("<%field.column%>")
%% elif field.isList
    @ManyToMany
    @JoinTable(name = "\"<%field.table%>\"", joinColumns = @JoinColumn(name = "owner_id"), inverseJoinColumns = @JoinColumn(name = "item_id"))
    @OrderColumn(name = "\"position\"")
%% elif field.isReference
    @ManyToOne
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
%% for field in entity.fields

    public <%field.memberType%> get<%field.accessor%>() {
        return <%field.member%>;
    }

    public void set<%field.accessor%>(<%field.memberType%> value) {
        this.<%field.member%> = value;
    }
%% end
}

