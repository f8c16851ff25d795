/*
 * Implements rectangles, colour parsing, rotations and affine matrices. A matrix keeps the images
 * of the three axes and an origin, and is built by rotating the scaled axes. In products of both
 * quaternions and matrices the right factor acts first. Rotating vectors relies on unit
 * quaternions, which `about` builds from a normalized axis and `slerp` restores by dividing by the
 * length.
 */
#include "engine/core/math.h"

#include <algorithm>
#include <cctype>

namespace engine {

Rect Rect::united(const Rect& other) const {
    const float left = std::min(x, other.x), bottom = std::min(y, other.y);
    return {left, bottom, std::max(right(), other.right()) - left, std::max(top(), other.top()) - bottom};
}

std::optional<Color> readColor(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    int parts[4] = {255, 255, 255, 255};
    for (size_t i = 1; i < text.size(); ++i) {
        const size_t digit = std::string_view("0123456789abcdef").find(char(std::tolower(text[i])));
        if (digit == std::string_view::npos) return std::nullopt;
        int& part = parts[(i - 1) / 2];
        // The first digit of a pair replaces the preset 255, the second completes it: "80" gives
        // 8, then 8 * 16 + 0 = 128. Without a fourth pair alpha stays 255.
        part = i % 2 ? int(digit) : part * 16 + int(digit);
    }
    return Color::bytes(parts[0], parts[1], parts[2], parts[3]);
}

Quat Quat::about(Vec3 axis, float degrees) {
    const float half = degrees / kDegrees / 2, s = std::sin(half);
    const Vec3 a = axis.normalized() * s;
    return {a.x, a.y, a.z, std::cos(half)};
}

Quat Quat::euler(Vec3 degrees) {
    if (degrees.x == 0 && degrees.y == 0) return about({0, 0, 1}, degrees.z);  // nearly always
    // Turns about z first, then x, then y; `toEuler` assumes this order.
    return about({0, 1, 0}, degrees.y) * about({1, 0, 0}, degrees.x) * about({0, 0, 1}, degrees.z);
}

Vec3 Quat::toEuler() const {
    auto positive = [](float radians) {
        float degrees = std::fmod(radians * kDegrees, 360.f);
        // -90 becomes 270, while a rounding error such as -0.00005 becomes 0 and not nearly 360.
        if (degrees < -0.0001f) degrees += 360;
        return std::abs(degrees) < 0.0001f ? 0 : degrees;
    };
    const float sinX = 2 * (w * x - y * z);
    // Here y and z turn about the same axis and the arguments of the general atan2 calls approach
    // zero, so their angles would be noise.
    if (std::abs(sinX) > 0.99999f) {  // looking straight up or down: all turning counts as y
        return {positive(std::copysign(1.5707963f, sinX)), positive(2 * std::atan2(y, w)), 0};
    }
    return {positive(std::asin(sinX)), positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
            w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
}

// Equals the product q * v * conjugate(q) with fewer multiplications, but only for a unit
// quaternion.
Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 u{x, y, z};
    auto cross = [](Vec3 a, Vec3 b) {
        return Vec3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    const Vec3 t = cross(u, v) * 2;
    return v + t * w + cross(u, t);
}

Quat slerp(const Quat& a, const Quat& b, float t) {
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // A quaternion and its negative are the same rotation; flipping the sign takes the shorter way
    // round.
    const float sign = dot < 0 ? -1.f : 1.f;
    dot *= sign;
    float from = 1 - t, to = t * sign;
    // For nearly equal rotations the sine approaches 0 and cannot be divided by; the linear
    // weights set above are close enough once normalized.
    if (dot < 0.9995f) {
        const float angle = std::acos(dot), s = std::sin(angle);
        from = std::sin((1 - t) * angle) / s;
        to = std::sin(t * angle) / s * sign;
    }
    Quat q{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to};
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return length > 0 ? Quat{q.x / length, q.y / length, q.z / length, q.w / length} : a;
}

Matrix Matrix::of(Vec3 position, const Quat& rotation, Vec3 scale) {
    if (rotation == Quat()) return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {rotation * Vec3{scale.x, 0, 0}, rotation * Vec3{0, scale.y, 0}, rotation * Vec3{0, 0, scale.z}, position};
}

Matrix Matrix::operator*(const Matrix& inner) const {
    return {direction(inner.right), direction(inner.up), direction(inner.forward), point(inner.origin)};
}

// The cross products divided by the determinant are the rows of the inverse, so they are
// transposed into columns. A scale of 2 with origin x = 6 gives 0.5 and origin x = -3.
Matrix Matrix::inverse() const {
    auto cross = [](Vec3 a, Vec3 b) {
        return Vec3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    auto dot = [](Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    const Vec3 r0 = cross(up, forward), r1 = cross(forward, right), r2 = cross(right, up);
    const float size = dot(right, r0);
    // A matrix flattened in some direction has no inverse; the all-zero answer sends every point
    // to the origin.
    if (std::abs(size) < 1e-20f) return {{}, {}, {}, {}};
    const Vec3 a = r0 / size, b = r1 / size, c = r2 / size;
    return {{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {-dot(a, origin), -dot(b, origin), -dot(c, origin)}};
}

// Solves p = right * a + up * b in x and y alone, ignoring depth. With right (2, 0), up (0, 4) and
// origin (1, 1), the point (5, 9) gives p = (4, 8) and the answer (2, 2). There is no answer when
// both axes fall on one line.
std::optional<Vec2> Matrix::onPlane(Vec2 outer) const {
    const float area = right.x * up.y - right.y * up.x;
    if (std::abs(area) < 1e-12f) return std::nullopt;
    const Vec2 p = outer - origin.xy();
    return Vec2{(p.x * up.y - p.y * up.x) / area, (right.x * p.y - right.y * p.x) / area};
}

}
