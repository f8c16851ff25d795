#pragma once
#include <cmath>
#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;
    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}
    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec2&) const = default;
    float length() const { return std::sqrt(x * x + y * y); }
    Vec2 normalized() const { return length() > 1e-6f ? *this / length() : Vec2(); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vec2 xy() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
    Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr bool operator==(const Vec3&) const = default;
    float length() const { return std::sqrt(x * x + y * y + z * z); }
    Vec3 normalized() const { return length() > 1e-6f ? *this / length() : Vec3(); }
};

struct Vec4 {  ///< four numbers without a meaning of their own: material properties
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vec4&) const = default;
};

struct Border {  ///< widths along the edges, of a nine-slice picture or a padding
    float left = 0, bottom = 0, right = 0, top = 0;
    constexpr bool operator==(const Border&) const = default;
};

struct Rect {  ///< x, y is the lower left corner
    float x = 0, y = 0, width = 0, height = 0;
    constexpr Vec2 position() const { return {x, y}; }
    constexpr Vec2 size() const { return {width, height}; }
    constexpr Vec2 center() const { return {x + width / 2, y + height / 2}; }
    constexpr float right() const { return x + width; }
    constexpr float top() const { return y + height; }
    constexpr bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < top(); }
    Rect united(const Rect& other) const;  ///< the smallest one around both
    constexpr bool operator==(const Rect&) const = default;
};

struct Color {  ///< each part from 0 to 1, alpha not multiplied in
    float r = 1, g = 1, b = 1, a = 1;
    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    static constexpr Color bytes(int r, int g, int b, int a = 255) {
        return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
    }
    constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};
std::optional<Color> readColor(std::string_view text);  ///< "#RRGGBB" or "#RRGGBBAA"

template <class T>
constexpr T lerp(T a, T b, float t) {
    return a + (b - a) * t;
}
constexpr Color lerp(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
constexpr float kDegrees = 57.29577951f;  ///< degrees of one radian

/// A rotation in space. Angles are degrees, applied about z, then x, then y.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;
    static Quat euler(Vec3 degrees);
    static Quat about(Vec3 axis, float degrees);
    Vec3 toEuler() const;  ///< each from 0 to below 360
    Quat operator*(const Quat& o) const;
    Vec3 operator*(Vec3 v) const;
    Quat inverse() const { return {-x, -y, -z, w}; }
    constexpr bool operator==(const Quat&) const = default;
};
Quat slerp(const Quat& a, const Quat& b, float t);

/// Position, turn and size in one: `point` leads from the inner to the outer space.
struct Matrix {
    Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;
    static Matrix of(Vec3 position, const Quat& rotation, Vec3 scale);
    Vec3 point(Vec3 p) const { return right * p.x + up * p.y + forward * p.z + origin; }
    Vec3 direction(Vec3 d) const { return right * d.x + up * d.y + forward * d.z; }
    Matrix operator*(const Matrix& inner) const;
    Matrix inverse() const;  ///< a flattened space (scale 0) answers zeros
    /// Where somebody who looks along z sees `outer` on the inner plane z = 0; nothing when it is seen from its edge.
    std::optional<Vec2> onPlane(Vec2 outer) const;
};

}
