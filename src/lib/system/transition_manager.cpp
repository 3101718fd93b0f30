/*
 * Pauses most transitions by ending them and later starting others in their place. A record
 * therefore outlives the engine's transition behind it: pause() keeps the object and the remaining
 * options in rest_, and resume() starts from these. The manager passes each call on to the records
 * in its list.
 */
#include "lib/system/transition_manager.h"

#include <utility>

#include "engine/display/object.h"
#include "engine/time/clock.h"

namespace ruxi {

// --- One transition

void TransitionRecord::start(const Ref<DisplayObject>& object, TransitionOptions params) {
    timeStarted_ = engineTime();
    transition_ = transitions().add(object, std::move(params));
}

void TransitionRecord::cancel() {
    // Without this, a paused record would start again at the next resume().
    rest_.reset();
    transition_->cancel();
}

void TransitionRecord::pause() {
    if (transition_->isOver()) return;
    const TransitionOptions& params = transition_->options();
    // Started again, these would go too far or lose their beat.
    if (params.delta || params.kind == TransitionKind::blink) return transition_->pause();
    // Filled before the cancel below: it copies the options out of the transition, and keeps
    // isOver() false so that add() does not sweep the record out.
    rest_ = Rest{transition_->object(), params};
    // start() sets timeStarted_ anew at each resume, so only the time since then comes off: 300
    // started at 1000 and paused at 1100 leaves 200.
    rest_->params.time -= engineTime() - timeStarted_;
    transition_->cancel();
}

void TransitionRecord::resume() {
    transition_->resume();
    if (!rest_) return;
    Rest rest = std::move(*rest_);
    // Emptied before start(), so that isOver() and object() go by the new transition.
    rest_.reset();
    start(rest.object, std::move(rest.params));
}

// --- All of one owner

Ref<TransitionRecord> TransitionManager::add(const Ref<DisplayObject>& object, TransitionOptions params) {
    std::erase_if(records_, [](const Ref<TransitionRecord>& record) { return record->isOver(); });
    const Ref<TransitionRecord> record = new TransitionRecord(object, std::move(params));
    records_.push_back(record);
    return record;
}

// Copies of the list: what a cancelled callback held may go with it and come back here.
void TransitionManager::cancel(const DisplayObject* object) {
    // Paused records are found too, as object() then answers from rest_. A null object matches
    // nothing.
    for (const Ref<TransitionRecord>& record : std::vector(records_))
        if (object && record->object() == object) record->cancel();
}

void TransitionManager::cancelAll() {
    for (const Ref<TransitionRecord>& record : std::exchange(records_, {})) record->cancel();
}

void TransitionManager::pauseAll() {
    for (const Ref<TransitionRecord>& record : std::vector(records_)) record->pause();
}

void TransitionManager::resumeAll() {
    for (const Ref<TransitionRecord>& record : std::vector(records_)) record->resume();
}

}  // namespace ruxi
