#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// JSON as people write it: from "//" to the end of a line is a comment.
struct CommentedJson {
    explicit CommentedJson(std::string_view text);

    struct Span {
        int line;           ///< of its opening brace, from 1
        size_t begin, end;  ///< in `plain`; an object that is never closed ends with the text
    };
    std::string plain;          ///< comments are blanks, so the parser's lines and columns stay true
    std::vector<Span> objects;  ///< every {…}, in the order in which they open
};

}
