package <%app.javaPackage%>.exception;

public class ResourceNotFoundException extends ApiException {
    public ResourceNotFoundException(String name, long id) {
        super(404, name + " " + id + " not found");
    }
}

