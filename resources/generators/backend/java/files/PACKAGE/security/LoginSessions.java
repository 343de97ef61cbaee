package <%app.javaPackage%>.security;

import static <%app.javaPackage%>.exception.ApiException.ensure;

import <%app.javaPackage%>.exception.ApiException;
import <%app.javaPackage%>.model.User;
import com.auth0.jwt.JWT;
import com.auth0.jwt.algorithms.Algorithm;
import com.auth0.jwt.exceptions.JWTVerificationException;
import com.auth0.jwt.interfaces.DecodedJWT;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;
import java.security.SecureRandom;
import java.time.Duration;
import java.time.Instant;
import java.util.HexFormat;
import java.util.LinkedHashMap;
import java.util.Map;
import java.util.Objects;
import java.util.regex.Pattern;
import java.util.stream.Collectors;
import org.springframework.beans.factory.annotation.Value;
import org.springframework.stereotype.Component;

/**
 * Manages sessions and their tokens. An account's {@code refreshToken} field contains a JSON object, which maps the id
 * of each session to the hash of its refresh token.
 */
@Component
public class LoginSessions {
    static final String INVALID_TOKEN = "The token is invalid or has expired";

    private static final Path SECRET_FILE = Path.of("data", "jwt-secret");
    private static final Duration ACCESS_LIFETIME = Duration.ofHours(1);
    private static final Duration REFRESH_LIFETIME = Duration.ofDays(7);
    private static final int SESSIONS_PER_USER = 20;
    private static final Pattern STORED_SESSION = Pattern.compile("\"(\\w+)\":\"(\\w+)\"");
    private static final SecureRandom RANDOM = new SecureRandom();

    public record Session(User user, String id) {}

    private final Accounts accounts;
    private final Algorithm signature;

    public LoginSessions(Accounts accounts, @Value("${app.jwt.secret}") String secret) {
        this.accounts = accounts;
        this.signature = Algorithm.HMAC256(secret.isEmpty() ? readSecret() : secret);
    }

    /**
     * Returns the secret that signs the tokens. It's stored in a file, so that people stay logged in when the server
     * restarts.
     */
    private static String readSecret() {
        String secret = randomText(32);
        try {
            if (Files.exists(SECRET_FILE)) {
                return Files.readString(SECRET_FILE);
            }
            Files.createDirectories(SECRET_FILE.getParent());
            Path draft = Files.createTempFile(SECRET_FILE.getParent(), "jwt-secret", null); // only its owner can read it
            Files.move(Files.writeString(draft, secret), SECRET_FILE);
        } catch (IOException error) {
            System.getLogger(LoginSessions.class.getName()).log(System.Logger.Level.WARNING,
                "Everyone will have to log in again after a restart, because the secret can't be stored: " + error);
        }
        return secret;
    }

    static String randomText(int size) {
        byte[] bytes = new byte[size];
        RANDOM.nextBytes(bytes);
        return HexFormat.of().formatHex(bytes);
    }

    static String hashOf(String token) {
        try {
            return HexFormat.of().formatHex(MessageDigest.getInstance("SHA-256").digest(token.getBytes(StandardCharsets.UTF_8)));
        } catch (NoSuchAlgorithmException error) {
            throw new IllegalStateException(error);
        }
    }

    /** Returns the session that a token belongs to. The type is "access" or "refresh". */
    Session verify(String token, String type) {
        try {
            DecodedJWT claims = JWT.require(signature).withClaim("type", type).build().verify(token);
            String id = claims.getClaim("sid").asString();
            User user = accounts.findById(Long.parseLong(claims.getSubject())).orElse(null);
            ensure(user != null && sessionsOf(user).containsKey(id), 401, INVALID_TOKEN);
            return new Session(user, id);
        } catch (JWTVerificationException | NumberFormatException error) {
            throw new ApiException(401, INVALID_TOKEN);
        }
    }

    Map<String, Object> login(String email, String password) {
        String checked = accounts.findByPassword(email, password).map(User::getPasswordHash).orElse(null);
        synchronized (accounts) {
            User user = accounts.findByEmail(email).orElse(null); // the password may have changed in the meantime
            ensure(user != null && user.getPasswordHash().equals(checked), 401, "Invalid email or password");
            return issueTokens(new Session(user, randomText(12)));
        }
    }

    Map<String, Object> refresh(String token) {
        synchronized (accounts) {
            Session session = verify(token, "refresh");
            ensure(hashOf(token).equals(sessionsOf(session.user()).get(session.id())), 401, INVALID_TOKEN);
            return issueTokens(session);
        }
    }

    void logout(Session session) {
        synchronized (accounts) {
            accounts.findById(session.user().getId()).ifPresent(user -> store(new Session(user, session.id()), null));
        }
    }

    private Map<String, Object> issueTokens(Session session) {
        String refreshToken = sign(session, "refresh", REFRESH_LIFETIME);
        store(session, refreshToken);
        return Map.of("accessToken", sign(session, "access", ACCESS_LIFETIME), "refreshToken", refreshToken,
            "user", Accounts.publicUser(session.user()));
    }

    private String sign(Session session, String type, Duration lifetime) {
        return JWT.create().withSubject(session.user().getId().toString()).withClaim("sid", session.id()).withClaim("type", type)
            .withJWTId(randomText(12)).withExpiresAt(Instant.now().plus(lifetime)).sign(signature);
    }

    /** Stores the hash of the session's new refresh token. If there's no token, the session ends. */
    private void store(Session session, String refreshToken) {
        Map<String, String> sessions = sessionsOf(session.user());
        sessions.remove(session.id());
        if (refreshToken != null) {
            sessions.put(session.id(), hashOf(refreshToken));
        }
        session.user().setRefreshToken(sessions.entrySet().stream()
            .skip(Math.max(0, sessions.size() - SESSIONS_PER_USER))
            .map(entry -> "\"%s\":\"%s\"".formatted(entry.getKey(), entry.getValue()))
            .collect(Collectors.joining(",", "{", "}")));
        accounts.save(session.user());
    }

    /** Returns the account's sessions, starting with the oldest. */
    private static Map<String, String> sessionsOf(User user) {
        Map<String, String> sessions = new LinkedHashMap<>();
        STORED_SESSION.matcher(Objects.toString(user.getRefreshToken(), "")).results()
            .forEach(match -> sessions.put(match.group(1), match.group(2)));
        return sessions;
    }
}

