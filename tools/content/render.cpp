#include "tools/content/render.h"

#include <cstdio>

#include "engine/app/app.h"
#include "engine/app/window.h"
#include "engine/core/faults.h"
#include "engine/data/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/particles.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/text_layout.h"
#include "engine/draw/world_text.h"
#include "engine/engine.h"
#include "engine/host/host.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game/game.h"
#include "game/shell/language_manager.h"
#include "game/ui/popup/popup_window_base.h"
#include "game/ui/widgets/anchors.h"

namespace content {

using namespace engine;

const char* const kRenderHelp = R"(  content-tool render TARGET PATH OUT.png [options]
      paints a packaged template, scene, picture, atlas ("ui/icon", or one sprite of it: "ui/icon#coin") or skeleton
      --size 1920x1080       of the window, which also decides the screen's shape
      --zoom 2               looks closer at the middle
      --time 0.5             seconds of play before the picture is taken
      --moments 9            that many pictures side by side, from the start to --time; effects have 9 in 2 seconds
      --animation aniWalk    of a skeleton; otherwise all of them, each with another skin
      --language English     of texts and fonts
      --background #RRGGBB
)";

namespace {

struct Fault {
    std::string text;
};

struct Options {
    std::string target, path, out, animation;
    int width = 1920, height = 1080, moments = 0;
    float zoom = 1, time = 0;  // no moments, no time: as fits what is shown
    SystemLanguage language = SystemLanguage::English;
    Color background = Color::bytes(86, 74, 68);
};

float numberOf(const std::string& option, const std::string& text) {
    const std::optional<float> number = tryParseFloat(text);
    if (!number || *number < 0) throw Fault{concat(option, " wants a number, not \"", text, "\"")};
    return *number;
}

Options read(const std::vector<std::string>& words) {
    Options o;
    std::vector<std::string> plain;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string& name = words[i];
        if (!name.starts_with("--")) {
            plain.push_back(name);
            continue;
        }
        if (++i == words.size()) throw Fault{concat(name, " wants a value")};
        const std::string& value = words[i];
        if (name == "--size") {
            const std::vector<std::string> parts = split(value, "x");
            const int w = parts.size() == 2 ? tryParseInt(parts[0]).value_or(0) : 0;
            const int h = parts.size() == 2 ? tryParseInt(parts[1]).value_or(0) : 0;
            if (w < 16 || h < 16 || w > 8192 || h > 8192) throw Fault{concat("--size wants 1920x1080, not ", value)};
            o.width = w;
            o.height = h;
        } else if (name == "--zoom") {
            o.zoom = std::max(0.01f, numberOf(name, value));
        } else if (name == "--time") {
            o.time = numberOf(name, value);
        } else if (name == "--moments") {
            o.moments = std::clamp(int(numberOf(name, value)), 1, 64);
        } else if (name == "--animation") {
            o.animation = value;
        } else if (name == "--language") {
            const auto known = engine::enumNames<SystemLanguage>().valueOf(value);
            if (!known) throw Fault{concat("there is no language \"", value, "\"")};
            o.language = SystemLanguage(*known);
        } else if (name == "--background") {
            try {
                assign(Any(value), &o.background, fieldType<Color>());
            } catch (const std::exception&) { throw Fault{concat("--background wants #RRGGBB, not ", value)}; }
        } else {
            throw Fault{concat("there is no option ", name)};
        }
    }
    if (plain.size() != 3) throw Fault{"TARGET, PATH and OUT.png are needed"};
    o.target = plain[0];
    o.path = plain[1];
    o.out = plain[2];
    if (!files::isFolder(o.target)) throw Fault{concat("there is no folder ", o.target)};
    return o;
}

Ref<Object> makePage(const Options& o) {
    const Ref<Object> eye = create("Main Camera");
    eye->setPosition({0, 0, -100});
    eye->add<Camera>()->background = o.background;
    const Ref<Object> canvas = create("GameUI");
    canvas->add<Canvas>();
    canvas->add<CanvasScaler>();
    canvas->add<zr::IpadScreen>();
    canvas->add<Raycaster>();
    return canvas;
}

