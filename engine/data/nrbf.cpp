/*
 * Reads and writes tables as binary streams of records that refer to each other by id. Reading has
 * two stages: the Reader takes the whole stream apart into entries and classes kept by id, then
 * readTable() walks from the root object to its array and lets RowFiller copy the rows out by
 * member name. References are looked up in the second stage, so a record may name one that comes
 * later. Names and texts stay views into the stream until they are copied into a row, so the
 * stream must outlive the Reader. The Writer goes the other way and relies on ids that are fixed
 * before the first row is written.
 */
#include "engine/data/nrbf.h"

#include <bit>
#include <cstring>
#include <unordered_map>

#include "engine/core/text.h"
#include "engine/data/json.h"

namespace engine {

// take() and put() copy numbers byte for byte, with no swapping.
static_assert(std::endian::native == std::endian::little, "streams are little-endian");

namespace {

// These numbers are the bytes in the stream and must not change. The two runs of absent values are
// only read; the writer puts one kNull for an empty text.
enum Record : uint8_t {
    kHeader = 0,
    kClassWithId = 1,
    kClassWithMembersAndTypes = 5,
    kString = 6,
    kArray = 7,
    kReference = 9,
    kNull = 10,
    kEnd = 11,
    kLibrary = 12,
    kNulls256 = 13,
    kNulls = 14,
};
enum MemberType : uint8_t { kPrimitive = 0, kText = 1, kClass = 4 };
enum Primitive : uint8_t { kBool = 1, kInt32 = 8, kSingle = 11 };

// A reference costs five bytes but copies its whole text: a text of 1 MB named by 100 rows would
// need 100 MB from a stream of little more than 1 MB.
constexpr size_t kMaxMemory = 64 << 20;  ///< of all rows of a table: repeated references could ask for any amount
// Table 0, array 1, row 2, text 3. Without a limit, nested records could exhaust the stack.
constexpr int kMaxDepth = 8;             ///< a text in a row in the array in the table takes 4

struct Member {
    std::string_view name;
    MemberType type;
    // Holds a meaning only if `type` is kPrimitive; otherwise it keeps the filler that
    // defineClass() put there.
    Primitive primitive;
};
struct Class {
    std::string_view name;
    std::vector<Member> members;
};
struct Value {
    int32_t bits = 0;  ///< the primitive, or the id of what a reference leads to; 0: none
};
// Which members count depends on `kind`: a kString has `text`, a kClassWithId has `type` and
// `values`, a kArray has `values`. An object that brought its own class definition is stored as
// kClassWithId too.
struct Entry {
    Record kind = kNull;
    std::string_view text;
    int32_t type = 0;  ///< of an object: the id under which its class was defined
    // Of an object: one per member, in the order of its class. Of an array: the ids of the items
    // that are present, so it may be shorter than the length in the stream.
    std::vector<Value> values;
};

class Reader {
public:
    explicit Reader(std::string_view stream) : rest_(stream) {
        if (take<uint8_t>() != kHeader) fail("it does not begin with a header");
        root_ = take<int32_t>();
        take<int32_t>();
        if (take<int32_t>() != 1 || take<int32_t>() != 0) fail("it is of another version");
        // Ends at the end record or by an exception, since a record takes at least one byte. Bytes
        // after the end record are not looked at.
        while (record(0) != kEnd) {}
    }

