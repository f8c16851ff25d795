#include <cstdio>
#include <exception>

#include "app/launcher.h"

int main(int count, char** arguments) {
    try {
        return zr::launch({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "copper-ladle: %s\n", error.what());
        return 1;
    }
}
