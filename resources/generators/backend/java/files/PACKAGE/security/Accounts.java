package <%app.javaPackage%>.security;

import static <%app.javaPackage%>.exception.ApiException.ensure;

import <%app.javaPackage%>.dto.ApiResponse;
import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.exception.ResourceNotFoundException;
import <%app.javaPackage%>.model.User;
import <%app.javaPackage%>.repository.UserRepository;
import <%app.javaPackage%>.storage.RecordStore;
import <%app.javaPackage%>.storage.StoredRecord;
import java.nio.charset.StandardCharsets;
import java.util.Locale;
import java.util.Map;
import java.util.Objects;
import java.util.Optional;
import java.util.function.Function;
import org.springframework.beans.factory.InitializingBean;
import org.springframework.security.crypto.bcrypt.BCrypt;
import org.springframework.stereotype.Component;

/**
 * Manages the accounts. Responses must never contain more of an account than {@code publicUser} returns.
 *
 * <p>Account updates are synchronized on this object, so that each token works only once and there's always an
 * administrator.
 */
@Component
public class Accounts implements InitializingBean {
    private static final int PASSWORD_BYTES = 72; // bcrypt ignores any further bytes
    private static final String FIRST_EMAIL = "<%admin.email|json%>";
    /** Before you publish this code, change the password in the app, because anyone who has this hash can try to crack it. */
    private static final String FIRST_HASH = "<%admin.passwordHash%>";

    private final UserRepository users;
    private final RecordStore store;

    public Accounts(UserRepository users, RecordStore store) {
        this.users = users;
        this.store = store;
    }

    /** Creates the first administrator unless one already exists. */
    @Override
    public synchronized void afterPropertiesSet() {
%% for hash in admin.replacedHashes
        // If an administrator still has the password from an earlier version of this code, replace it.
        for (User admin : users.findByRole("admin")) {
            if (admin.getPasswordHash().equals("<%hash%>")) {
                setPassword(admin, FIRST_HASH);
                save(admin);
            }
        }
%% end
        if (users.findByRole("admin").isEmpty() && findByEmail(FIRST_EMAIL).isEmpty()) {
            User admin = new User();
            admin.setEmail(FIRST_EMAIL);
            admin.setUsername("<%admin.username|json%>");
            admin.setPasswordHash(FIRST_HASH);
            admin.setRole("admin");
            save(admin);
        }
    }

    /** People who were stored before there were logins may have no email address. */
    static Map<String, Object> publicUser(User user) {
        return Map.of("id", user.getId(), "email", Objects.toString(user.getEmail(), ""), "username", nameOf(user), "role", user.getRole(),
            "createdAt", StoredRecord.format(user.getCreatedAt()) + "Z");
    }

%% if app.refersToAccounts
    static Map<String, Object> nameOfUser(User user) {
        return Map.of("id", user.getId(), "username", nameOf(user));
    }

%% end
    private static String nameOf(User user) {
        return Objects.toString(user.getUsername(), "");
    }

    static String hashPassword(String password) {
        ensure(password != null && fits(password), 400, "password must have 1 to " + PASSWORD_BYTES + " bytes");
        return BCrypt.hashpw(password, BCrypt.gensalt());
    }

    /** Also ends all sessions and invalidates password reset links. */
    static void setPassword(User user, String hash) {
        user.setPasswordHash(hash);
        user.setRefreshToken(null);
        user.setResetToken(null);
        user.setResetTokenExpiry(null);
    }

    ApiResponse list(Map<String, String> query, Function<User, Map<String, Object>> shown) {
        return users.list(query, shown);
    }

    Optional<User> findById(long id) {
        return users.findById(id);
    }

    Optional<User> findByEmail(String email) {
        return users.findByEmail(normalEmail(email));
    }

    Optional<User> findByResetToken(String hash) {
        return users.findByResetToken(hash);
    }

    /** Always takes the same amount of time, so that attackers can't tell which email addresses have an account. */
    Optional<User> findByPassword(String email, String password) {
        Optional<User> user = findByEmail(email);
        return fits(password) && BCrypt.checkpw(password, user.map(User::getPasswordHash).orElse(FIRST_HASH)) ? user : Optional.empty();
    }

    User save(User user) {
        return store.save(users, user);
    }

    synchronized User register(Map<String, Object> body) {
        User user = new User();
        user.setRole("user");
        return save(user, new RequestValues(body, false));
    }

    synchronized User change(long id, Map<String, Object> body) {
        return save(get(id), new RequestValues(body, true));
    }

    synchronized void remove(long id) {
        User user = get(id);
        ensureAnotherAdmin(user);
        store.perform(() -> {
            store.release("User", id, User.USED_BY);
            users.deleteById(id);
            return null;
        });
    }

    private User save(User user, RequestValues values) {
        String role = values.readText("role", false);
        if (role != null && !role.isEmpty() && !role.equals(user.getRole())) {
            ensure(role.equals("admin") || role.equals("user"), 400, "role must be \"admin\" or \"user\"");
            ensureAnotherAdmin(user);
            user.setRole(role);
        }
        if (values.sets("email")) {
            setEmail(user, normalEmail(values.readText("email", true)));
        }
        if (values.sets("username")) {
            String name = values.readText("username", true);
            ensure(!name.isBlank() && name.length() <= <%app.maxLength.username%>, 400, "username must have 1 to <%app.maxLength.username%> characters");
            user.setUsername(name);
        }
        String password = values.readText("password", false);
        if (!values.isUpdate() || (password != null && !password.isEmpty())) {
            setPassword(user, hashPassword(password));
        }
        return save(user);
    }

    private void setEmail(User user, String email) {
        ensure(email.length() <= <%app.maxLength.email%> && email.matches("[^\\s@]+@[^\\s@]+"), 400, "email must be an email address");
        if (!email.equals(user.getEmail())) {
            ensure(findByEmail(email).isEmpty(), 409, "This email address is already taken");
            user.setEmail(email);
            user.setResetToken(null); // invalidates password reset links sent to the old address
        }
    }

    private User get(long id) {
        return findById(id).orElseThrow(() -> new ResourceNotFoundException("User", id));
    }

    private void ensureAnotherAdmin(User user) {
        ensure(!user.getRole().equals("admin") || users.findByRole("admin").size() > 1, 409, "The last administrator can't be removed");
    }

    private static boolean fits(String password) {
        return !password.isEmpty() && password.getBytes(StandardCharsets.UTF_8).length <= PASSWORD_BYTES;
    }

    private static String normalEmail(String email) {
        return email.strip().toLowerCase(Locale.ROOT);
    }
}