    // The place where references are checked, both that the id exists and that it has the kind the
    // caller is about to use.
    const Entry& entry(int32_t id, Record kind) const {
        const auto found = entries_.find(id);
        if (found == entries_.end()) fail(concat("nothing has the id ", id));
        if (found->second.kind != kind) fail(concat("the id ", id, " is something else than expected"));
        return found->second;
    }
    const Entry& root() const { return entry(root_, kClassWithId); }
    // Cannot miss: a class is entered before the first object that names it is.
    const Class& classOf(const Entry& object) const { return classes_.at(object.type); }
    [[noreturn]] static void fail(const std::string& why) { throw DataError(why); }

private:
    template <class T>
    T take() {
        T value;
        // Copied, because a number may stand at any address in the stream. bytes() throws first if
        // too little is left.
        std::memcpy(&value, bytes(sizeof(T)).data(), sizeof(T));
        return value;
    }
    // All reading passes through here, so this one comparison keeps every read inside the stream.
    std::string_view bytes(size_t count) {
        if (count > rest_.size()) fail("it is cut off");
        const std::string_view taken = rest_.substr(0, count);
        rest_.remove_prefix(count);
        return taken;
    }
    // The length comes in groups of seven bits, lowest first; a set top bit says that another byte
    // follows. The bytes AC 02 give 0x2C + (2 << 7) = 44 + 256 = 300. A fifth byte must be the
    // last, and 64 bits hold its shift by 28 without overflow.
    std::string_view text() {
        uint64_t length = 0;
        for (int shift = 0;; shift += 7) {
            const uint8_t byte = take<uint8_t>();
            length |= uint64_t(byte & 0x7f) << shift;
            if (byte < 0x80) break;
            if (shift == 28) fail("a text has no sensible length");
        }
        return bytes(length);
    }
    // Bounds the loop of the caller by the bytes that are left, so a made-up number cannot make a
    // vector grow.
    int32_t count() {  // of things that take at least one byte each
        const int32_t number = take<int32_t>();
        if (number < 0 || size_t(number) > rest_.size()) fail("a count is larger than the stream");
        return number;
    }
    // Ids are positive and given once, which leaves 0 free to mean "none". Objects and arrays call
    // this before they read their contents, so a nested record cannot take the same id.
    Entry& add(int32_t id, Record kind) {
        const auto [place, isNew] = entries_.try_emplace(id);
        if (id <= 0 || !isNew) fail(concat("the id ", id, " cannot be given"));
        place->second.kind = kind;
        return place->second;
    }

    /// Reads one record with all that stands in it. Answers its kind; `id_` is what a reference to it would name, and
    /// `nulls_` how many absent values it stands for.
    Record record(int depth) {
        if (depth > kMaxDepth) fail("it is nested too deeply");
        const Record kind = Record(take<uint8_t>());
        // Both are results for the caller, and nested records overwrite them. That is why object()
        // and array() set `id_` again when they are done.
        id_ = 0;
        nulls_ = 0;
        switch (kind) {
            case kLibrary:
                take<int32_t>();
                text();
                break;
            case kString:
                id_ = take<int32_t>();
                add(id_, kString).text = text();
                break;
            case kReference: id_ = take<int32_t>(); break;
            case kNull: nulls_ = 1; break;
            case kNulls256: nulls_ = take<uint8_t>(); break;
            case kNulls: nulls_ = take<int32_t>(); break;
            case kEnd: break;
            case kClassWithMembersAndTypes: defineClass(depth); break;
            case kClassWithId: {
                const int32_t id = take<int32_t>(), type = take<int32_t>();
                // A definition must come before its use, because without the member types the
                // values cannot be read.
                if (!classes_.contains(type)) fail(concat("no class was defined by ", type));
                object(id, type, depth);
                break;
            }
            case kArray: array(depth); break;
            default: fail(concat("record kind ", int(kind), " does not belong in a table"));
        }
        return kind;
    }

    /// The next value that is no primitive: the id of what it is. 0 for absent ones: `nulls_` of them, at most `most`.
    int32_t reference(int32_t most, int depth) {
        Record kind;
        // A library may be announced right before the value that needs it. What it says is not
        // used.
        do kind = record(depth + 1);
        while (kind == kLibrary);
        if (kind == kNull || kind == kNulls256 || kind == kNulls) {
            // A run of 0 or less would keep the loop in array() from advancing, and one above
            // `most` would reach past its end.
            if (nulls_ < 1 || nulls_ > most) fail("a run of absent values has no sensible length");
            return 0;
        }
        // An end record in place of a value has no id and lands here. An object that stands inline
        // has been stored by record() and has left its id, so callers need not tell it from a
        // reference.
        if (id_ <= 0) fail("a value is missing");
        return id_;
    }

