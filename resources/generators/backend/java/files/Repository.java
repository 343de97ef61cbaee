package <%app.javaPackage%>.repository;

import <%app.javaPackage%>.model.<%entity.modelFile%>;
%% if entity.isAccount
import java.util.List;
import java.util.Optional;
%% end
import org.springframework.data.repository.ListCrudRepository;

public interface <%entity.repositoryFile%> extends ListCrudRepository<<%entity.modelFile%>, Long> {
%% if entity.isAccount
    Optional<User> findByEmail(String email);

    Optional<User> findByResetToken(String resetToken);

    List<User> findByRole(String role);
%% end
}

