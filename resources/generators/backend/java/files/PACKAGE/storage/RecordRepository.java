package <%app.javaPackage%>.storage;

import static <%app.javaPackage%>.exception.ApiException.ensure;

import <%app.javaPackage%>.dto.ApiResponse;
import java.util.Comparator;
import java.util.List;
import java.util.Map;
import java.util.function.Function;
import java.util.stream.Stream;
import org.springframework.data.domain.Page;
import org.springframework.data.domain.PageRequest;
import org.springframework.data.domain.Sort;
import org.springframework.data.repository.ListCrudRepository;
import org.springframework.data.repository.NoRepositoryBean;
import org.springframework.data.repository.PagingAndSortingRepository;

/** Reads and writes the records of one entity. */
@NoRepositoryBean
public interface RecordRepository<T extends StoredRecord> extends ListCrudRepository<T, Long>, PagingAndSortingRepository<T, Long> {
    int MAX_LIMIT = 1000;
    int MAX_PAGE = 1_000_000;

    /** Returns the records that the request's query selects, or all. A page has the newest records first, and the number of all records. */
    default ApiResponse list(Map<String, String> query, Function<T, Map<String, Object>> toJson) {
        String ids = query.get("ids");
        if (ids == null && query.containsKey("limit")) {
            int limit = readCount(query, "limit", MAX_LIMIT);
            Page<T> page = findAll(PageRequest.of(readCount(query, "page", MAX_PAGE) - 1, limit, Sort.by("id").descending()));
            return new ApiResponse(true, page.getContent().stream().map(toJson).toList(), page.getTotalElements());
        }
        List<T> records = ids == null ? findAll() : findAllById(readIds(ids));
        return ApiResponse.of(records.stream().sorted(Comparator.comparing(StoredRecord::getId)).map(toJson).toList());
    }

    private static int readCount(Map<String, String> query, String key, int maximum) {
        String text = query.getOrDefault(key, "1");
        int count = text.matches("\\d{1,9}") ? Integer.parseInt(text) : 0;
        ensure(count >= 1 && count <= maximum, 400, key + " must be a number from 1 to " + maximum);
        return count;
    }

    private static List<Long> readIds(String text) {
        String[] ids = text.split(",", -1);
        ensure(ids.length <= MAX_LIMIT && Stream.of(ids).allMatch(id -> id.matches("\\d{1,15}")), 400,
            "ids must be up to " + MAX_LIMIT + " numbers, such as 3,7,9");
        return Stream.of(ids).map(Long::valueOf).toList();
    }
}

