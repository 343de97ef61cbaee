package <%app.javaPackage%>.security;

import <%app.javaPackage%>.exception.ApiException;
%% if app.hasSwagger
import io.swagger.v3.oas.annotations.OpenAPIDefinition;
import io.swagger.v3.oas.annotations.enums.SecuritySchemeType;
import io.swagger.v3.oas.annotations.security.SecurityRequirement;
import io.swagger.v3.oas.annotations.security.SecurityScheme;
%% end
import jakarta.servlet.http.HttpServletRequest;
import jakarta.servlet.http.HttpServletResponse;
import org.springframework.context.annotation.Configuration;
import org.springframework.web.cors.CorsUtils;
import org.springframework.web.servlet.HandlerInterceptor;
import org.springframework.web.servlet.config.annotation.InterceptorRegistry;
import org.springframework.web.servlet.config.annotation.WebMvcConfigurer;

/** Requires an access token for all paths under /api, except those for logging in and resetting a password. */
@Configuration
%% if app.hasSwagger
@OpenAPIDefinition(security = @SecurityRequirement(name = "token"))
@SecurityScheme(name = "token", type = SecuritySchemeType.HTTP, scheme = "bearer")
%% end
public class LoginConfig implements WebMvcConfigurer, HandlerInterceptor {
    /** The request attribute that contains the {@link LoginSessions.Session}. */
    public static final String SESSION = "loginSession";

    private static final String BEARER = "Bearer ";

    private final LoginSessions sessions;

    public LoginConfig(LoginSessions sessions) {
        this.sessions = sessions;
    }

    @Override
    public void addInterceptors(InterceptorRegistry registry) {
        registry.addInterceptor(this).addPathPatterns("/api/**")
            .excludePathPatterns("/api/auth/login", "/api/auth/refresh", "/api/auth/forgot-password", "/api/auth/reset-password");
    }

    @Override
    public boolean preHandle(HttpServletRequest request, HttpServletResponse response, Object handler) {
        if (!CorsUtils.isPreFlightRequest(request)) {
            String header = String.valueOf(request.getHeader("Authorization"));
            ApiException.ensure(header.regionMatches(true, 0, BEARER, 0, BEARER.length()), 401, "An access token is required");
            request.setAttribute(SESSION, sessions.verify(header.substring(BEARER.length()), "access"));
        }
        return true;
    }
}

