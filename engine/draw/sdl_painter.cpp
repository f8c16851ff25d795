#include "engine/draw/sdl_painter.h"

#include <SDL.h>

#include "engine/core/faults.h"
#include "engine/core/log.h"
#include "engine/draw/screen.h"

namespace engine {

namespace {

/// One blend mode for everything: colours are multiplied by alpha beforehand, so a vertex with alpha 0 adds light and
/// no edge turns dark. Other modes would break SDL's batches.
SDL_BlendMode blendMode() {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

struct Card {  // a texture's copy on the graphics card
    SDL_Texture* texture = nullptr;
    int version = -1, width = 0, height = 0;
    std::shared_ptr<bool> open;  // false once the renderer is gone, and all its textures with it
    ~Card() {
        if (texture && *open) SDL_DestroyTexture(texture);
    }
};

class SdlPainter final : public Painter {
public:
    SdlPainter(SDL_Window* window, bool waitForScreen) {
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");  // the software driver knows no blend modes of one's own
        SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
        renderer_ = SDL_CreateRenderer(window, -1, waitForScreen ? SDL_RENDERER_PRESENTVSYNC : 0);
        if (!renderer_) throw std::runtime_error(concat("the game needs OpenGL: ", SDL_GetError()));
        wakeDriver();
    }
    ~SdlPainter() override {
        *open_ = false;
        SDL_DestroyRenderer(renderer_);
    }

    void begin(Color clear) override {
        counts = {};
        last_ = nullptr;
        int width = 0, height = 0;
        SDL_GetRendererOutputSize(renderer_, &width, &height);
        screen().windowWidth = width;
        screen().windowHeight = height;
        picture_ = screen().picture();
        scale_ = picture_.width / float(screen().width);
        SDL_RenderSetClipRect(renderer_, nullptr);
        SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
        auto paint = [&](Color c) {
            auto byte = [](float part) { return Uint8(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
            SDL_SetRenderDrawColor(renderer_, byte(c.r * c.a), byte(c.g * c.a), byte(c.b * c.a), byte(c.a));
        };
        const SDL_Rect whole = area({0, 0, float(screen().width), float(screen().height)});
        const bool hasBars = whole.w < width || whole.h < height;
        paint(hasBars ? Color(0, 0, 0) : clear);
        SDL_RenderClear(renderer_);
        if (hasBars) {
            paint(clear);
            SDL_RenderFillRect(renderer_, &whole);
        }
        SDL_SetRenderDrawBlendMode(renderer_, blendMode());
    }

    void prepare(const Texture& texture) override { onCard(texture); }

    void draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
              const std::optional<Rect>& clip) override {
        ++counts.calls;
        counts.triangles += int(indices.size()) / 3;
        counts.textures += texture != last_;
        last_ = texture;
        const SDL_Rect whole = area({0, 0, float(screen().width), float(screen().height)});
        const SDL_Rect part = clip ? area(*clip) : whole;
        SDL_Rect seen;
        if (!SDL_IntersectRect(&part, &whole, &seen)) return;  // nothing shows in the black bars
        SDL_RenderSetClipRect(renderer_, &seen);
        places_.resize(vertices.size());
        const float top = picture_.y + picture_.height;
        for (size_t i = 0; i < vertices.size(); ++i) {
            const Vec2 p = vertices[i].position;
            places_[i] = {picture_.x + p.x * scale_, top - p.y * scale_};
        }
        SDL_RenderGeometryRaw(renderer_, texture ? onCard(*texture) : nullptr, &places_[0].x, sizeof(Vec2),
                              reinterpret_cast<const SDL_Color*>(vertices[0].color), sizeof(Vertex), &vertices[0].uv.x,
                              sizeof(Vertex), int(vertices.size()), indices.data(), int(indices.size()), sizeof(int));
    }

    Pixels readBack() override {
        const SDL_Rect whole = area({0, 0, float(screen().width), float(screen().height)});
        Pixels pixels(whole.w, whole.h);
        if (SDL_RenderReadPixels(renderer_, &whole, SDL_PIXELFORMAT_RGBA32, pixels.bytes.data(), whole.w * 4))
            logFault("the picture cannot be read back: ", SDL_GetError());
        return pixels;
    }

    void end() override { SDL_RenderPresent(renderer_); }

private:
    /// The driver prepares itself at its first triangles, with and without a picture: better now than in the first
    /// frame.
    void wakeDriver() {
        SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
        SDL_RenderClear(renderer_);
        SDL_SetRenderDrawBlendMode(renderer_, blendMode());
        SDL_Texture* picture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 4, 4);
        const Uint32 clear[16] = {};
        SDL_UpdateTexture(picture, nullptr, clear, 16);
        SDL_SetTextureBlendMode(picture, blendMode());
        const SDL_Vertex corners[] = {{{0, 0}, {}, {0, 0}}, {{9, 0}, {}, {1, 0}}, {{0, 9}, {}, {0, 1}}};
        SDL_RenderGeometry(renderer_, picture, corners, 3, /*indices=*/nullptr, /*num_indices=*/0);
        SDL_RenderGeometry(renderer_, /*texture=*/nullptr, corners, 3, /*indices=*/nullptr, /*num_indices=*/0);
        SDL_RenderPresent(renderer_);
        SDL_DestroyTexture(picture);
    }

    /// Window pixels of a part of the design screen.
    SDL_Rect area(const Rect& r) const {
        const int left = int(std::lround(picture_.x + r.x * scale_)),
                  right = int(std::lround(picture_.x + r.right() * scale_));
        const float top = picture_.y + picture_.height;
        const int high = int(std::lround(top - r.top() * scale_)), low = int(std::lround(top - r.y * scale_));
        return {left, high, right - left, low - high};
    }

    SDL_Texture* onCard(const Texture& texture) {
        texture.shown = clock().frame;
        if (!texture.onCard) {
            auto made = std::make_shared<Card>();
            made->open = open_;
            texture.onCard = made;
        }
        Card& card = *static_cast<Card*>(texture.onCard.get());
        if (card.version == texture.version()) return card.texture;
        const Pixels& pixels = texture.pixels();
        if (!card.texture || card.width != pixels.width || card.height != pixels.height) {
            if (card.texture) SDL_DestroyTexture(card.texture);
            card.texture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, pixels.width,
                                             pixels.height);
            if (!card.texture) logFault("a picture does not fit on the graphics card: ", SDL_GetError());
            card.width = pixels.width;
            card.height = pixels.height;
            SDL_SetTextureBlendMode(card.texture, blendMode());
            SDL_SetTextureScaleMode(card.texture, SDL_ScaleModeLinear);
            texture.changed = {0, 0, float(pixels.width), float(pixels.height)};
        }
        const SDL_Rect part{int(texture.changed.x), int(texture.changed.y), int(texture.changed.width),
                            int(texture.changed.height)};
        if (part.w > 0 && part.h > 0)
            SDL_UpdateTexture(card.texture, &part, pixels.at(part.x, part.y), pixels.width * 4);
        texture.changed = {};
        card.version = texture.version();
        texture.dropPixels();
        return card.texture;
    }

    SDL_Renderer* renderer_;
    std::shared_ptr<bool> open_ = std::make_shared<bool>(true);
    std::vector<Vec2> places_;
    Rect picture_;
    float scale_ = 1;
    const Texture* last_ = nullptr;
};

}

std::unique_ptr<Painter> makeSdlPainter(SDL_Window* window, bool waitForScreen) {
    return std::make_unique<SdlPainter>(window, waitForScreen);
}

}
