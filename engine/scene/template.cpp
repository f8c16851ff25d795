/*
 * Turns authored JSON trees into objects and reports mistakes by their place in the file.
 * `Builder` works in two passes: `build` or `buildScene` makes objects and components and sets
 * plain values, but queues the "#…" references; `connect` then resolves them, when their targets
 * exist and overrides have been applied. `World::build` and `World::buildScene` raise `building_`
 * around both passes and wake the result afterwards. `check` runs the same passes to collect the
 * faults, then ends what it built.
 */
#include "engine/scene/template.h"

#include "engine/core/faults.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/data/commented_json.h"
#include "engine/data/registry.h"
#include "engine/data/resources.h"
#include "engine/scene/world.h"

namespace engine {

namespace {

/// Where "#…" references of one file start: at its root object, or at the roots of its scene.
struct Scope {
    const Template* file = nullptr;
    std::vector<Object*> roots;
    bool isScene = false;
};

struct Broken {  // a member that cannot be used; the rest of the object still can
    std::string text;
};

float numberOf(const Any& value) {
    if (!value.isNumber()) throw Broken{concat("expected a number, not ", writeJson(value))};
    return value.get<float>();
}
// With `least` 2 the third number may be left out and becomes 0: [3, 4] gives (3, 4, 0). With 3
// the same list is refused.
Vec3 vectorOf(const Any& value, size_t least = 2) {
    const Any::List& parts =
        value.isList() ? value.list() : throw Broken{concat("expected a list of numbers, not ", writeJson(value))};
    if (parts.size() < least || parts.size() > 3)
        throw Broken{concat("expected 2 or 3 numbers, not ", writeJson(value))};
    return {numberOf(parts[0]), numberOf(parts[1]), parts.size() > 2 ? numberOf(parts[2]) : 0};
}

/// Counts the objects that open before `wanted`. True when it was found.
bool countUpTo(const Any& tree, const Any& wanted, size_t& count) {
    // Compared by address, not by value, since equal objects can stand on different lines. So
    // `wanted` has to be a node of this very tree, not a copy.
    if (&tree == &wanted) return true;
    // A map is counted before its members, as its brace opens first. In {"a": {}, "b": {}} the
    // node of b is reached with 2 counted and takes the third entry of `lines_`. This needs
    // `map()` to yield members in the order of the text.
    count += tree.isMap();
    for (const auto& [name, member] : tree.map())
        if (countUpTo(member, wanted, count)) return true;
    return std::ranges::any_of(tree.list(), [&](const Any& item) { return countUpTo(item, wanted, count); });
}

}

Template::Template(std::string_view text, bool isScene) : isScene(isScene) {
    const CommentedJson source(text);
    tree = parseJson(source.plain);
    if (!tree.isMap()) throw DataError("it is no object in {…}");
    for (const auto& object : source.objects) lines_.push_back(object.line);
}

int Template::lineOf(const Any& object) const {
    size_t count = 0;
    return countUpTo(tree, object, count) && count < lines_.size() ? lines_[count] : 0;
}

void Template::takeOver(Asset& fresh) {
    // Tree and lines have to change together, because `lineOf` counts through the one to index the
    // other. `fresh` must be a `Template`: the cast does not check it.
    tree = std::move(static_cast<Template&>(fresh).tree);
    lines_ = std::move(static_cast<Template&>(fresh).lines_);
}

/// Turns authored trees into objects. All of them exist, and only then references are set.
class Builder {
public:
    using Report = std::function<void(const std::string& place, const std::string& text)>;
    Builder(World& world, Report report) : world_(world), report_(std::move(report)) {}

