package <%app.javaPackage%>.config;

import io.swagger.v3.oas.models.OpenAPI;
import io.swagger.v3.oas.models.Operation;
import io.swagger.v3.oas.models.PathItem;
import io.swagger.v3.oas.models.info.Info;
import io.swagger.v3.oas.models.media.Content;
import io.swagger.v3.oas.models.media.MediaType;
import io.swagger.v3.oas.models.media.Schema;
import io.swagger.v3.oas.models.parameters.Parameter;
import io.swagger.v3.oas.models.parameters.RequestBody;
import io.swagger.v3.oas.models.responses.ApiResponse;
import io.swagger.v3.oas.models.responses.ApiResponses;
import java.math.BigDecimal;
import java.util.ArrayList;
import java.util.List;
import org.springdoc.core.customizers.OpenApiCustomizer;
import org.springframework.stereotype.Component;

/**
 * Describes the records in the API documentation. springdoc can't see their fields, because the controllers use maps.
 */
@Component
public class ApiDescription implements OpenApiCustomizer {
    /** The type is "date", "reference", "list", or an OpenAPI type. */
    private record Field(String key, String type, boolean isRequired) {}

    @Override
    public void customise(OpenAPI api) {
        api.setInfo(new Info().title("<%app.name|json%>").version("1.0.0"));
%% if hasDataModel
%% for entity in entities
%% if entity.isAccount
%% else
        describeRecords(api, "<%entity.route%>", "<%entity.name%>", List.of(
%% for field in entity.fields join ","
            new Field("<%field.key%>", "<%field.type.js%>", <%field.isRequired%>)
%% end
        ));
%% end
%% end
%% end
%% if app.hasLogins
        describeLogins(api);
%% end
    }
%% if hasDataModel

    private static void describeRecords(OpenAPI api, String route, String name, List<Field> fields) {
        List<Field> returned = new ArrayList<>(fields.stream().map(ApiDescription::asReturned).toList());
        returned.add(0, new Field("id", "reference", true));
        returned.add(new Field("createdAt", "date", true));
        returned.add(new Field("updatedAt", "date", true));
        Schema<?> record = objectOf(returned).title(name).required(returned.stream().map(Field::key).toList());
        Schema<?> creation = objectOf(fields).required(fields.stream().filter(Field::isRequired).map(Field::key).toList());

        PathItem all = api.getPaths().get("/api/" + route);
        describe(all.getGet(), name, "List all " + name + " records", "200", null, listOf(record));
        describe(all.getPost(), name, "Create new " + name, "201", creation, record);
        PathItem one = api.getPaths().get("/api/" + route + "/{id}");
        describe(one.getGet(), name, "Get " + name + " by ID", "200", null, record);
        describe(one.getPut(), name, "Update " + name, "200", objectOf(fields), record);
        describe(one.getDelete(), name, "Delete " + name, "200", null, nothing());
    }

    /**
     * Records from before a required field was added have an empty value there. Dates and references have no empty
     * value, so they're null.
     */
    private static Field asReturned(Field field) {
        return new Field(field.key(), field.type(), field.isRequired() && !List.of("date", "reference").contains(field.type()));
    }
%% end
%% if app.hasLogins

