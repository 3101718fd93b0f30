/*
 * Keeps one of several tabs selected and tells the callbacks when that changes. Touches and
 * program calls both end in select(), which stores the new state before it calls anyone, so a
 * callback that asks for the current tab gets the new one.
 */
#include "lib/ui/component/tab_control.h"

#include "engine/base/error.h"
#include "engine/display/group.h"

namespace ruxi::component {

TapControl::TapControl(DisplayObject& target, TapControlOptions options)
    : Behaviour(target), options_(std::move(options)) {
    const Ref<Group> group = Ref(&target).as<Group>();
    // The children are copied once, so ones added later are not tabs.
    if (options_.tabs.empty() && group) options_.tabs = group->children();
    if (options_.tabs.empty()) throw ProgramError("a tab control needs tabs");
    const Ref<DisplayObject> first = options_.currentTab ? options_.currentTab : options_.tabs.front();
    select(first, true);
    previousTab_ = first;
}

void TapControl::enable() {
    for (const Ref<DisplayObject>& tab : options_.tabs) listenTo(*tab);
}

void TapControl::disable() {
    for (const Ref<DisplayObject>& tab : options_.tabs) ignore(*tab);
}

bool TapControl::touch(TouchEvent& event) {
    // The selected tab takes its touches in every phase, without a new event.
    if (event.target == currentTab_) return true;
    return event.phase == options_.triggerPhase && select(event.target, false);
}

bool TapControl::select(const Ref<DisplayObject>& tab, bool isFake) {
    if (tab == currentTab_) return true;
    previousTab_ = std::exchange(currentTab_, tab);
    const TabEvent event{tab, previousTab_, isFake};
    // Without a handler the tab is selected all the same, but the touch isn't taken.
    const bool isTaken = options_.onTriggered && options_.onTriggered(event);
    for (const Ref<DisplayObject>& other : options_.tabs)
        if (other != tab) options_.otherTabsCall({other, event.previous, isFake});
    return isTaken;
}

}  // namespace ruxi::component
