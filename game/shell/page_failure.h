#pragma once
#include <exception>
#include <string>

namespace zr {

class PBase;

/// A page cannot be built, for example because content is damaged. The game ends with a message: without the rest of the
/// page no tap would lead anywhere.
void endWithPage(PBase& page, const std::exception& error);
const std::string& pageFailure();  ///< that message; "" while all is well

}
