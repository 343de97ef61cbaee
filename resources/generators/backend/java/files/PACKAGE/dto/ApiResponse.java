package <%app.javaPackage%>.dto;

import com.fasterxml.jackson.annotation.JsonInclude;

/** The response to a successful request. If it's a page of a list, {@code total} is the number of all records. */
public record ApiResponse(boolean success, Object data, @JsonInclude(JsonInclude.Include.NON_NULL) Long total) {
    public static ApiResponse of(Object data) {
        return new ApiResponse(true, data, null);
    }
}

