#include "engine/net/request.h"
namespace engine {
struct Web::Impl {};
Web::Web() = default;
Web::~Web() = default;
void Web::step() {}
}