    // The stream lists the names of the members first, then their types, then the details that
    // some types need, hence three passes. The definition is also the first object of the class,
    // and its id serves as the id of the class from then on.
    void defineClass(int depth) {
        const int32_t id = take<int32_t>();
        Class type{.name = text(), .members = {}};
        const int32_t members = count();
        for (int32_t i = 0; i < members; ++i) type.members.push_back({text(), kText, kInt32});
        for (Member& member : type.members) member.type = MemberType(take<uint8_t>());
        for (Member& member : type.members) {
            if (member.type == kPrimitive) {
                member.primitive = Primitive(take<uint8_t>());
                // Other primitives are refused even where no field wants them, since their values
                // could not be stepped over.
                if (member.primitive != kBool && member.primitive != kInt32 && member.primitive != kSingle)
                    fail(concat("\"", member.name, "\" is of a kind that tables do not have"));
            } else if (member.type == kClass) {
                text();
                take<int32_t>();
            } else if (member.type != kText)
                fail(concat("\"", member.name, "\" is of a kind that tables do not have"));
        }
        take<int32_t>();  // the library
        // Must be entered before object() runs, which looks the class up.
        if (!classes_.try_emplace(id, std::move(type)).second) fail(concat("the id ", id, " cannot be given"));
        object(id, id, depth);
    }

    // Reads the values in member order. A bool becomes 0 or 1; an int or a float keeps its four
    // raw bytes, which RowFiller turns back into a float.
    void object(int32_t id, int32_t type, int depth) {
        add(id, kClassWithId).type = type;
        const std::vector<Member>& members = classes_.at(type).members;  // stays where it is
        std::vector<Value> values;
        for (const Member& member : members) {
            if (member.type != kPrimitive)
                values.push_back({reference(1, depth)});
            else
                values.push_back({member.primitive == kBool ? int32_t(take<uint8_t>() != 0) : take<int32_t>()});
        }
        entries_.at(id).values = std::move(values);
        id_ = id;
    }

    // Accepts one dimension of class items only. The length does not go through count(), because
    // one short record can stand for many absent rows. With length 5, three references and a run
    // of two, `i` goes 1, 2, 3, 5 and three items are kept.
    void array(int depth) {
        const int32_t id = take<int32_t>();
        const bool single = take<uint8_t>() == 0 && take<int32_t>() == 1;
        const int32_t length = single ? take<int32_t>() : -1;
        if (length < 0 || take<uint8_t>() != kClass) fail("an array is no plain list of objects");
        text();
        take<int32_t>();
        add(id, kArray);
        std::vector<Value> items;
        for (int32_t i = 0; i < length;) {
            const int32_t item = reference(length - i, depth);
            if (item) items.push_back({item});
            i += item ? 1 : nulls_;  // absent rows take no room, however many a run names
        }
        entries_.at(id).values = std::move(items);
        id_ = id;
    }

    std::string_view rest_;
    int32_t root_ = 0, id_ = 0;
    int32_t nulls_ = 0;
    std::unordered_map<int32_t, Entry> entries_;
    std::unordered_map<int32_t, Class> classes_;
};

/// Copies the members of one class in the stream into the fields of the row class that bear the same names.
class RowFiller {
public:
    // `memory` belongs to readTable() and already counts the bare rows; set() adds the texts.
    RowFiller(const Reader& reader, std::string_view table, const TypeInfo& row, size_t& memory)
        : reader_(reader), table_(table), row_(row), memory_(memory) {}