void place(const Template& file, const Ref<Object>& canvas, Options& o) {
    const Ref<Object> made = world().build(file, nullptr, [&](Object& object) {
        if (object.rect() && !object.get<Canvas>()) object.setParent(canvas, false);
    });
    if (!made) throw Fault{concat(file.path(), " could not be built")};
    made->setActive(true);
    if (const auto popup = made->get<PopupWindow::PopupWindowBase>()) popup->Show();
    if (!made->rect() && made->getInChildren<ParticleSystem>()) {
        if (o.moments == 0) o.moments = 9;
        if (o.time == 0) o.time = 2;
    }
}

/// Poses of one animation in a row, or of all animations in rows with another skin each.
void placePoses(const Ref<SkeletonData>& data, const Options& o) {
    std::vector<std::string> names;
    for (const auto& animation : data->animations)
        if (o.animation.empty() || animation.name == o.animation) names.push_back(animation.name);
    if (names.empty()) throw Fault{concat(o.path, " has no animation \"", o.animation, "\"")};
    const int columns = 10, rows = int(names.size());
    const Vec2 room = Vec2(float(screen().width), float(screen().height)) / 100;
    const float labels = 2.4f;
    const Vec2 cell{(room.x - labels) / columns, room.y / float(rows)};
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const Ref<Object> figure = create(names[size_t(row)]);
            const Ref<Skeleton> skeleton = figure->add<Skeleton>();
            skeleton->setData(data);
            if (!data->skins.empty()) skeleton->setSkin(data->skins[size_t(row) % data->skins.size()].name);
            const Rect still = skeleton->bounds();
            const float scale = std::min({1.f, cell.x * 0.9f / still.width, cell.y * 0.8f / still.height});
            const Vec2 middle{labels - room.x / 2 + cell.x * (float(column) + 0.5f),
                              room.y / 2 - cell.y * (float(row) + 0.5f)};
            figure->setLocalScale(scale);
            figure->setPosition(middle - still.center() * scale);
            skeleton->set(0, names[size_t(row)], false);
            skeleton->advance(skeleton->duration(names[size_t(row)]) * float(column) / float(columns - 1));
            skeleton->timeScale = 0;
        }
    for (int row = 0; row < rows; ++row) {
        const Ref<Object> label = create("label");
        label->setPosition({(labels - room.x) / 2, room.y / 2 - cell.y * (float(row) + 0.5f)});
        const Ref<WorldText> text = label->add<WorldText>();
        text->style.size = 20;
        text->box = {labels, cell.y};
        text->setText(concat(names[size_t(row)], "\n", data->animation(names[size_t(row)])->length, " s"));
    }
}

/// All sprites of an atlas with their names, as large as the picture allows.
void placeSheet(const std::vector<Ref<Sprite>>& sprites, const Ref<Object>& canvas) {
    const float width = float(screen().width), height = float(screen().height), text = 22;
    float cell = 400;
    auto columns = [&] { return std::max(1, int(width / cell)); };
    while (cell > 24 && float((int(sprites.size()) + columns() - 1) / columns()) * (cell + text) > height) cell -= 4;
    for (int i = 0; i < int(sprites.size()); ++i) {
        const Sprite& sprite = *sprites[size_t(i)];
        const Vec2 at{-width / 2 + cell * (float(i % columns()) + 0.5f),
                      height / 2 - (cell + text) * (float(i / columns()) + 0.5f) + text / 2};
        const Ref<Object> picture = create(sprite.name(), canvas);
        const float scale = std::min({1.f, (cell - 12) / sprite.rect.width, (cell - 12) / sprite.rect.height});
        picture->makeRect().setSizeDelta(sprite.size() * scale);
        picture->rect()->setAnchoredPosition(at);
        picture->add<Image>()->setSprite(&const_cast<Sprite&>(sprite));
        const Ref<Object> label = create("name", canvas);
        label->makeRect().setSizeDelta({cell - 4, text});
        label->rect()->setAnchoredPosition(at - Vec2(0, (cell + text) / 2));
        const Ref<Text> name = label->add<Text>();
        TextStyle style;
        style.size = 16;
        style.minSize = 7;
        style.wrap = false;
        name->setStyle(style);
        name->setText(sprite.name());
    }
}

