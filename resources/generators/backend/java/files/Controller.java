package <%app.javaPackage%>.controller;

import <%app.javaPackage%>.dto.ApiResponse;
import <%app.javaPackage%>.service.<%entity.serviceFile%>;
import java.util.Map;
import org.springframework.http.HttpStatus;
import org.springframework.web.bind.annotation.*;

@RestController
@RequestMapping("/api/<%entity.route%>")
public class <%entity.routeFile%> {
    private final <%entity.serviceFile%> service;

    public <%entity.routeFile%>(<%entity.serviceFile%> service) {
        this.service = service;
    }

    @GetMapping
    public ApiResponse list(@RequestParam Map<String, String> query) {
        return service.list(query);
    }

    @GetMapping("/{id}")
    public ApiResponse get(@PathVariable("id") long id) {
        return ApiResponse.of(service.get(id));
    }

    @PostMapping
    @ResponseStatus(HttpStatus.CREATED)
    public ApiResponse create(@RequestBody Map<String, Object> body) {
        return ApiResponse.of(service.create(body));
    }

    @PutMapping("/{id}")
    public ApiResponse update(@PathVariable("id") long id, @RequestBody Map<String, Object> body) {
        return ApiResponse.of(service.update(id, body));
    }

    @DeleteMapping("/{id}")
    public ApiResponse delete(@PathVariable("id") long id) {
        service.delete(id);
        return ApiResponse.of(null);
    }
}

