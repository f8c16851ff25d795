/*
 * Blanks out comments and records the extent of each object in a single pass, without changing any
 * offset or line number.
 */
#include "engine/data/commented_json.h"

namespace engine {

CommentedJson::CommentedJson(std::string_view text) : plain(text) {
    enum { Code, String, Escape, Comment } state = Code;
    // Indices into objects, innermost last; pointers would dangle when that vector grows.
    std::vector<size_t> open;
    int line = 1;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        // A line's end resets every state, so an unclosed string cannot swallow the braces of
        // later lines.
        if (c == '\n') {
            ++line;
            state = Code;
        } else if (state == Escape) {
            state = String;
        } else if (state == String) {
            state = c == '\\' ? Escape : c == '"' ? Code : String;
        } else if (state == Comment || text.substr(i, 2) == "//") {
            state = Comment;
            plain[i] = ' ';
        } else if (c == '"') {
            state = String;
        } else if (c == '{') {
            open.push_back(objects.size());
            objects.push_back({line, i, text.size()});
        } else if (c == '}' && !open.empty()) {
            objects[open.back()].end = i + 1;
            open.pop_back();
        }
    }
}

}
