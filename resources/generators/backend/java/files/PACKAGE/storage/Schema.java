package <%app.javaPackage%>.storage;

import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.sql.Connection;
import java.sql.SQLException;
import org.springframework.beans.factory.config.BeanDefinition;
import org.springframework.beans.factory.config.BeanFactoryPostProcessor;
import org.springframework.context.annotation.Bean;
import org.springframework.core.io.ByteArrayResource;
import org.springframework.core.io.ClassPathResource;
import org.springframework.core.io.support.EncodedResource;
import org.springframework.jdbc.core.ConnectionCallback;
import org.springframework.jdbc.core.JdbcTemplate;
import org.springframework.jdbc.datasource.init.ScriptException;
import org.springframework.jdbc.datasource.init.ScriptUtils;
import org.springframework.stereotype.Component;
import org.springframework.util.StringUtils;

/** Makes the tables where they are missing, and adds the columns that older ones lack. */
@Component
public class Schema {
    public Schema(JdbcTemplate database) throws IOException {
        String[] statements = new ClassPathResource("db/schema.sql").getContentAsString(StandardCharsets.UTF_8).split("(?m)(?<=;)\\s*$");
        // On one connection, since a statement may change its settings.
        database.execute((ConnectionCallback<Object>) connection -> {
            for (String statement : statements) {
                run(connection, statement);
                ChangedColumn.renew(connection, statement);
            }
            return null;
        });
    }

    /** Hibernate comes second, since it hides why a database can't be reached. */
    @Bean
    static BeanFactoryPostProcessor schemaFirst() {
        return factory -> {
            BeanDefinition hibernate = factory.getBeanDefinition("entityManagerFactory");
            hibernate.setDependsOn(StringUtils.addStringToArray(hibernate.getDependsOn(), "schema"));
        };
    }

    private static void run(Connection connection, String statement) {
        try {
            ScriptUtils.executeSqlScript(connection, new EncodedResource(new ByteArrayResource(statement.getBytes(StandardCharsets.UTF_8)), StandardCharsets.UTF_8));
        } catch (ScriptException error) {
            if (!(error.getCause() instanceof SQLException cause) || !hasColumn(cause)) {
                throw error;
            }
        }
    }

    /** MySQL and SQLite can't add a column only where it is missing. */
    private static boolean hasColumn(SQLException refusal) {
        return refusal.getErrorCode() == 1060 || refusal.getMessage().contains("duplicate column name");
    }
}
