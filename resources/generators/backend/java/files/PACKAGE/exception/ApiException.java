package <%app.javaPackage%>.exception;

/** An exception whose message is sent to the client. */
public class ApiException extends RuntimeException {
    private final int status;

    public ApiException(int status, String message) {
        super(message);
        this.status = status;
    }

    public static void ensure(boolean condition, int status, String message) {
        if (!condition) {
            throw new ApiException(status, message);
        }
    }

    public int getStatus() {
        return status;
    }
}

