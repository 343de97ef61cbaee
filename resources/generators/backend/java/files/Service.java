package <%app.javaPackage%>.service;

import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.model.<%entity.modelFile%>;
import <%app.javaPackage%>.repository.*;
import <%app.javaPackage%>.storage.*;
import java.util.*;
import org.springframework.stereotype.Service;

@Service
public class <%entity.serviceFile%> extends RecordService<<%entity.modelFile%>> {
%% for field in entity.fields
%% if field.targetTable
    private final <%field.target.repositoryFile%> <%field.member%>Targets;
%% end
%% end

    public <%entity.serviceFile%>(
%% for field in entity.fields
%% if field.targetTable
            <%field.target.repositoryFile%> <%field.member%>Targets,
%% end
%% end
            <%entity.repositoryFile%> repository, RecordStore store) {
        super("<%entity.name%>", repository, store, <%entity.modelFile%>.USED_BY);
%% for field in entity.fields
%% if field.targetTable
        this.<%field.member%>Targets = <%field.member%>Targets;
%% end
%% end
    }

    @Override
    protected <%entity.modelFile%> newRecord() {
        return new <%entity.modelFile%>();
    }

    @Override
    protected void read(<%entity.modelFile%> record, RequestValues values) {
%% for field in entity.fields
        if (values.sets("<%field.key%>")) {
%% if field.isList
%% if database.isSql
            record.set<%field.accessor%>(values.readList("<%field.key%>", <%field.member%>Targets::findById));
%% elif field.otherSide
            values.readList("<%field.key%>", <%field.member%>Targets::findById); // only checks the ids; share() saves them
%% else
            record.set<%field.accessor%>(values.readList("<%field.key%>", id -> <%field.member%>Targets.findById(id).map(StoredRecord::getId)));
%% end
%% elif field.isReference
%% if database.isSql
            record.set<%field.accessor%>(values.readReference("<%field.key%>", <%field.isRequired%>, <%field.member%>Targets::findById));
%% else
            record.set<%field.accessor%>(values.readReference("<%field.key%>", <%field.isRequired%>, id -> <%field.member%>Targets.findById(id).map(StoredRecord::getId)));
%% end
%% else
            record.set<%field.accessor%>(values.read<%field.type.kind%>("<%field.key%>", <%field.isRequired%>));
%% if field.isDate
            record.setUtc("<%field.key%>", values.hasTimeZone("<%field.key%>"));
%% end
%% end
        }
%% end
    }

%% if database.mongodb
    @Override
    protected void share(<%entity.modelFile%> record, RequestValues values) {
%% for field in entity.fields
%% if field.otherSide
        if (values.sets("<%field.key%>")) {
            List<Long> items = values.readList("<%field.key%>", id -> <%field.member%>Targets.findById(id).map(StoredRecord::getId));
            store.share("<%field.targetTable%>", "<%field.otherSide.column%>", record.getId(), items, <%field.otherSide.isRequired%>);
        }
%% end
%% end
    }

%% end
    @Override
    protected void write(<%entity.modelFile%> record, Map<String, Object> json) {
%% for field in entity.fields
%% if field.isDate
        json.put("<%field.key%>", record.format("<%field.key%>", record.get<%field.accessor%>()));
%% elif field.isReference
%% if database.isSql
        json.put("<%field.key%>", idOf(record.get<%field.accessor%>()));
%% else
        json.put("<%field.key%>", record.get<%field.accessor%>());
%% end
%% elif field.isList
%% if database.isSql
        json.put("<%field.key%>", record.get<%field.accessor%>().stream().map(StoredRecord::getId).toList());
%% elif field.otherSide
        json.put("<%field.key%>", store.itemsOf("<%field.targetTable%>", "<%field.otherSide.column%>", record.getId()));
%% else
        json.put("<%field.key%>", record.get<%field.accessor%>());
%% end
%% elif field.isRequired
        json.put("<%field.key%>", orEmpty(record.get<%field.accessor%>()));
%% else
        json.put("<%field.key%>", record.get<%field.accessor%>());
%% end
%% end
    }
}
