package <%app.javaPackage%>.security;

import static <%app.javaPackage%>.security.LoginConfig.SESSION;

import <%app.javaPackage%>.dto.ApiResponse;
import <%app.javaPackage%>.dto.RequestValues;
import <%app.javaPackage%>.exception.ApiException;
import <%app.javaPackage%>.security.LoginSessions.Session;
import java.util.Map;
import org.springframework.http.HttpStatus;
import org.springframework.web.bind.annotation.*;

@RestController
@RequestMapping("/api")
public class AccountEndpoints {
    private final Accounts accounts;
    private final LoginSessions sessions;
    private final PasswordResets resets;

    public AccountEndpoints(Accounts accounts, LoginSessions sessions, PasswordResets resets) {
        this.accounts = accounts;
        this.sessions = sessions;
        this.resets = resets;
    }

    @PostMapping("/auth/login")
    public ApiResponse login(@RequestBody Map<String, Object> body) {
        return ApiResponse.of(sessions.login(text(body, "email"), text(body, "password")));
    }

    @PostMapping("/auth/refresh")
    public ApiResponse refresh(@RequestBody Map<String, Object> body) {
        return ApiResponse.of(sessions.refresh(text(body, "refreshToken")));
    }

    @PostMapping("/auth/forgot-password")
    public ApiResponse forgotPassword(@RequestBody Map<String, Object> body) {
        resets.offer(text(body, "email"));
        return ApiResponse.of(null);
    }

    @PostMapping("/auth/reset-password")
    public ApiResponse resetPassword(@RequestBody Map<String, Object> body) {
        resets.reset(text(body, "token"), text(body, "password"));
        return ApiResponse.of(null);
    }

    @PostMapping("/auth/logout")
    public ApiResponse logout(@RequestAttribute(SESSION) Session session) {
        sessions.logout(session);
        return ApiResponse.of(null);
    }

    @GetMapping("/auth/me")
    public ApiResponse me(@RequestAttribute(SESSION) Session session) {
        return ApiResponse.of(Accounts.publicUser(session.user()));
    }

    @PostMapping("/auth/register")
    @ResponseStatus(HttpStatus.CREATED)
    public ApiResponse register(@RequestAttribute(SESSION) Session session, @RequestBody Map<String, Object> body) {
        requireAdmin(session);
        return ApiResponse.of(Accounts.publicUser(accounts.register(body)));
    }

    @GetMapping("/users")
    public ApiResponse list(@RequestAttribute(SESSION) Session session, @RequestParam Map<String, String> query) {
%% if app.refersToAccounts
        // Everyone needs the names to choose a person, but only administrators can see the other fields.
        return accounts.list(query, isAdmin(session) ? Accounts::publicUser : Accounts::nameOfUser);
%% else
        requireAdmin(session);
        return accounts.list(query, Accounts::publicUser);
%% end
    }

    @PutMapping("/users/{id}")
    public ApiResponse change(@RequestAttribute(SESSION) Session session, @PathVariable("id") long id, @RequestBody Map<String, Object> body) {
        requireAdmin(session);
        return ApiResponse.of(Accounts.publicUser(accounts.change(id, body)));
    }

    @DeleteMapping("/users/{id}")
    public ApiResponse remove(@RequestAttribute(SESSION) Session session, @PathVariable("id") long id) {
        requireAdmin(session);
        accounts.remove(id);
        return ApiResponse.of(null);
    }

    private static boolean isAdmin(Session session) {
        return session.user().getRole().equals("admin");
    }

    private static void requireAdmin(Session session) {
        ApiException.ensure(isAdmin(session), 403, "Only administrators can do this");
    }

    /** Also accepts blank text, because it may be a password. */
    private static String text(Map<String, Object> body, String key) {
        String text = new RequestValues(body, false).readText(key, false);
        ApiException.ensure(text != null && !text.isEmpty(), 400, key + " is required");
        return text;
    }
}

