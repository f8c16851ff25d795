#pragma once
#include <initializer_list>

#include "game/config/tables/all.h"
#include "game/prelude.h"

namespace TAMSOR {
struct ConfigConstants {
    /// Name of a variant that every look-up asks before the player's language; "" for none.
    static inline engine::Static<std::string> customKey;
};
}

namespace zr {

namespace detail {
/// A table's name as a template argument. It names the packaged resource and the class inside its stream.
template <size_t N>
struct TableName {
    char text[N]{};
    consteval TableName(const char (&name)[N]) { std::copy_n(name, N, text); }
    constexpr operator std::string_view() const { return {text, N - 1}; }
};

std::string_view languageKey();  // "german": the variant of the player's language
/// Reads the rows of a packaged table. False when that cannot be done, with the reason in the log, and when the file
/// still holds what `seen` stands for.
bool readRows(const std::string& path, std::string_view className, void* rows, const engine::FieldType& listType,
              size_t& seen);
std::string joinKey(std::initializer_list<std::string_view> parts);
bool beginsWith(std::string_view rowKey, std::string_view parts);  // whole parts only: 10 begins 10:2, not 101:2
}

/// The read-only rows of one design table, loaded on first use and kept for the whole run, so a plain pointer to a row
/// stays good. A row's key is one value or several parts joined by ":".
///
///     if (const auto* row = LocaleTemplateByte::Tem({key})) label->setText(row->text);
///     for (const auto* row : MapCommonConfigTemplateByte::Lis({"island1"})) …
///
/// Languages are variants of a table: other rows under the same keys. Only the text table has any.
template <class RowType, detail::TableName name>
class Table : public engine::Tracked {
public:
    using Row = RowType;
    using Rows = engine::OrderedMap<std::string, const Row*>;
    using Variants = engine::OrderedMap<std::string, Rows>;
    static constexpr std::string_view kName = name;

    std::vector<Row> data;  ///< all rows in file order

    /// The shared table; none while its file cannot be read, and each use then tries again.
    static Ref<Table> Instance() {
        if (!state_->instance) Reload(engine::concat("Config/", kName));
        return state_->instance;
    }

    /// Loads a file. The first one becomes the shared table; with a `key` its rows are also the variant of that name.
    static void Reload(const std::string& path, const std::string& key = "") {
        auto table = std::make_unique<Table>();
        if (!detail::readRows(path, kName, &table->data, engine::fieldType<std::vector<Row>>(), state_->seen[key]))
            return;
        Table& loaded = *state_->loaded.emplace_back(std::move(table));  // for good: its rows may be held anywhere
        if (!state_->instance) state_->instance = &loaded;
        if (!key.empty()) state_->instance->msData().set(key, byKey(loaded.data));
    }

    /// The row with exactly this key, or none. Languages that lack it show the English one.
    static const Row* Tem(std::initializer_list<std::string_view> keys) {
        const Ref<Table> table = Instance();
        if (!table || keys.size() == 0) return nullptr;
        const std::string joined = keys.size() > 1 ? detail::joinKey(keys) : "";
        const std::string_view key = keys.size() > 1 ? std::string_view(joined) : *keys.begin();
        for (const std::string_view variant : {std::string_view(*TAMSOR::ConfigConstants::customKey),
                                               detail::languageKey(), std::string_view("english")})
            if (const Rows* rows = variant.empty() ? nullptr : table->msData().find(variant))
                if (const Row* const* row = rows->find(key)) return *row;
        return nullptr;
    }

    /// All rows whose key begins with these parts, in file order; without parts every row. One variant decides alone.
    static std::vector<const Row*> Lis(std::initializer_list<std::string_view> keys = {}) {
        std::vector<const Row*> found;
        const Ref<Table> table = Instance();
        if (!table) return found;
        const std::string parts = detail::joinKey(keys);
        for (const auto& [key, row] : table->variant())
            if (keys.size() == 0 || detail::beginsWith(key, parts)) found.push_back(row);
        return found;
    }

