#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <QString>
#include <sstream>

/// All that lies below a folder, by relative path: a file's content, "-> target" for a link, and for an empty folder,
/// whose path ends in a slash, nothing.
using FolderTree = std::map<std::string, std::string>;

inline void plant(const QString& folder, const FolderTree& tree)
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
