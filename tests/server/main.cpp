#include <csignal>
#include <iostream>
#include <string_view>

#include "server/stand_in.h"

int main(int count, char** arguments) {
    if (count != 2 || std::string_view(arguments[1]).starts_with('-')) {
        std::cerr << "ruxi-stand-in FOLDER\n  keeps shared drawings there, and writes a settings.json for "
                     "the app\n";
        return 2;
    }
    // Blocked before the server's threads begin, so that the signal comes here.
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    const ruxi::stand_in::Server server(arguments[1]);
    std::cout << "listening at " << server.address() << "; start the app with --settings "
              << server.writeSettings() << std::endl;
    int signal = 0;
    // Returning from main runs the destructor of server, which stops its listener and joins it; an
    // unblocked signal would end the process without that.
    sigwait(&endings, &signal);
}
