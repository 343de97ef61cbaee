package <%app.javaPackage%>;

import org.springframework.boot.SpringApplication;
import org.springframework.boot.autoconfigure.SpringBootApplication;
import org.springframework.core.NestedExceptionUtils;

@SpringBootApplication
public class Application {
    public static void main(String[] args) {
        try {
            SpringApplication.run(Application.class, args);
        } catch (Exception error) {
            System.err.println("The server couldn't start: " + NestedExceptionUtils.getMostSpecificCause(error).getMessage());
            System.exit(1);
        }
    }
}

