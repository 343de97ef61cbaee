package <%app.javaPackage%>.repository;

import <%app.javaPackage%>.model.<%entity.modelFile%>;
import <%app.javaPackage%>.storage.RecordRepository;
%% if entity.isAccount
import java.util.List;
import java.util.Optional;
%% end

public interface <%entity.repositoryFile%> extends RecordRepository<<%entity.modelFile%>> {
%% if entity.isAccount
    Optional<User> findByEmail(String email);

    Optional<User> findByResetToken(String resetToken);

    List<User> findByRole(String role);
%% end
}