    Object* build(const Template& file, Object* parent) {
        // A new scope per file, so that "#…" in a nested template starts at that template's own
        // root. Queued links share it, as they need it after this call has ended.
        const auto scope = std::make_shared<Scope>();
        scope->file = &file;
        return object(file.tree, parent, scope, true);
    }
    std::vector<Object*> buildScene(const Template& file) {
        const auto scope = std::make_shared<Scope>();
        scope->file = &file;
        scope->isScene = true;
        for (const Any& root : file.tree["roots"].list())
            if (Object* o = object(root, nullptr, scope, false)) scope->roots.push_back(o);
        return scope->roots;
    }
    /// Sets all references, then looks for required fields that stayed empty.
    void connect() {
        for (const Link& link : links_) {
            source_ = link.source;
            Tracked* target = resolve(link);
            if (target && !setRef(link.field, *link.type, target))
                report(link.place, concat("\"", link.path, "\" is no ", simpleName(*link.type)));
        }
        for (const auto& [component, type, place, source] : made_) {
            source_ = source;
            for (const Field& field : type->fields)
                if ((field.flags & Required) && field.type->kind == Kind::Ref &&
                    !getRef(field.in(type->cast(component))))
                    report(place, concat("the field ", field.name, " must be set"));
        }
    }

private:
    /// The {…} that is being built.
    struct Source {
        // Plain pointers: the file and its tree have to stay in place until `connect` is done,
        // because its reports count through them.
        const Template* file = nullptr;
        const Any* tree = nullptr;
    };
    struct Link {
        void* field;
        const FieldType* type;
        std::string path, place;
        std::shared_ptr<Scope> scope;
        Source source;
    };
    struct Made {
        Component* component;
        const TypeInfo* type;
        std::string place;
        Source source;
    };

    /// Every place begins with the file's path; the line goes behind it.
    void report(std::string place, const std::string& text) {
        if (const int line = source_.file->lineOf(*source_.tree))
            place.insert(source_.file->path().size(), concat(":", line));
        report_(place, text);
    }

    Object* object(const Any& tree, Object* parent, const std::shared_ptr<Scope>& scope, bool isRoot) {
        source_ = {scope->file, &tree};
        // The root of a nested template begins a new path in its own file, although it has a
        // parent from the outer one.
        const std::string parentPath = parent && !isRoot ? placeOf(*parent, *scope) + "/" : scope->file->path() + ": ";
        const std::string name = tree["name"].isText() ? tree["name"].get<std::string>() : "";
        if (!tree.isMap()) {
            report(parentPath, "an object is missing here");
            return nullptr;
        }
        Object* made = nullptr;
        if (tree.has("use")) {
            made = nested(tree["use"], parent, parentPath + name);
            // `nested` has moved `source_` into the other file. Without this, later reports would
            // count lines in the wrong tree.
            source_ = {scope->file, &tree};
            // With a name the building goes on: an empty object stands in for the template that
            // could not be made, so the children and references written here still have a place.
            if (!made && name.empty()) return nullptr;
        } else if (name.empty()) {
            report(parentPath, "an object needs a name");
        }
        if (name.find('/') != std::string::npos) report(parentPath + name, "a name cannot hold \"/\"");
        if (!made) made = world_.create(name, parent).get();
        if (!name.empty()) made->setName(name);
        // Has to be set before the children are built, since `placeOf` ends their paths at this
        // root.
        if (isRoot) scope->roots = {made};
        const std::string place = parentPath + made->name();

        if (tree.has("rect")) made->makeRect();  // wherever it stands: `pos` beside it only gives the depth
        for (const auto& [key, value] : tree.map())
            if (!member(*made, key, value, place) && key != "name" && key != "use" && key != "set" &&
                key != "components" && key != "children")
                report(place, concat("an object has no member \"", key, "\""));
        // Runs before the object's own components and children are added, so `set` reaches what
        // the used template brought, not what is written beside it.
        for (const auto& [path, values] : tree["set"].map()) override(*made, path, values, scope, place);
        for (const Any& component : tree["components"].list()) addComponent(*made, component, scope, place);
        for (const Any& child : tree["children"].list()) object(child, made, scope, false);
        return made;
    }

    Object* nested(const Any& use, Object* parent, const std::string& place) {
        const std::string path = use.isText() ? use.get<std::string>() : "";
        // `open_` holds the used templates that are being built right now, not those already
        // finished, so the same one may be used twice side by side. A chain that grows past 50 is
        // refused with the same report.
        if (std::ranges::find(open_, lower(path)) != open_.end() || open_.size() > 50) {
            report(place, concat("the template ", path, " uses itself"));
            return nullptr;
        }
        const Ref<Template> file = resources().load<Template>(path);
        if (!file) {
            report(place, concat("there is no template \"", path, "\""));
            return nullptr;
        }
        open_.push_back(lower(path));
        Object* made = build(*file, parent);
        open_.pop_back();
        return made;
    }

