/// <%name%> model - generated from approved data model
/// DO NOT MODIFY - changes should be made in the data model approval screen
///
/// This model uses IMMUTABLE fields (final). To update a field:
///   item = item.copyWith(fieldName: newValue);
/// Do NOT try to assign directly: item.fieldName = value; // WRONG!

%% if imports
%% for file in imports
import '<%file%>';
%% end

%% end
class <%name%> {
%% if addsId
  final String id;
%% end
%% for field in fields
  final <%field.declaredType%> <%field.name%>;
%% end

  <%name%>({
%% if addsId
    String? id,
%% end
%% for field in fields
    <%field.required%>this.<%field.name%>,
%% end
%% if addsId
  }) : id = id ?? DateTime.now().millisecondsSinceEpoch.toString();
%% else
  });
%% end

  @override
  String toString() => '<%name%>(<%shownFields%>)';

  /// Create a copy with updated fields
  <%name%> copyWith({
%% if addsId
    String? id,
%% end
%% for field in fields
    <%field.type%>? <%field.name%>,
%% end
  }) {
    return <%name%>(
%% if addsId
      id: id ?? this.id,
%% end
%% for field in fields
      <%field.name%>: <%field.name%> ?? this.<%field.name%>,
%% end
    );
  }

  /// Create from JSON map
  factory <%name%>.fromJson(Map<String, dynamic> json) {
    return <%name%>(
%% if addsId
      id: json['id'] as String?,
%% end
%% for field in fields
      <%field.name%>: json['<%field.key|dart%>'] as <%field.declaredType%>,
%% end
    );
  }

  /// Convert to JSON map
  Map<String, dynamic> toJson() {
    return {
%% if addsId
      'id': id,
%% end
%% for field in fields
      '<%field.key|dart%>': <%field.name%>,
%% end
    };
  }
}
