package <%app.javaPackage%>.dto;

/** The answer to a request that has succeeded. */
public record ApiResponse(boolean success, Object data) {
    public static ApiResponse of(Object data) {
        return new ApiResponse(true, data);
    }
}