    /// One authored member of the object itself; false when it is none.
    bool member(Object& o, const std::string& key, const Any& value, const std::string& place) {
        try {
            if (key == "active")
                o.setActive(value.get<bool>());
            else if (key == "tag")
                o.setTag(value.get<std::string>());
            else if (key == "name" && value.isText())
                o.setName(value.get<std::string>());
            else if (key == "layer") {
                const int layer = objectLayer(value.get<std::string>());
                if (layer < 0) throw Broken{concat("there is no object layer ", writeJson(value))};
                o.setLayer(layer);
            } else if (key == "pos") {
                const Vec3 at = vectorOf(value);
                // With a rectangle, x and y are written back as they were read: `pos` [5, 6, 7]
                // just sets the depth to 7.
                if (o.rect())
                    o.setLocalPosition({o.localPosition().xy(), at.z});
                else
                    o.setLocalPosition(at);
            } else if (key == "rot") {
                o.setLocalAngles(value.isNumber() ? Vec3(0, 0, numberOf(value)) : vectorOf(value, 3));
            } else if (key == "scale") {
                // A number scales the axes alike, 2 giving (2, 2, 2). The pair [2, 3] becomes (2,
                // 3, 1), because the 0 that `vectorOf` fills in would flatten the object.
                if (value.isNumber())
                    o.setLocalScale(numberOf(value));
                else if (value.list().size() == 2)
                    o.setLocalScale({vectorOf(value).xy(), 1});
                else
                    o.setLocalScale(vectorOf(value));
            } else if (key == "rect")
                rect(o, value);
            else
                return false;
        } catch (const Broken& broken) { report(place, concat(key, ": ", broken.text)); }
        // Also true after a broken value: the key was known and is reported, so the caller must
        // not report it again as unknown.
        return true;
    }

    static void rect(Object& o, const Any& value) {
        UiRect& r = o.makeRect();
        // Anchors and pivot are set in this loop; "size", "pos" and "off" are let through and
        // applied below in a fixed order. So the order of the keys in the file does not matter
        // between the two groups.
        for (const auto& [key, part] : value.map()) {
            if (key == "min")
                r.setAnchors(vectorOf(part).xy(), r.anchorMax());
            else if (key == "max")
                r.setAnchors(r.anchorMin(), vectorOf(part).xy());
            else if (key == "pivot")
                r.setPivot(vectorOf(part).xy());
            else if (key != "pos" && key != "size" && key != "off")
                throw Broken{concat("a rectangle has no member \"", key, "\"")};
        }
        if (value.has("size")) r.setSizeDelta(vectorOf(value["size"]).xy());
        if (value.has("pos")) r.setAnchoredPosition(vectorOf(value["pos"]).xy());
        if (value.has("off")) {  // distances inwards from the four anchored edges
            const Any::List& off = value["off"].list();
            if (off.size() != 4) throw Broken{"off: expected [left, bottom, right, top]"};
            // Inwards is positive at the left and bottom but negative at the right and top: [10,
            // 20, 30, 40] becomes (10, 20) and (-30, -40).
            r.setOffsets({numberOf(off[0]), numberOf(off[1])}, {-numberOf(off[2]), -numberOf(off[3])});
        }
    }

    void override(Object& root, const std::string& path, const Any& values, const std::shared_ptr<Scope>& scope,
                  const std::string& place) {
        source_.tree = &values;
        Object* o = path.empty() ? &root : walk(root, path);
        if (!o) return report(place, concat("set: there is no object \"", path, "\""));
        for (const auto& [key, value] : values.map()) {
            const std::string where = concat(place, path.empty() ? "" : "/", path);
            if (member(*o, key, value, where)) continue;
            // Members of the object have been tried already, so this should be a class and a
            // field: "Door.speed" sets `speed` on the first component that can be cast to Door.
            const size_t dot = key.find('.');
            const Registry::Class* type = registry().find(key.substr(0, dot));
            Component* target = nullptr;
            for (Component* c : o->components())
                if (!target && type && type->info->cast(c)) target = c;
            if (dot == std::string::npos || !target)
                report(where, concat("set: there is no \"", key, "\""));
            else
                setField(*target, key.substr(dot + 1), value, scope, where);
        }
    }

    void addComponent(Object& o, const Any& tree, const std::shared_ptr<Scope>& scope, const std::string& place) {
        source_.tree = &tree;
        const std::string name = tree["type"].isText() ? tree["type"].get<std::string>() : "";
        const Registry::Class* type = registry().find(name);
        if (!type || !type->isComponent || !type->info->create)
            return report(place, concat("there is no component \"", name, "\""));
        auto* component = static_cast<Component*>(type->info->create());
        o.add(std::unique_ptr<Component>(component));
        made_.push_back({component, type->info, concat(place, " (", name, ")"), source_});
        for (const auto& [key, value] : tree.map()) {
            if (key == "type") continue;
            if (key == "enabled")
                component->setEnabled(value.get<bool>());
            else
                setField(*component, key, value, scope, place);
        }
    }

