/*
 * Rethrows the exception being handled to find out its type; with none being handled, the bare
 * throw would end the program.
 */
#include "engine/core/Errors.h"

#include "engine/core/Log.h"
#include "engine/core/task/Cancel.h"

#include <exception>

namespace engine {

void LogCurrentError(std::string_view place) {
    try {
        throw;
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        Log(LogLevel::Exception, "error in ", place, ": ", error.what());
    } catch (...) {
        Log(LogLevel::Exception, "error in ", place);
    }
}

}   // namespace engine
