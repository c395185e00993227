#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What comes with the client is found in the search roots, the first one first. What the client writes lives in a folder of
// its own. A name may hold values from the server: with ".." in it, or outside these folders, it is no file's name.
namespace Files {
std::string path(std::string_view name);                   // the whole path; "" when there is no such file or folder
std::vector<std::string> paths(std::string_view name);     // in every root that has it, the first one first
inline bool exists(std::string_view name) { return !path(name).empty(); }
std::optional<std::string> read(std::string_view name);
std::vector<std::string> list(std::string_view folder);    // the names of all files below it, in every root, in order

void pushRoot(std::string_view folder);                    // searched before all others; a relative one lies in the package
void dropRoot(std::string_view folder);
void setPackage(std::string_view folder);   // with its "res" it is all the roots; "": $KELVORA_PACKAGE, or "package" beside the program

std::string writable(std::string_view name = "");          // the whole path of a name in the client's own folder
void setWritable(std::string_view folder);                 // "": in $XDG_DATA_HOME
// These take names in the client's own folder, short or whole. Folders on the way are made. They say whether it worked.
bool write(std::string_view name, std::string_view content);   // all or nothing, also in a crash; for nobody else to read
bool append(std::string_view name, std::string_view content);   // to a file that is there; a part may come to stand there when it fails
std::string put(const std::string& path, std::string_view content);   // the same at a whole path, safe on another thread: "" or what was wrong
bool makeFolder(std::string_view name);
bool remove(std::string_view name);                        // with all that is in it
bool copyOut(std::string_view packaged, std::string_view name);

bool staysInside(std::string_view name);                   // a relative name without ".."
}  // namespace Files
