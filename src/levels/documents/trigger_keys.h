#pragma once

#include <string_view>

// The content tool checks its sources against this table too, so the header includes nothing of ours.

namespace ruxi::levels {

// The keys under which a node of the class "Default" holds orders.
inline constexpr std::string_view triggerKeys[] = {"onCollidedWith",
                                                   "onRoleCollied",
                                                   "onRoleCollied1",
                                                   "onLoad",
                                                   "onRepeatableCollided",
                                                   "onRepeatableCollided1",
                                                   "onTouch",
                                                   "onCamera",
                                                   "onButtonPress",
                                                   "onButtonRelease",
                                                   "onPlayerTrigger",
                                                   "onCollidedWithEnded",
                                                   "onRptCollidedWith",
                                                   "onRptCollidedWithEnded",
                                                   "onCounter",
                                                   "onRptCounter",
                                                   "onReCarEnd",
                                                   "onCarEnd",
                                                   "onReCarEnd1",
                                                   "onCarEnd1"};

}  // namespace ruxi::levels
