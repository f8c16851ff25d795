/*
 * Threads links owned by the caller into a doubly linked list for the order and, once there are
 * more than eight, into hash buckets chained through the same links.
 */
#include "engine/core/ordered_map.h"

namespace engine::detail {

void MapIndex::swap(MapIndex& other) noexcept {
    std::swap(first, other.first);
    std::swap(last, other.last);
    std::swap(count, other.count);
    buckets_.swap(other.buckets_);
}

void MapIndex::append(MapLink& link) {
    link.previous = last;
    (last ? last->next : first) = &link;
    last = &link;
    ++count;
    constexpr size_t kWalked = 8;
    // The ninth entry builds the first table, 9 * 2 | 1 = 19 buckets. rehash() walks the list,
    // which already holds the new link, so nothing remains to be chained here.
    if (count > std::max(kWalked, buckets_.size())) return rehash(count * 2);
    if (buckets_.empty()) return;
    MapLink*& bucket = buckets_[link.hash % buckets_.size()];
    link.chain = std::exchange(bucket, &link);
}

void MapIndex::remove(MapLink& link) {
    (link.previous ? link.previous->next : first) = link.next;
    (link.next ? link.next->previous : last) = link.previous;
    --count;
    if (buckets_.empty()) return;
    MapLink** at = &buckets_[link.hash % buckets_.size()];
    while (*at != &link) at = &(*at)->chain;
    *at = link.chain;
}

void MapIndex::forget() {
    first = last = nullptr;
    count = 0;
    buckets_.clear();
}

void MapIndex::rehash(size_t buckets) {
    buckets_.assign(buckets | 1, nullptr);
    // Overwrites each chain, so stale ones need no clearing.
    for (MapLink* at = first; at; at = at->next) {
        MapLink*& bucket = buckets_[at->hash % buckets_.size()];
        at->chain = std::exchange(bucket, at);
    }
}

}