    void setField(Component& component, const std::string& name, const Any& value, const std::shared_ptr<Scope>& scope,
                  const std::string& place) {
        const TypeInfo* type = classOf(component);
        if (name == "enabled") return component.setEnabled(value.get<bool>());
        const Field* field = type->field(name);
        const std::string where = concat(place, " (", type->cppName.substr(type->cppName.rfind(':') + 1), ")");
        if (!field || (field->flags & NotStored)) return report(where, concat("there is no field \"", name, "\""));
        try {
            assign(value, field->in(type->cast(&component)), *field->type, name,
                   [&](const Any& from, void* ref, const FieldType& refType, const std::string& member) {
                       reference(from, ref, refType, scope, concat(where, " ", member));
                   });
        } catch (const DataError& error) { report(where, error.what()); }
    }

    void reference(const Any& from, void* field, const FieldType& type, const std::shared_ptr<Scope>& scope,
                   const std::string& place) {
        if (from.isText() && from.get<std::string>().starts_with('#')) {
            std::erase_if(links_, [&](const Link& link) { return link.field == field; });  // an override wins
            // The address and type of the field are kept as pointers until `connect`, so neither
            // may move before then.
            links_.push_back({field, &type, from.get<std::string>().substr(1), place, scope, source_});
        } else {
            // A queued link to the same field has to go here too, or `connect` would later put the
            // older target over this newer value.
            std::erase_if(links_, [&](const Link& link) { return link.field == field; });
            std::string fault;
            loadReference(from, field, type, fault);
            if (!fault.empty()) report(place, fault);
        }
    }

    /// A child by "a/b[1]", where b[1] is the second b.
    static Object* walk(Object& from, std::string_view path) {
        Object* at = &from;
        while (at && !path.empty()) {
            const size_t slash = path.find('/');
            std::string_view step = path.substr(0, slash);
            path.remove_prefix(slash == std::string_view::npos ? path.size() : slash + 1);
            int skip = 0;
            if (const size_t bracket = step.find('['); bracket != std::string_view::npos) {
                // For "b[1]" the bracket is at 1 and the size is 4, which leaves one character,
                // "1". Text that is no number counts as 0.
                skip = tryParseInt(step.substr(bracket + 1, step.size() - bracket - 2)).value_or(0);
                step = step.substr(0, bracket);
            }
            Object* next = nullptr;
            // `skip` goes down just for children of the right name. For b[1] the first b takes it
            // from 1 to 0, the second matches and leaves -1, so no later b matches.
            for (const Ref<Object>& child : at->children())
                if (child->name() == step && skip-- == 0) next = child.get();
            at = next;
        }
        return at;
    }

    Tracked* resolve(const Link& link) {
        std::string_view path = link.path;
        std::string wanted;
        if (const size_t colon = path.rfind(':'); colon != std::string_view::npos) {
            wanted = path.substr(colon + 1);
            path = path.substr(0, colon);
        }
        Object* o = nullptr;
        if (link.scope->isScene) {
            if (path.starts_with('/')) path.remove_prefix(1);
            const std::string_view first = path.substr(0, path.find('/'));
            // The first step of a scene path names a root: "Menu/Title" walks to "Title" below
            // "Menu". If that walk finds nothing, `o` stays null and a later root of the same name
            // gets its turn.
            for (Object* root : link.scope->roots)
                if (!o && root->name() == first)
                    o = path.size() == first.size() ? root : walk(*root, path.substr(first.size() + 1));
        } else if (!link.scope->roots.empty()) {
            // The root itself is not named in a template's path, so "#" alone leads to it and "#a"
            // to its child.
            o = walk(*link.scope->roots[0], path);
        }
        if (!o) {
            report(link.place, concat("there is no object \"#", link.path, "\""));
            return nullptr;
        }
        if (link.type->target == "engine::Object") return o;
        const Registry::Class* type = wanted.empty() ? nullptr : registry().find(wanted);
        // Without a class behind the colon, the first component that fits the field is taken. With
        // one, the first of that class is, and `connect` reports it if the field cannot hold it.
        for (Component* c : o->components()) {
            if (wanted.empty() ? fits(*c, *link.type) : type && type->info->cast(c)) return c;
        }
        report(link.place, concat("\"#", link.path, "\" has no ", wanted.empty() ? simpleName(*link.type) : wanted));
        return nullptr;
    }
    static bool fits(Component& c, const FieldType& type) {
        Ref<Tracked> probe;
        return setRef(&probe, type, &c);
    }

