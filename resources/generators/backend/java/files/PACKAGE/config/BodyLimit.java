package <%app.javaPackage%>.config;

import <%app.javaPackage%>.exception.ApiException;
import java.io.ByteArrayInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.lang.reflect.Type;
import org.springframework.core.MethodParameter;
import org.springframework.http.HttpHeaders;
import org.springframework.http.HttpInputMessage;
import org.springframework.http.converter.HttpMessageConverter;
import org.springframework.web.bind.annotation.RestControllerAdvice;
import org.springframework.web.servlet.mvc.method.annotation.RequestBodyAdviceAdapter;

/** Rejects large request bodies before they're parsed. */
@RestControllerAdvice
public class BodyLimit extends RequestBodyAdviceAdapter {
    private static final int MAX_BYTES = 10 << 20;

    private record Received(InputStream getBody, HttpHeaders getHeaders) implements HttpInputMessage {}

    @Override
    public boolean supports(MethodParameter parameter, Type type, Class<? extends HttpMessageConverter<?>> converter) {
        return true;
    }

    @Override
    public HttpInputMessage beforeBodyRead(HttpInputMessage message, MethodParameter parameter, Type type,
            Class<? extends HttpMessageConverter<?>> converter) throws IOException {
        byte[] body = message.getBody().readNBytes(MAX_BYTES + 1);
        ApiException.ensure(body.length <= MAX_BYTES, 413, "The body is too large");
        return new Received(new ByteArrayInputStream(body), message.getHeaders());
    }
}
