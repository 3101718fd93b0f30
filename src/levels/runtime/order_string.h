#pragma once

#include "lib/game/values.h"

// The grammar of "name,key=value,key={a,b;c};name". Balanced braces protect what is in them.

namespace ruxi::levels {

struct Order {
    std::string name;
    Values items;  // all are texts
};

// The orders of an order string, empty ones too. A last ";" adds none.
std::vector<std::string_view> splitOrders(std::string_view orders);

// An item is cut at its last "=", and ignored without one. A value that holds a group is that group, with
// its braces.
Order readOrder(std::string_view order);

// Takes the items such as "from=left;" out of a trigger's order string, and returns the value of the first.
// Only those count that stand in the place of an order and are closed by ";".
std::optional<std::string> takeControlItem(std::string& orders, std::string_view key);

}  // namespace ruxi::levels
