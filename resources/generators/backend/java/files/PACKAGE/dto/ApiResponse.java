package <%app.javaPackage%>.dto;

/** The response to a successful request. */
public record ApiResponse(boolean success, Object data) {
    public static ApiResponse of(Object data) {
        return new ApiResponse(true, data);
    }
}

