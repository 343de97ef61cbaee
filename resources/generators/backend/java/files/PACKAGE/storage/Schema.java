package <%app.javaPackage%>.storage;

import java.io.IOException;
import java.nio.charset.StandardCharsets;
%% if database.setting
%% else
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.attribute.PosixFileAttributeView;
import java.nio.file.attribute.PosixFilePermission;
import java.nio.file.attribute.PosixFilePermissions;
%% end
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

/** Creates missing tables and columns when the server starts. */
@Component
public class Schema {
    public Schema(JdbcTemplate database) throws IOException {
%% if database.setting
%% else
        makePrivate(Path.of("data"));
%% end
        String[] statements = new ClassPathResource("db/schema.sql").getContentAsString(StandardCharsets.UTF_8).split("(?m)(?<=;)\\s*$");
        // The statements share a connection, because some of them change its settings.
        database.execute((ConnectionCallback<Object>) connection -> {
            for (String statement : statements) {
                run(connection, statement);
            }
            return null;
        });
    }

    /** Makes Hibernate wait for the schema. Otherwise, its error wouldn't say why the database can't be reached. */
    @Bean
    static BeanFactoryPostProcessor schemaFirst() {
        return factory -> {
            BeanDefinition hibernate = factory.getBeanDefinition("entityManagerFactory");
            hibernate.setDependsOn(StringUtils.addStringToArray(hibernate.getDependsOn(), "schema"));
        };
    }

%% if database.setting
%% else
    /** Creates the folder for the database, and gives only its owner access. */
    private static void makePrivate(Path folder) throws IOException {
        Files.createDirectories(folder);
        PosixFileAttributeView access = Files.getFileAttributeView(folder, PosixFileAttributeView.class); // null on Windows
        if (access == null || !access.readAttributes().permissions().contains(PosixFilePermission.OTHERS_READ)) {
            return;
        }
        try {
            access.setPermissions(PosixFilePermissions.fromString("rwx------"));
        } catch (IOException error) {
            System.getLogger(Schema.class.getName()).log(System.Logger.Level.WARNING, "Other users of this computer can read the database: " + error);
        }
    }

%% end
    private static void run(Connection connection, String statement) {
        try {
            ScriptUtils.executeSqlScript(connection, new EncodedResource(new ByteArrayResource(statement.getBytes(StandardCharsets.UTF_8)), StandardCharsets.UTF_8));
        } catch (ScriptException error) {
            if (!(error.getCause() instanceof SQLException cause) || !hasColumn(cause)) {
                throw error;
            }
        }
    }

    /** Whether the column already exists. MySQL and SQLite don't support ADD COLUMN IF NOT EXISTS. */
    private static boolean hasColumn(SQLException refusal) {
        return refusal.getErrorCode() == 1060 || refusal.getMessage().contains("duplicate column name");
    }
}
