#include "connection/AsyncGameExecutor.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <utility>

#include <wx/app.h>

#include "connection/GameConnection.h"
#include "connection/ScriptQueries.h"

namespace {

// How long the destructor lets a request under way come to its end.
constexpr std::chrono::milliseconds patienceAtEnd{300};

const std::string requestCancelled = "The request was cancelled";

} // namespace

// Completions stay in here until they are called, so that what they hold dies on the user-interface thread.
struct AsyncGameExecutor::Shared : std::enable_shared_from_this<Shared> {
    struct Job {
        std::string script;
        Completion callback;
        EngineRecord engine;
        unsigned generation;
    };
    struct Answer {
        Completion callback;
        unsigned generation;
        bool answered;
        std::string reply;
        int resultCode;
        std::string failureReason;
    };

    std::mutex lock; // guards all that follows
    std::condition_variable_any wakeUp;
    std::deque<Job> waiting;
    std::optional<Job> running;
    std::deque<Answer> answers;
    unsigned generation = 0; // advanced by each game switch, which cancels all older requests
    bool workerEnded = false;
    std::condition_variable_any workerEnd;

    std::string failureReason; // of the completion that runs; the user-interface thread's own

    // Called with the lock held.
    void Deliver(Job job, bool answered, const std::string& reply, int resultCode,
                 const std::string& reason) {
        answers.push_back({std::move(job.callback), job.generation, answered, reply, resultCode, reason});
        if (wxTheApp) wxTheApp->CallAfter([shared = shared_from_this()] { shared->CallNextCompletion(); });
    }

    // Called with the lock held.
    void FailAllOf(unsigned failed, const std::string& reason) {
        while (!waiting.empty() && waiting.front().generation == failed) {
            Deliver(std::move(waiting.front()), false, "", 0, reason);
            waiting.pop_front();
        }
    }

    void CallNextCompletion() {
        std::unique_lock hold(lock);
        Answer answer = std::move(answers.front());
        answers.pop_front();
        const bool isCancelled = answer.generation != generation;
        hold.unlock();
        if (!answer.callback) return;
        if (isCancelled) answer = {std::move(answer.callback), 0, false, "", -1, requestCancelled};
        // A completion that shows a dialog lets others run meanwhile.
        failureReason.swap(answer.failureReason);
        answer.callback(answer.answered, answer.reply, answer.resultCode);
        failureReason.swap(answer.failureReason);
    }
};

AsyncGameExecutor::AsyncGameExecutor() : shared(std::make_shared<Shared>()), worker(WorkerFunc, shared) {}

AsyncGameExecutor::~AsyncGameExecutor() {
    std::deque<Shared::Job> dropped; // destroyed without the lock
    std::unique_lock hold(shared->lock);
    ++shared->generation;
    dropped.swap(shared->waiting);
    if (shared->running)
        shared->Deliver(*std::exchange(shared->running, std::nullopt), false, "", -1, requestCancelled);
    hold.unlock();

    worker.request_stop();
    hold.lock();
    const bool ended =
        shared->workerEnd.wait_for(hold, patienceAtEnd, [this] { return shared->workerEnded; });
    hold.unlock();
    // An engine that stalls holds the worker until the time-out of its request. It then ends by itself.
    if (!ended) worker.detach();
}

void AsyncGameExecutor::Post(const std::string& script, Completion callback) {
    const std::lock_guard hold(shared->lock);
    shared->waiting.push_back({script, std::move(callback), target, shared->generation});
    shared->wakeUp.notify_one();
}

void AsyncGameExecutor::ConfigureForGame(const EngineRecord& engine) {
    target = engine;
    const std::lock_guard hold(shared->lock);
    ++shared->generation;
    for (auto& job : shared->waiting)
        shared->Deliver(std::move(job), false, "", -1, requestCancelled);
    shared->waiting.clear();
}

void AsyncGameExecutor::Disconnect() {
    ConfigureForGame({});
}

const std::string& AsyncGameExecutor::FailureReason() const {
    return shared->failureReason;
}

void AsyncGameExecutor::WorkerFunc(std::stop_token stop, std::shared_ptr<Shared> shared) {
    GameConnection connection;
    unsigned connectedFor = 0; // the generation of requests that the connection was made for

    std::unique_lock hold(shared->lock);
    while (shared->wakeUp.wait(hold, stop, [&] { return !shared->waiting.empty(); }) &&
           !stop.stop_requested()) {
        shared->running = std::move(shared->waiting.front());
        shared->waiting.pop_front();
        const std::string script = shared->running->script;
        const EngineRecord engine = shared->running->engine;
        const unsigned generation = shared->running->generation;
        hold.unlock();

        // After a game switch the user may have chosen another copy of the same game.
        const bool isReached =
            (generation == connectedFor && connection.IsOpen()) || connection.Connect(engine);
        connectedFor = generation;
        std::string reply;
        int resultCode = 0;
        const bool answered = connection.Execute(script, reply, resultCode);
        if (!answered) resultCode = 0; // -1 is for cancelled requests
        const std::string reason = answered ? std::string() : connection.FailureReason();

        hold.lock();
        // The destructor may have taken the request away.
        if (shared->running)
            shared->Deliver(*std::exchange(shared->running, std::nullopt), answered, reply, resultCode,
                            reason);
        // Those that came meanwhile would each look for the same game in vain.
        if (!isReached) shared->FailAllOf(generation, reason);
    }
    hold.unlock();
    connection.Disconnect();
    hold.lock();
    shared->workerEnded = true;
    shared->workerEnd.notify_all();
}

void AsyncGameExecutor::GetScriptAsync(int family, int genus, int species, int event,
                                       std::function<void(bool, std::string)> callback) {
    const auto finish = [callback, game = target.version](bool answered, const std::string& reply,
                                                          int resultCode) {
        if (!callback) return;
        std::vector<std::string> sources;
        const bool found = answered && resultCode == 0 && ParseCountedStrings(game, reply, 1, sources);
        callback(found, found ? sources.front() : std::string());
    };
    Post(BuildGetScriptQuery(target.version, family, genus, species, event), finish);
}

void AsyncGameExecutor::GetEventsAsync(int family, int genus, int species,
                                       std::function<void(bool, std::vector<int>)> callback) {
    PostListQuery(BuildListQuery(target.version, {family, genus, species}), std::move(callback));
}

void AsyncGameExecutor::GetSpeciesAsync(int family, int genus,
                                        std::function<void(bool, std::vector<int>)> callback) {
    PostListQuery(BuildListQuery(target.version, {family, genus}), std::move(callback));
}

void AsyncGameExecutor::PostListQuery(const std::string& query,
                                      std::function<void(bool, std::vector<int>)> callback) {
    Post(query, [callback = std::move(callback), game = target.version](bool answered,
                                                                        const std::string& reply, int) {
        if (!callback) return;
        callback(answered, answered ? ParseSortedIntegers(PlainReply(game, reply)) : std::vector<int>());
    });
}
