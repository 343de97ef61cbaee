package <%app.javaPackage%>.security;

import <%app.javaPackage%>.exception.ApiException;
import <%app.javaPackage%>.model.User;
import <%app.javaPackage%>.storage.StoredRecord;
import java.util.concurrent.CompletableFuture;
import org.springframework.core.env.Environment;
import org.springframework.mail.SimpleMailMessage;
import org.springframework.mail.javamail.JavaMailSenderImpl;
import org.springframework.stereotype.Component;

/** Sends password reset links. Each link works once and expires after an hour. */
@Component
public class PasswordResets {
    private static final System.Logger LOG = System.getLogger(PasswordResets.class.getName());

    private final Accounts accounts;
    private final Environment settings;

    public PasswordResets(Accounts accounts, Environment settings) {
        this.accounts = accounts;
        this.settings = settings;
    }

    /** Returns before looking up the account, so that attackers can't tell which email addresses have one. */
    void offer(String email) {
        ApiException.ensure(!setting("mail.host").isEmpty(), 409, "This server can't send email. Ask an administrator for a new password");
        CompletableFuture.runAsync(() -> storeAndSend(email)).exceptionally(error -> {
            LOG.log(System.Logger.Level.WARNING, "Couldn't send a password reset link: " + error.getMessage());
            return null;
        });
    }

    void reset(String token, String password) {
        String hash = Accounts.hashPassword(password);
        synchronized (accounts) {
            User user = accounts.findByResetToken(LoginSessions.hashOf(token)).orElse(null);
            ApiException.ensure(user != null && user.getResetTokenExpiry().isAfter(StoredRecord.now()), 400, LoginSessions.INVALID_TOKEN);
            Accounts.setPassword(user, hash);
            accounts.save(user);
        }
    }

    private void storeAndSend(String email) {
        String token = LoginSessions.randomText(32);
        User user;
        synchronized (accounts) {
            user = accounts.findByEmail(email).orElse(null);
            if (user == null) {
                return;
            }
            user.setResetToken(LoginSessions.hashOf(token));
            user.setResetTokenExpiry(StoredRecord.now().plusHours(1));
            accounts.save(user);
        }
        SimpleMailMessage mail = new SimpleMailMessage();
        mail.setFrom(setting("mail.from"));
        mail.setTo(user.getEmail());
        mail.setSubject("Reset your password for <%app.name|json%>");
        mail.setText("To choose a new password, open this link within an hour:\n\n" + setting("reset-password-url") + "?token=" + token
            + "\n\nIf you didn't request this, ignore this email.\n");
        mailServer().send(mail);
    }

    private JavaMailSenderImpl mailServer() {
        JavaMailSenderImpl server = new JavaMailSenderImpl();
        server.setHost(setting("mail.host"));
        server.setPort(Integer.parseInt(setting("mail.port")));
        server.setDefaultEncoding("UTF-8");
        server.getJavaMailProperties().setProperty("mail.smtp.ssl.enable", String.valueOf(setting("mail.port").equals("465")));
        if (!setting("mail.user").isEmpty()) {
            server.setUsername(setting("mail.user"));
            server.setPassword(setting("mail.password"));
            server.getJavaMailProperties().setProperty("mail.smtp.starttls.enable", "true");
            server.getJavaMailProperties().setProperty("mail.smtp.starttls.required", "true");
        }
        return server;
    }

    private String setting(String name) {
        return settings.getRequiredProperty("app." + name);
    }
}

