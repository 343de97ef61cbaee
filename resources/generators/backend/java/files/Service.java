package <%app.javaPackage%>.service;

import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.model.<%entity.modelFile%>;
import <%app.javaPackage%>.repository.*;
import <%app.javaPackage%>.storage.RecordService;
import <%app.javaPackage%>.storage.RecordStore;
import <%app.javaPackage%>.storage.StoredRecord;
import java.util.Map;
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
%% if field.hasTable
            record.set<%field.accessor%>(values.readList("<%field.key%>", <%field.member%>Targets::findById));
%% elif field.isList
            record.set<%field.accessor%>(values.readList("<%field.key%>", id -> <%field.member%>Targets.findById(id).map(StoredRecord::getId)));
%% elif field.isReference
%% if database.isSql
            record.set<%field.accessor%>(values.readReference("<%field.key%>", <%field.isRequired%>, <%field.member%>Targets::findById));
%% else
            record.set<%field.accessor%>(values.readReference("<%field.key%>", <%field.isRequired%>, id -> <%field.member%>Targets.findById(id).map(StoredRecord::getId)));
%% end
%% else
            record.set<%field.accessor%>(values.read<%field.type.kind%>("<%field.key%>", <%field.isRequired%>));
%% end
        }
%% end
    }

    @Override
    protected void write(<%entity.modelFile%> record, Map<String, Object> json) {
%% for field in entity.fields
%% if field.isDate
        json.put("<%field.key%>", StoredRecord.format(record.get<%field.accessor%>()));
%% elif database.mongodb
        json.put("<%field.key%>", record.get<%field.accessor%>());
%% elif field.isList
        json.put("<%field.key%>", record.get<%field.accessor%>().stream().map(StoredRecord::getId).toList());
%% elif field.isReference
        json.put("<%field.key%>", idOf(record.get<%field.accessor%>()));
%% else
        json.put("<%field.key%>", record.get<%field.accessor%>());
%% end
%% end
    }
}

