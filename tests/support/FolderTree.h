#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <QString>
#include <sstream>

/// Everything in a folder by its relative path: a file's content, or "-> target" for a link. The path of an empty
/// folder ends in a slash.
using FolderTree = std::map<std::string, std::string>;

inline void writeTree(const QString& folder, const FolderTree& tree)
{
    for (const auto& [name, content] : tree) {
        const std::filesystem::path path = folder.toStdString() + '/' + name;
        create_directories(path.parent_path());
        if (content.starts_with("-> "))
            create_symlink(content.substr(3), path);
        else if (path.has_filename())
            std::ofstream(path) << content;
    }
}

/// Makes new files look an hour old.
inline void makeOld(const QString& folder)
{
    using namespace std::chrono_literals;
    const auto now = std::filesystem::file_time_type::clock::now();
    for (const auto& item : std::filesystem::recursive_directory_iterator(folder.toStdString())) {
        if (!item.is_symlink() && item.is_regular_file() && item.last_write_time() > now - 1h)
            last_write_time(item, now - 1h);
    }
}

inline FolderTree treeOf(const QString& folder)
{
    FolderTree tree;
    const std::string root = folder.toStdString() + '/';
    for (const auto& item : std::filesystem::recursive_directory_iterator(root)) {
        const std::string name = item.path().string().substr(root.size());
        if (item.is_symlink())
            tree[name] = "-> " + read_symlink(item).string();
        else if (item.is_regular_file())
            tree[name] = (std::ostringstream() << std::ifstream(item.path()).rdbuf()).str();
        else if (is_empty(item))
            tree[name + '/'];
    }
    return tree;
}