    // Row classes are nested in the table's class: for the table "Food", "Food+Row" passes while
    // "Food" and "FoodRow" do not. A field that the stream lacks is not touched.
    void fill(const Entry& object, void* row) {
        const Class& type = reader_.classOf(object);
        if (!type.name.starts_with(table_) || type.name.substr(table_.size()).find('+') != 0)
            Reader::fail(concat("a ", type.name, " is no row of it"));
        // Matched once per class id, as a table may hold rows of more than one class. The order is
        // that of the members, with null where the row has no such field.
        std::vector<const Field*>& fields = fields_[object.type];
        if (fields.empty())
            for (const Member& member : type.members) fields.push_back(matching(member));
        for (size_t i = 0; i < type.members.size(); ++i)
            if (fields[i]) set(*fields[i], object.values[i], fields[i]->in(row));
    }

private:
    const Field* matching(const Member& member) const {
        const Field* field = row_.field(member.name);
        if (!field) return nullptr;
        const Kind kind = member.type != kPrimitive    ? Kind::Text
                          : member.primitive == kBool  ? Kind::Bool
                          : member.primitive == kInt32 ? Kind::Int
                                                       : Kind::Float;
        // Kinds must agree exactly; an int is not turned into a float. A member that refers to a
        // class has been given Kind::Text above, so it needs the second test.
        if (field->type->kind != kind || member.type == kClass)
            Reader::fail(concat("\"", member.name, "\" is of another kind than the game expects"));
        return field;
    }
    void set(const Field& field, Value value, void* to) {
        switch (field.type->kind) {
            case Kind::Bool: *static_cast<bool*>(to) = value.bits != 0; break;
            case Kind::Int: *static_cast<int*>(to) = value.bits; break;
            case Kind::Float: *static_cast<float*>(to) = std::bit_cast<float>(value.bits); break;
            // Only texts get here, as matching() lets no other kind through. An absent text leaves
            // the field as it is.
            default:
                if (!value.bits) break;
                const std::string_view text = reader_.entry(value.bits, kString).text;
                // Counted for each copy and before it is made, so a text that many rows share
                // counts many times.
                if ((memory_ += text.size()) > kMaxMemory) Reader::fail("its rows are too large");
                *static_cast<std::string*>(to) = text;
        }
    }

    const Reader& reader_;
    const std::string_view table_;
    const TypeInfo& row_;
    size_t& memory_;
    std::unordered_map<int32_t, std::vector<const Field*>> fields_;
};

}

void readTable(std::string_view stream, std::string_view className, void* rows, const FieldType& listType) {
    const Reader reader(stream);
    const Entry& table = reader.root();
    const Class& type = reader.classOf(table);
    if (type.name != className) Reader::fail(concat("it holds a ", type.name, ", not a ", className));
    if (type.members.size() != 1 || type.members[0].name != "data" || type.members[0].type != kClass)
        Reader::fail("its table has no rows");
    // An absent array has the id 0, which no entry can have, so entry() throws.
    const std::vector<Value>& items = reader.entry(table.values[0].bits, kArray).values;
    size_t memory = items.size() * listType.item->size;
    if (memory > kMaxMemory) Reader::fail("its rows are too large");
    // Emptied first, so that fields the stream lacks do not keep what an earlier row held.
    listType.resize(rows, 0);
    listType.resize(rows, items.size());
    RowFiller filler(reader, className, listType.item->record(), memory);
    for (size_t i = 0; i < items.size(); ++i)
        filler.fill(reader.entry(items[i].bits, kClassWithId), listType.at(rows, i));
}

namespace {

class Writer {
public:
    std::string out;

