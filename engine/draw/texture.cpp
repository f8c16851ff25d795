#include "engine/draw/texture.h"

#include "engine/core/faults.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/resources.h"

namespace engine {

std::unique_ptr<Texture> Texture::decode(std::string_view pngOrJpeg) {
    std::optional<Pixels> pixels = decodePicture(pngOrJpeg);
    return pixels ? of(std::move(*pixels)) : nullptr;
}

std::unique_ptr<Texture> Texture::of(Pixels pixels) {
    auto texture = std::make_unique<Texture>();
    texture->setPixels(std::move(pixels));
    return texture;
}

const Pixels& Texture::pixels() const {
    if (pixels_.bytes.empty() && width_ > 0 && !path().empty()) {
        const std::string file = resources().find(path(), typeInfo<Texture>());
        auto decoded = decodePicture(files::read(file).value_or(""));
        if (!decoded) logFault(path(), " cannot be read");
        pixels_ = decoded ? std::move(*decoded) : Pixels(width_, height_);
    }
    return pixels_;
}

void Texture::setPixels(Pixels pixels) {
    pixels_ = std::move(pixels);
    width_ = pixels_.width;
    height_ = pixels_.height;
    changed = {0, 0, float(width_), float(height_)};
    ++version_;
}

void Texture::write(int x, int y, const Pixels& part) {
    pixels();
    for (int row = 0; row < part.height; ++row)
        std::copy_n(part.at(0, row), size_t(part.width) * 4, pixels_.at(x, y + row));
    const Rect area{float(x), float(y), float(part.width), float(part.height)};
    changed = changed.width == 0 ? area : changed.united(area);
    ++version_;
}

void Texture::takeOver(Asset& /*fresh*/) {  // which has only measured the file
    auto decoded = decodePicture(Resources::bytesOf(resources().find(path(), typeInfo<Texture>())));
    if (!decoded) throw DataError("it is damaged");
    setPixels(std::move(*decoded));
}

void Texture::dropPixels() const {
    if (!path().empty()) pixels_ = {};
}

void Texture::dropUnused() {
    if (path().empty() || preparedFor || clock().frame - shown < 5) return;
    dropPixels();
    onCard = nullptr;
}

Rect Sprite::uv() const {
    if (!texture || texture->width() == 0) return {0, 0, 1, 1};
    const float w = float(texture->width()), h = float(texture->height());
    return {rect.x / w, rect.y / h, rect.width / w, rect.height / h};
}

std::unique_ptr<Sprite> Sprite::whole(const Ref<Texture>& texture) {
    auto sprite = std::make_unique<Sprite>();
    sprite->texture = texture;
    sprite->rect = {0, 0, float(texture->width()), float(texture->height())};
    return sprite;
}

void Sprite::onLoaded() {
    if (!texture) texture = resources().load<Texture>(path());  // a lone picture
    if (texture && rect.width == 0) rect = {0, 0, float(texture->width()), float(texture->height())};
}

Ref<Sprite> Atlas::find(std::string_view name) const {
    const std::shared_ptr<Sprite>* sprite = sprites.find(name);
    return sprite ? sprite->get() : nullptr;
}

void Atlas::takeOver(Asset& fresh) {
    auto& other = static_cast<Atlas&>(fresh);
    texture = other.texture;
    for (auto& [name, sprite] : other.sprites) {
        if (const auto* old = sprites.find(name))
            **old = *sprite;
        else
            sprites.set(name, sprite);
    }
}

void addPictureReaders(Resources& all) {
    const std::vector<std::string> pictures{".png", ".jpg", ".jpeg"};
    all.addReader(typeInfo<Texture>(), pictures, [](const std::string& file) {
        const std::optional<Pixels> empty = measurePng(file);  // decoded when it is first needed
        auto texture = empty ? Texture::of(*empty) : Texture::decode(Resources::bytesOf(file));
        if (!texture) throw DataError("it is no PNG or JPEG picture");
        return texture;
    });
    all.addReader(typeInfo<Sprite>(), pictures, [](const std::string&) { return std::make_unique<Sprite>(); });
    all.addReader(typeInfo<Atlas>(), {".atlas"}, [](const std::string& file) {
        const Any tree = parseJson(Resources::bytesOf(file));
        auto atlas = std::make_unique<Atlas>();
        const std::string picture = tree["texture"].get<std::string>();
        atlas->texture = resources().load<Texture>(picture);
        if (!atlas->texture) throw DataError(concat("there is no picture \"", picture, "\""));
        for (const auto& [name, entry] : tree["sprites"].map()) {
            auto sprite = std::make_shared<Sprite>();
            assign(entry, sprite.get(), fieldType<Sprite>(), name);
            sprite->setName(name);
            sprite->texture = atlas->texture;
            atlas->sprites.set(name, std::move(sprite));
        }
        return atlas;
    });
    all.addPart(typeInfo<Sprite>(), [](Resources& from, const std::string& path, const std::string& name) {
        const Ref<Atlas> atlas = from.load<Atlas>(path);
        return Ref<Asset>(atlas ? atlas->find(name) : nullptr);
    });
}

}