    private static void describeLogins(OpenAPI api) {
        Schema<?> account = texts("email", "username", "role", "createdAt").addProperty("id", schemaOf("reference")).addRequiredItem("id").title("Account");
        Schema<?> session = texts("accessToken", "refreshToken").addProperty("user", account).addRequiredItem("user");
        Schema<?> change = texts("email", "username", "password", "role").required(null);
        Schema<?> registration = texts("email", "username", "password").addProperty("role", schemaOf("string"));

        describeLogin(api, "login", "Log in", texts("email", "password"), session);
        describeLogin(api, "refresh", "Get new tokens", texts("refreshToken"), session);
        describeLogin(api, "forgot-password", "Request a password reset link", texts("email"), nothing());
        describeLogin(api, "reset-password", "Set a new password", texts("token", "password"), nothing());
        describe(api.getPaths().get("/api/auth/logout").getPost(), "Logins", "Log out", "200", null, nothing());
        describe(api.getPaths().get("/api/auth/me").getGet(), "Logins", "Get your own account", "200", null, account);
        describe(api.getPaths().get("/api/auth/register").getPost(), "Logins", "Create an account", "201", registration, account);
%% if app.refersToAccounts
        Schema<?> listed = texts("email", "username", "role", "createdAt").addProperty("id", schemaOf("reference")).required(List.of("id", "username")).title("ListedAccount");
        describe(api.getPaths().get("/api/users").getGet(), "Logins", "List all accounts (only administrators see more than the names)", "200", null, listOf(listed));
%% else
        describe(api.getPaths().get("/api/users").getGet(), "Logins", "List all accounts", "200", null, listOf(account));
%% end
        PathItem one = api.getPaths().get("/api/users/{id}");
        describe(one.getPut(), "Logins", "Update an account", "200", change, account);
        describe(one.getDelete(), "Logins", "Delete an account", "200", null, nothing());
    }

    /** These requests don't need an access token. */
    private static void describeLogin(OpenAPI api, String route, String summary, Schema<?> body, Schema<?> data) {
        Operation operation = api.getPaths().get("/api/auth/" + route).getPost();
        describe(operation, "Logins", summary, "200", body, data);
        operation.setSecurity(List.of());
    }
%% end

    private static void describe(Operation operation, String tag, String summary, String status, Schema<?> body, Schema<?> data) {
        Schema<?> success = new Schema<>().type("object").addProperty("success", schemaOf("boolean")).addProperty("data", data).required(List.of("success", "data"));
        if (data.getType().equals("array")) {
            success.addProperty("total", schemaOf("integer").description("The number of all records, if limit is set"));
            operation.setParameters(List.of(
                selection("limit", "Returns a page with up to this many records, newest first", schemaOf("integer").minimum(BigDecimal.ONE).maximum(BigDecimal.valueOf(1000))),
                selection("page", "The number of the page", schemaOf("integer").minimum(BigDecimal.ONE)),
                selection("ids", "Returns only the records with these ids", schemaOf("list"))));
        }
        Schema<?> failure = texts("error", "message").addProperty("success", schemaOf("boolean")).addRequiredItem("success");
        operation.tags(List.of(tag)).summary(summary).operationId(null).responses(new ApiResponses()
            .addApiResponse(status, new ApiResponse().description("Success").content(json(success)))
            .addApiResponse("default", new ApiResponse().description("Error").content(json(failure))));
        if (body != null) {
            operation.setRequestBody(new RequestBody().required(true).content(json(body)));
        }
    }

    private static Parameter selection(String name, String description, Schema<?> schema) {
        return new Parameter().in("query").name(name).description(description).schema(schema).explode(false);
    }

    private static Content json(Schema<?> schema) {
        return new Content().addMediaType("application/json", new MediaType().schema(schema));
    }

    private static Schema<?> nothing() {
        return new Schema<>().type("object").nullable(true);
    }

    private static Schema<?> listOf(Schema<?> items) {
        return new Schema<>().type("array").items(items);
    }

    /** An object with these string properties, all of them required. */
    private static Schema<?> texts(String... keys) {
        Schema<?> object = new Schema<>().type("object").required(new ArrayList<>(List.of(keys)));
        for (String key : keys) {
            object.addProperty(key, schemaOf("string"));
        }
        return object;
    }
%% if hasDataModel

    private static Schema<?> objectOf(List<Field> fields) {
        Schema<?> object = new Schema<>().type("object");
        for (Field field : fields) {
            object.addProperty(field.key(), schemaOf(field.type()).nullable(field.isRequired() || field.type().equals("list") ? null : true));
        }
        return object;
    }
%% end

    private static Schema<?> schemaOf(String type) {
        return switch (type) {
            case "reference" -> new Schema<>().type("integer").format("int64");
            case "list" -> listOf(schemaOf("reference"));
            case "date" -> new Schema<>().type("string").example("2024-12-12T00:00:00");
            default -> new Schema<>().type(type);
        };
    }
}
