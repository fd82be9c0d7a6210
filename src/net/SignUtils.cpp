#include "net/SignUtils.h"

#include "engine/crypto/Digest.h"
#include "net/ServiceConstant.h"

#include <map>

namespace game {

std::string SignUtils::GetMD5(const std::string& data) { return engine::Md5(data); }

std::string SignUtils::GetSign(const ServicePars& pars) {
    std::map<std::string, std::string> sorted;
    for (const auto& [name, value] : pars)
        if (value.Text()) sorted[name] = *value.Text();

    std::string joined;
    for (const auto& [name, value] : sorted) {
        if (!joined.empty()) joined += '&';
        joined += name + '=' + value;
    }
    return GetMD5(GetMD5(joined) + ServiceConstant::Appkey());
}

}   // namespace game
