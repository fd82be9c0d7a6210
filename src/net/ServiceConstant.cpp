/*
 * Holds the address and keys of one game server for the run, read from the build settings when the
 * environment is set. SetEnvironment must come before the first request, and a later call also
 * replaces an address given to SetHost.
 */
#include "net/ServiceConstant.h"

#include "engine/core/PerRun.h"
#include "framework/settings/BuildSettings.h"

namespace game {
namespace {

struct Peer {
    APIEnvironment Environment = APIEnvironment::QA;
    std::string Host, Appkey, DataKey;
};
engine::PerRun<Peer> peer;

}   // namespace

APIEnvironment ServiceConstant::CurrentEnvironment() { return peer->Environment; }

void ServiceConstant::SetEnvironment(APIEnvironment environment) {
    const BuildSettings settings = BuildSettings::OfThisBuild();
    // Anything but Release reads the "_QA" settings.
    const std::string ending = environment == APIEnvironment::Release ? "_RELEASE" : "_QA";
    peer->Environment = environment;
    peer->Host = settings.Get("R7_HOST" + ending);
    // Cuts all slashes at the end. For an empty or all-slash text find_last_not_of gives npos,
    // npos + 1 is 0, and the host becomes empty.
    peer->Host.erase(peer->Host.find_last_not_of('/') + 1);   // paths begin with one
    peer->Appkey = settings.Get("R7_APP_KEY" + ending);
    peer->DataKey = settings.Get("R7_DATA_KEY" + ending);
}

const std::string& ServiceConstant::Host() { return peer->Host; }
// Stores the address as it is, so it must come without a "/" at the end.
void ServiceConstant::SetHost(std::string address) { peer->Host = std::move(address); }
const std::string& ServiceConstant::Appkey() { return peer->Appkey; }
const std::string& ServiceConstant::DataKey() { return peer->DataKey; }

}   // namespace game
