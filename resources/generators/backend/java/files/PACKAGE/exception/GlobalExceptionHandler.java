package <%app.javaPackage%>.exception;

import jakarta.servlet.http.HttpServletRequest;
import java.util.Map;
import org.springframework.dao.DataIntegrityViolationException;
import org.springframework.http.MediaType;
import org.springframework.http.ResponseEntity;
import org.springframework.http.converter.HttpMessageNotReadableException;
import org.springframework.web.ErrorResponse;
import org.springframework.web.bind.annotation.ExceptionHandler;
import org.springframework.web.bind.annotation.RestControllerAdvice;
import org.springframework.web.method.annotation.MethodArgumentTypeMismatchException;

/** Converts exceptions to JSON responses. */
@RestControllerAdvice
public class GlobalExceptionHandler {
    private static final System.Logger LOG = System.getLogger(GlobalExceptionHandler.class.getName());

    @ExceptionHandler(Exception.class)
    public ResponseEntity<Map<String, Object>> handle(Exception error, HttpServletRequest request) {
        if (error instanceof ApiException known) {
            return respond(known.getStatus(), known.getMessage());
        }
        if (error instanceof HttpMessageNotReadableException) {
            return respond(400, "The body must be a JSON object");
        }
        if (error instanceof MethodArgumentTypeMismatchException) {
            return respond(400, "The id must be a number");
        }
        // Hibernate doesn't recognize this error in SQLite.
        boolean isConflict = error instanceof DataIntegrityViolationException || String.valueOf(error.getMessage()).contains("FOREIGN KEY constraint failed");
        if (isConflict && request.getMethod().equals("DELETE")) {
            return respond(409, "This record can't be deleted: a record refers to it in a field that has been removed");
        }
        if (error instanceof ErrorResponse refusal) {
            int status = refusal.getStatusCode().value();
            return respond(status, status == 404 ? "There is no route " + request.getMethod() + " " + request.getRequestURI() : String.valueOf(error.getMessage()));
        }
        LOG.log(System.Logger.Level.ERROR, "A request failed", error);
        return respond(500, "The server couldn't complete the request");
    }

    private static ResponseEntity<Map<String, Object>> respond(int status, String message) {
        return ResponseEntity.status(status).contentType(MediaType.APPLICATION_JSON).body(Map.of("success", false, "error", message, "message", message));
    }
}

