#pragma once

#include <memory>
#include <vector>

#include "engine/display/group.h"
#include "services/server/listing.h"
#include "services/server/requests.h"

namespace ruxi::services {

constexpr std::size_t mostFileBytes = 32 << 20;  // of a served file that is no JSON

struct OnFailure {
    Callback<> onError;    // after any failure
    OnOutcome onErrorTip;  // when given, in place of the failure popup
};

// The requests of one screen. Each shows a spinner while it runs, and the failure popup when
// it fails. After cancelAll(), and once the object is gone, no earlier request calls back or
// shows anything: callbacks may capture the `this` of the screen.
class NetworkModule {
  public:
    explicit NetworkModule(AnswerRule rule = AnswerRule::strict) : rule_(rule) {}
    NetworkModule(const NetworkModule&) = delete;
    ~NetworkModule();

    // Where the spinners of the following requests go.
    void setLoadingParams(Group& parent, Vec2 place);

    void request(HttpRequest request, OnOutcome onOk, OnFailure onFailure = {});
    void networkTest(Callback<> onOk, Callback<> onError);

    // An answer that is no list is a failure.
    void requestNewest(Callback<const Listing&> onList, Callback<> onError = {});
    void requestBest(Callback<const Listing&> onList, Callback<> onError = {});

    // Brings a file into the temporary folder, under its path. One that is there already is not
    // fetched again, and `onDone` comes at once. A base address other than the server's "app/"
    // is the file's whole address. An unsafe path, an empty file and an overlong one are failures.
    void requestThumb(const std::string& base, const std::string& path, Callback<> onDone,
                      OnFailure onFailure = {});
    // Whether the file host has a file.
    void checkUrl(const std::string& base, const std::string& path, Callback<> onOk,
                  OnFailure onFailure = {});
    // The "data.json" of a shared drawing, as it is served.
    void peekJson(const OnlineItem& item, OnOutcome onOk, Callback<> onError = {});

    // Sends a file after a challenge. cancelAll() stops the challenge, but an upload that has begun
    // runs to its end, and `listener` hears of it whatever became of this object.
    void uploadBinaryFile(const std::string& url, const FileName& file, OnOutcome listener,
                          HttpHeaders extras = {});

    void cancelAll();

  protected:
    // Shows a spinner, and returns what ends it: call it with the outcome of the work.
    OnOutcome listen(OnOutcome onOk, OnFailure onFailure);

    void tell(const Outcome& failure, const OnFailure& onFailure);

    // A callback that does nothing after cancelAll().
    template <class F>
    auto unlessCancelled(F callback) {
        return [round = std::weak_ptr(round_), callback = std::move(callback)](auto&&... args) {
            if (!round.expired()) callback(args...);
        };
    }

  private:
    Ref<DisplayObject> networkLoading();
    void send(HttpRequest request, std::function<void(Outcome)> listener);
    void requestList(const std::string& url, Callback<const Listing&> onList, Callback<> onError);

    AnswerRule rule_;
    std::shared_ptr<bool> round_ = std::make_shared<bool>();  // replaced by cancelAll()
    std::vector<HttpHandle> handles_;
    Ref<Group> loadingParent_ = &stage();
    Vec2 loadingPlace_;
    std::vector<Ref<DisplayObject>> loadingSprites_;
    Ref<DisplayObject> popup_;
};

}  // namespace ruxi::services