    template <class T>
    void put(T value) {
        out.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    // The counterpart of Reader::text(). The cast keeps the low eight bits: 300 gives AC, then 300
    // >> 7 = 2 gives 02.
    void text(std::string_view value) {
        size_t length = value.size();
        for (; length >= 0x80; length >>= 7) put(uint8_t(length | 0x80));
        put(uint8_t(length));
        out += value;
    }
    void value(const Field& field, const void* from) {
        switch (field.type->kind) {
            case Kind::Bool: put(uint8_t(*static_cast<const bool*>(from))); break;
            case Kind::Int: put(*static_cast<const int*>(from)); break;
            case Kind::Float: put(*static_cast<const float*>(from)); break;
            case Kind::Text: string(*static_cast<const std::string*>(from)); break;
            default: throw DataError(field.name + ": tables hold texts, ints, floats and bools only");
        }
    }
    // The id of the next new text. writeTable() moves it behind the rows before the first value is
    // written.
    int32_t nextId = 1;

private:
    // A text is written in full once and referred to afterwards. With two rows (4 and 5), the
    // first "salt" gets the id 6 and a later "salt" is a reference to 6. An empty one becomes an
    // absent value, which leaves the new row's field empty on reading.
    void string(const std::string& value) {
        if (value.empty()) return put(uint8_t(kNull));
        const auto [known, isNew] = strings_.try_emplace(value, nextId);
        put(uint8_t(isNew ? kString : kReference));
        put(known->second);
        if (!isNew) return;
        ++nextId;
        text(value);
    }
    std::unordered_map<std::string, int32_t> strings_;
};

}

std::string writeTable(const void* rows, const FieldType& listType, std::string_view className,
                       std::string_view rowName) {
    // Rows take the ids from 4 upwards without gaps, so the array can name them before they exist.
    constexpr int32_t kTableId = 1, kLibraryId = 2, kArrayId = 3, kFirstRow = 4;
    const std::string rowClass = concat(className, "+", rowName);
    const std::vector<Field>& fields = listType.item->record().fields;
    const int32_t count = int32_t(listType.count(rows));
    Writer w;
    w.put(uint8_t(kHeader));
    for (const int32_t number : {kTableId, -1, 1, 0}) w.put(number);
    w.put(uint8_t(kLibrary));
    w.put(kLibraryId);
    w.text("CopperLadle");

    w.put(uint8_t(kClassWithMembersAndTypes));
    w.put(kTableId);
    w.text(className);
    w.put(int32_t(1));
    w.text("data");
    w.put(uint8_t(kClass));
    w.text(rowClass + "[]");
    w.put(kLibraryId);
    // Given twice: the first belongs to the type of the member `data`, this one to the table's
    // class.
    w.put(kLibraryId);
    w.put(uint8_t(kReference));
    w.put(kArrayId);

    w.put(uint8_t(kArray));
    w.put(kArrayId);
    w.put(uint8_t(0));
    w.put(int32_t(1));
    w.put(count);
    w.put(uint8_t(kClass));
    w.text(rowClass);
    w.put(kLibraryId);
    // The array holds references only; the rows follow as records of their own.
    for (int32_t i = 0; i < count; ++i) {
        w.put(uint8_t(kReference));
        w.put(kFirstRow + i);
    }

    w.nextId = kFirstRow + count;
    for (int32_t i = 0; i < count; ++i) {
        // The first row carries the class definition, the later ones point to it: the third has
        // the id 6 and the type 4. A table without rows has no row class at all and reads back as
        // empty.
        if (i == 0) {
            w.put(uint8_t(kClassWithMembersAndTypes));
            w.put(kFirstRow);
            w.text(rowClass);
            w.put(int32_t(fields.size()));
            for (const Field& field : fields) w.text(field.name);
            for (const Field& field : fields) w.put(uint8_t(field.type->kind == Kind::Text ? kText : kPrimitive));
            // A kind that tables cannot hold is entered as kSingle here, but value() throws for it
            // in this same row, so no such stream is returned.
            for (const Field& field : fields)
                if (field.type->kind != Kind::Text)
                    w.put(uint8_t(field.type->kind == Kind::Bool  ? kBool
                                  : field.type->kind == Kind::Int ? kInt32
                                                                  : kSingle));
            w.put(kLibraryId);
        } else {
            w.put(uint8_t(kClassWithId));
            w.put(kFirstRow + i);
            w.put(kFirstRow);
        }
        const void* row = listType.at(const_cast<void*>(rows), size_t(i));
        for (const Field& field : fields) w.value(field, field.in(row));
    }
    w.put(uint8_t(kEnd));
    return w.out;
}

}
