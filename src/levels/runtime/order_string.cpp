/*
 * Cuts order strings at separators that lie outside balanced braces. Each reading starts in
 * split(), which asks groupsIn() for the groups and jumps over them. The pieces are views into the
 * caller's text, which must outlive them; names, items and control values are copied.
 */
#include "levels/runtime/order_string.h"

namespace ruxi::levels {

namespace {

struct Span {
    std::size_t first, last;
};

// The outermost balanced groups, from the left. A brace without a partner is an ordinary character.
std::vector<Span> groupsIn(std::string_view text) {
    std::vector<Span> groups;
    std::vector<std::size_t> open;
    for (std::size_t at = text.find('{'); at < text.size(); ++at) {
        if (text[at] == '{') open.push_back(at);
        // A closing brace pairs with the latest open one, and groups found inside that pair give
        // way to it. In "{a{b}c}" the span 2 to 4 is found first, then replaced by 0 to 6.
        if (text[at] != '}' || open.empty()) continue;
        while (!groups.empty() && groups.back().first > open.back()) groups.pop_back();
        groups.push_back({open.back(), at});
        open.pop_back();
    }
    return groups;
}

// Always one piece more than there are separators outside groups.
std::vector<std::string_view> split(std::string_view text, char separator) {
    const std::vector<Span> groups = groupsIn(text);
    auto group = groups.begin();
    std::vector<std::string_view> pieces;
    std::size_t start = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (group != groups.end() && at == group->first) {
            at = (group++)->last;
        } else if (text[at] == separator) {
            pieces.push_back(text.substr(start, at - start));
            start = at + 1;
        }
    }
    pieces.push_back(text.substr(start));
    return pieces;
}

// Text around the first group is dropped: "x{a}y" gives "{a}".
std::string_view groupOrWhole(std::string_view value) {
    const std::vector<Span> groups = groupsIn(value);
    return groups.empty() ? value : value.substr(groups[0].first, groups[0].last - groups[0].first + 1);
}

}  // namespace

std::vector<std::string_view> splitOrders(std::string_view orders) {
    std::vector<std::string_view> pieces = split(orders, ';');
    // There is at least one piece, so back() exists. "a;;" gives "a" and one empty order, and an
    // empty string gives none.
    if (pieces.back().empty()) pieces.pop_back();
    return pieces;
}

Order readOrder(std::string_view order) {
    const std::vector<std::string_view> pieces = split(order, ',');
    Order read{std::string(pieces.front()), {}};
    for (std::size_t index = 1; index < pieces.size(); ++index) {
        // For "a=b=3" the value is "3" and the key "a=b".
        const std::string_view item = pieces[index], value = split(item, '=').back();
        if (value.size() == item.size()) continue;
        read.items.set(item.substr(0, item.size() - value.size() - 1), std::string(groupOrWhole(value)));
    }
    return read;
}

std::optional<std::string> takeControlItem(std::string& orders, std::string_view key) {
    const std::string prefix = std::string(key) + '=';
    const std::vector<std::string_view> pieces = split(orders, ';');
    std::optional<std::string> value;
    std::string rest;
    // The last piece has no closing ";" and stays as it is. With the key "from", "a;from=left;b"
    // becomes "a;b".
    for (std::size_t index = 0; index + 1 < pieces.size(); ++index) {
        if (!pieces[index].starts_with(prefix))
            rest.append(pieces[index]).push_back(';');
        else if (!value)
            value = pieces[index].substr(prefix.size());
    }
    // The pieces point into `orders`, so it is overwritten only after the last of them has been
    // copied.
    orders = rest.append(pieces.back());
    return value;
}

}  // namespace ruxi::levels