    static std::string simpleName(const FieldType& type) {
        const Registry::Class* known = registry().findCpp(type.target);
        return known ? known->name : std::string(type.target);
    }

    static std::string placeOf(const Object& o, const Scope& scope) {
        std::string path = o.name();
        // Climbs up to the scope's root and includes it, but not the objects of an outer file
        // above. A scene's root is not in `roots` while its tree is being built; there the climb
        // ends for want of a parent.
        for (Ref<Object> p = o.parent(); p && std::ranges::find(scope.roots, &o) == scope.roots.end();
             p = p->parent()) {
            path = p->name() + "/" + path;
            if (std::ranges::find(scope.roots, p.get()) != scope.roots.end()) break;
        }
        return scope.file->path() + ": " + path;
    }

    World& world_;
    Report report_;
    Source source_;
    std::vector<Link> links_;
    std::vector<Made> made_;
    std::vector<std::string> open_;
};

void loadReference(const Any& from, void* field, const FieldType& type, std::string& fault) {
    const std::string path = from.isText() ? from.get<std::string>() : "";
    if (from.isNone() || (from.isText() && path.empty())) {
        setRef(field, type, nullptr);
        return;
    }
    if (from.isList() && type.target == "engine::Curve") {  // written out in place
        auto curve = std::make_unique<Curve>();
        curve->keys = curveKeys(from);
        if (curve->keys.empty()) fault = concat("expected a curve like [[0, 0], [1, 1]], not ", writeJson(from));
        setRef(field, type, curve.get());
        // The address keeps the name apart from those of other living curves. It has to be read
        // before the move, which empties `curve`.
        const std::string name = concat("inline/curve ", reinterpret_cast<uintptr_t>(curve.get()));
        resources().add(name, std::move(curve));
        return;
    }
    const TypeInfo* wanted = classNamed(type.target);
    const Ref<Asset> asset = wanted && from.isText() ? resources().load(path, *wanted) : nullptr;
    if (!asset || !setRef(field, type, asset.get())) {
        // Clears the field, so that a failed override does not leave the earlier asset in it.
        setRef(field, type, nullptr);
        fault = concat("there is no ", type.target.substr(type.target.rfind(':') + 1), " ", writeJson(from));
    }
}

namespace {
void logAt(const std::string& place, const std::string& text) { logFault(place, ": ", text); }
}

Ref<Object> World::build(const Template& from, Object* parent, const std::function<void(Object&)>& prepare) {
    ++building_;
    Builder builder(*this, &logAt);
    // Under an active parent nothing may awake before all is connected: the graph grows at the root first.
    const Ref<Object> made = builder.build(from, nullptr);
    if (made) {
        builder.connect();
        // Without keeping the world placement: the authored values are meant relative to the
        // parent.
        if (parent) made->setParent(parent, false);
        // Runs when references and parent are set but before `wake`, so what it changes is there
        // when the object awakes.
        if (prepare) prepare(*made);
    }
    --building_;
    if (made) wake(*made);
    return made;
}

void World::buildScene(const Template& file, int id) {
    ++building_;
    Builder builder(*this, &logAt);
    std::vector<Ref<Object>> made;
    for (Object* root : builder.buildScene(file)) made.emplace_back(root);
    builder.connect();
    // The roots get their scene before the first one is woken, so callbacks do not meet a root
    // without it.
    for (const Ref<Object>& root : made) root->scene_ = id;
    --building_;
    // Waking one root runs callbacks that may end another, hence the references and the test for
    // null.
    for (const Ref<Object>& root : made)
        if (root) wake(*root);
}

std::vector<ContentFault> check(const Template& file) {
    std::vector<ContentFault> faults;
    World& all = world();
    all.rehearse([&] {
        Builder builder(all, [&](const std::string& place, const std::string& text) {
            faults.push_back({place, text});
        });
        std::vector<Ref<Object>> made;
        if (file.isScene) {
            for (Object* root : builder.buildScene(file)) made.emplace_back(root);
        } else {
            made.emplace_back(builder.build(file, nullptr));
        }
        builder.connect();
        // Has to follow `connect`, which still reaches the components through plain pointers.
        for (const Ref<Object>& root : made) destroyNow(root);
    });
    return faults;
}

}