void placePath(Options& o) {
    if (const Ref<Template> file = load<Template>(o.path)) {
        if (file->isScene) {
            loadScene(file->name());
            return;
        }
        place(*file, makePage(o), o);
    } else if (const Ref<SkeletonData> data = load<SkeletonData>(o.path)) {
        makePage(o);
        placePoses(data, o);
    } else if (const Ref<Atlas> atlas = load<Atlas>(o.path)) {
        std::vector<Ref<Sprite>> sprites;
        for (const std::string& name : atlas->names()) sprites.push_back(atlas->find(name));
        placeSheet(sprites, makePage(o));
    } else if (const Ref<Sprite> sprite = load<Sprite>(o.path)) {
        makePage(o);
        create("sprite")->add<SpriteRenderer>()->setSprite(sprite);
    } else {
        std::string like;
        const std::string wanted = lower(o.path.substr(0, o.path.find('#')));
        const std::string stem = wanted.substr(wanted.rfind('/') + 1);
        for (const std::string& path : resources().paths())
            if (lower(path).find(stem) != std::string::npos && like.size() < 1000) like += "\n  " + path;
        throw Fault{concat("nothing to show is called \"", o.path, "\" in ", o.target,
                           like.empty() ? "" : "; there are:", like)};
    }
}

/// One picture, or several in rows: each then shows the middle of the screen.
Pixels take(const Options& o, App& app) {
    const int moments = std::max(1, o.moments), columns = int(std::ceil(std::sqrt(float(moments))));
    const int rows = (moments + columns - 1) / columns, width = o.width / columns, height = o.height / rows;
    Pixels all(o.width, o.height);
    int frame = 0;
    for (int i = 0; i < moments; ++i) {
        const float time = o.time > 0 ? o.time : 0.5f;
        const int due = int(std::lround(time * 60 * float(i + 1) / float(moments)));
        for (; frame <= due; ++frame) app.step(1.0 / 60);
        const Ref<Camera> camera = Camera::main();
        if (camera && i == 0 && o.zoom != 1) camera->setHalfHeight(camera->halfHeight() / o.zoom);
        const Pixels whole = renderToPixels(o.width, o.height);
        for (int y = 0; y < height; ++y)
            std::copy_n(whole.at((o.width - width) / 2, (o.height - height) / 2 + y), size_t(width) * 4,
                        all.at(i % columns * width, i / columns * height + y));
    }
    return all;
}

}

int render(const std::vector<std::string>& words) {
    setLogWriter([](const std::string& line, bool isFault) {
        if (isFault) std::fputs(line.c_str(), stderr);
    });
    try {
        Options o = read(words);
        Window::Options look;
        look.width = o.width;
        look.height = o.height;
        look.offscreen = true;
        Window window(look);
        Setup setup = zr::baseSetup();
        setup.content = {o.target};
        setup.painter = window.painter();
        App app(std::move(setup));
        window.pump(app);
        screen().latch();
        const Rect picture = screen().picture();  // a shape that no window of the game has is taken as it is
        if (std::max(picture.x, picture.y) > 1) screen().set(o.width, o.height);
        device().language = o.language;
        zr::LanguageManager::getInstance()->SetUserSelectedLanguage();
        placePath(o);
        const Pixels pixels = take(o, app);
        if (!writePng(o.out, pixels)) throw Fault{concat(o.out, " cannot be written")};
        return 0;
    } catch (const Fault& fault) {
        std::fprintf(stderr, "render: %s\n", fault.text.c_str());
    } catch (const std::exception& error) { std::fprintf(stderr, "render: %s\n", error.what()); }
    return 1;
}

}