    /// Every variant by name, for callers that choose it themselves.
    static const Variants& Dic() {
        static const Variants none;
        const Ref<Table> table = Instance();
        return table ? table->msData() : none;
    }

private:
    struct State {
        std::vector<std::unique_ptr<Table>> loaded;
        Ref<Table> instance;
        std::unordered_map<std::string, size_t> seen;  ///< the content of each variant: pages load their texts anew
    };

    static Rows byKey(const std::vector<Row>& rows) {
        Rows all;
        for (const Row& row : rows) all.set(row.key, &row);
        return all;
    }
    Variants& msData() {
        if (variants_.empty()) variants_.set("english", byKey(data));
        return variants_;
    }
    const Rows& variant() {
        const std::string& custom = *TAMSOR::ConfigConstants::customKey;
        if (const Rows* rows = custom.empty() ? nullptr : msData().find(custom)) return *rows;
        if (const Rows* rows = msData().find(detail::languageKey())) return *rows;
        return *msData().find("english");
    }

    Variants variants_;
    static inline engine::Static<State> state_;
};

/// Calls `use` with every row. One whose ids or numbers cannot be read is logged and left out; the others go on.
template <class T, class F>
void forEachRow(F use) {
    for (const typename T::Row* row : T::Lis()) {
        try {
            use(*row);
        } catch (const std::runtime_error& error) { engine::logError(T::kName, " ", row->key, ": ", error.what()); }
    }
}

/// "[a,b,c]" → a, b, c. Without both brackets, or with nothing between them, there are none. Entries keep their blanks.
std::vector<std::string> bracketList(const std::string& text);

/// The whole number that a text column holds; 0 for an empty one, ParseError for anything else.
int intOf(std::string_view text);

namespace detail {
template <class From, class To>
void takeColumn(const From& column, To& member) {
    if constexpr (std::is_same_v<To, std::vector<std::string>>)
        member = bracketList(column);
    else if constexpr (std::is_integral_v<To> && std::is_same_v<From, std::string>)
        member = intOf(column);
    else if constexpr (std::is_scalar_v<To> || std::is_same_v<To, std::string>)
        member = To(column);
}
}

/// The field list of a row that becomes a typed record. `row.fill(record)` copies each column into the record's member
/// of the same name, if there is one: "[a,b]" becomes a list of texts, a text a whole number, a number a bool or an
/// enumeration. A member of any other class is left to the record.
#define COLUMNS(...)                                  \
    FIELDS(__VA_ARGS__)                               \
    template <class Record>                           \
    void fill(Record& record) const {                 \
        ENGINE_EACH(TAKE_COLUMN, record, __VA_ARGS__) \
    }
#define TAKE_COLUMN(record, column) \
    if constexpr (requires { record.column; }) zr::detail::takeColumn(column, record.column);

/// Names a table and its rows; `atLaunch(5)` behind them has the launch load it as the fifth. The .cpp beside the header
/// compiles its code and enters it in `allTables`.
#ifndef COMPILES_TABLES
#define GAME_TABLE(Name, Row, ...)  \
    using Name = Table<Row, #Name>; \
    extern template class Table<Row, #Name>;
#else
#define GAME_TABLE(Name, Row, ...)    \
    using Name = Table<Row, #Name>;   \
    template class Table<Row, #Name>; \
    static const detail::TableEntry<Name> enter##Name{__VA_ARGS__};

namespace detail {
template <class T>
struct TableEntry {
    explicit TableEntry(int launchPlace = 0) {
        enterTable({T::kName, &engine::fieldType<std::vector<typename T::Row>>(),
                    []() -> const void* {
                        const Ref<T> table = T::Instance();
                        return table ? &table->data : nullptr;
                    },
                    launchPlace});
    }
};
}
#endif

}
