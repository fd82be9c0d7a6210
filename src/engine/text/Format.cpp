/*
 * Fills numbered arguments into a text. AppendAll copies the plain stretches and hands the inside
 * of each pair of braces to AppendHole, which looks up the argument and turns what follows the
 * colon into a NumberForm. Numbers with a form become a Decimal, which is moved, rounded and
 * written digit by digit, so that rounding works on the decimal digits and not on binary
 * fractions. A false result at any step travels up to Format, which then drops the partial output.
 */
#include "engine/text/Format.h"

#include "engine/core/Log.h"
#include "engine/text/Parse.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

namespace engine {
namespace {

// How a number is written: {0:D2}, {0:0.##} and so on.
struct NumberForm {
    int wholeDigits = 1;   // at least
    int decimals = 0;      // always written
    int maxDecimals = 0;
    bool percent = false;
};

std::optional<NumberForm> ReadLetterForm(char letter, std::string_view digits) {
    // Without digits the count stays empty and each letter uses its own default: 1 digit for D, 2
    // decimals for F and P. A count that is not a number from 0 to 99 makes the form malformed.
    const std::optional<int> count = digits.empty() ? std::nullopt : ParseInt(digits);
    if (!digits.empty() && (!count || *count < 0 || *count > 99)) return {};
    switch (letter) {
        case 'D':
            return NumberForm{.wholeDigits = count.value_or(1)};
        case 'F':
            return NumberForm{.decimals = count.value_or(2), .maxDecimals = count.value_or(2)};
        case 'P':
            return NumberForm{.decimals = count.value_or(2), .maxDecimals = count.value_or(2), .percent = true};
        default:
            return {};
    }
}

// A picture of the number: 0 is a digit that is always written, # one that is written when it counts.
std::optional<NumberForm> ReadPictureForm(std::string_view picture) {
    const size_t point = std::min(picture.find('.'), picture.size());
    const std::string_view whole = picture.substr(0, point);
    const std::string_view decimals = picture.substr(std::min(point + 1, picture.size()));
    const size_t firstZero = std::min(whole.find('0'), whole.size());
    const size_t firstHash = std::min(decimals.find('#'), decimals.size());
    const bool sound = whole.substr(0, firstZero).find_first_not_of('#') == std::string_view::npos &&
                       whole.substr(firstZero).find_first_not_of('0') == std::string_view::npos &&
                       decimals.substr(0, firstHash).find_first_not_of('0') == std::string_view::npos &&
                       decimals.substr(firstHash).find_first_not_of('#') == std::string_view::npos;
    if (!sound || picture.empty()) return {};
    return NumberForm{int(whole.size() - firstZero), int(firstHash), int(decimals.size())};
}

std::optional<NumberForm> ReadForm(std::string_view form) {
    if (!form.empty() && form.front() >= 'A' && form.front() <= 'Z') return ReadLetterForm(form[0], form.substr(1));
    return ReadPictureForm(form);
}

// A number as its decimal digits: 0.05 is the digit 5 with -1 digits before the point.
struct Decimal {
    bool negative = false;
    std::string digits;
    // May be negative, or larger than the digits there are: 1e20 as a double is the digit 1 with
    // 21 before the point. DigitAt supplies the zeros on both sides.
    int whole = 0;   // the number of digits before the point

    explicit Decimal(int64_t value) : digits(std::to_string(value)) {
        TakeSign();
        whole = int(digits.size());
    }

    // Uses the shortest digits that give back the same number of the same type, so a float is not
    // widened to a double first. 0.05 is written as "5e-02", which makes whole 1 - 2 = -1. The
    // value must be finite, since other texts have no exponent to find; AppendFormed sees to that.
    template <std::floating_point Number>
    explicit Decimal(Number value) {
        std::array<char, 32> text;
        const char* end = std::to_chars(text.begin(), text.end(), value, std::chars_format::scientific).ptr;
        const char* exponent = std::find(text.cbegin(), end, 'e');
        digits.assign(text.cbegin(), exponent);
        TakeSign();
        std::erase(digits, '.');
        whole = 1 + ParseInt({exponent + 1, end}).value_or(0);
    }

    void TakeSign() {
        negative = digits.starts_with('-');
        if (negative) digits.erase(0, 1);
    }

    // Cuts after the given decimals and drops zeros at the end. 2.675 to 2 decimals keeps 3 of the
    // digits 2675; the next one is 5, so 267 becomes 268. If kept is 0, the first digit alone
    // decides: 0.5 to 0 decimals becomes 1. If it is negative, the number is too small and becomes
    // zero.
    void RoundTo(int decimals) {
        const int kept = whole + decimals;
        if (kept < int(digits.size())) {
            const bool up = kept >= 0 && digits[size_t(kept)] >= '5';
            digits.resize(size_t(std::max(kept, 0)));
            if (up) RoundUp();
        }
        while (digits.ends_with('0')) digits.pop_back();
        // Zero has no digits and no whole part; the form alone decides how many zeros are written
        // for it.
        if (digits.empty()) whole = 0;
    }

    // Nines that carry are removed, as missing digits read as 0. If all were nines, a single 1
    // moves one place up: 9.99 to 1 decimal goes from 99 to 1 with whole 2, which is 10.
    void RoundUp() {
        while (digits.ends_with('9')) digits.pop_back();
        if (digits.empty()) {
            digits = "1";
            ++whole;
        } else {
            ++digits.back();
        }
    }

    char DigitAt(int place) const { return place >= 0 && place < int(digits.size()) ? digits[size_t(place)] : '0'; }
};

void AppendNumber(std::string& out, Decimal number, const NumberForm& form) {
    // Moving the point two places multiplies by 100 without error. It comes before rounding, so
    // the decimals of the form count in percent.
    if (form.percent) number.whole += 2;
    number.RoundTo(form.maxDecimals);
    // Tested after rounding, so that -0.004 with 2 decimals is written 0.00 without a sign.
    if (number.negative && !number.digits.empty()) out += '-';

    const int wholeDigits = std::max(number.whole, form.wholeDigits);
    // Starts below the first digit if zeros must lead: 7 as D2 has whole 1 and runs from -1 to 0,
    // giving "07".
    for (int i = number.whole - wholeDigits; i < number.whole; ++i) out += number.DigitAt(i);
    // The difference is negative for numbers like 1200, kept as 12 with whole 4; the form's
    // decimals, at least 0, then win.
    const int decimals = std::max(int(number.digits.size()) - number.whole, form.decimals);
    if (decimals > 0) out += '.';
    for (int i = 0; i < decimals; ++i) out += number.DigitAt(number.whole + i);
    if (form.percent) out += '%';
}

void AppendPlain(std::string& out, const FormatArg& argument) {
    std::visit(
        [&](auto value) {
            if constexpr (std::same_as<decltype(value), std::string_view>) {
                out += value;
            } else {
                out += ToText(value);
            }
        },
        argument.Get());
}

void AppendFormed(std::string& out, const FormatArg& argument, const NumberForm& form) {
    std::visit(
        [&](auto value) {
            // Strings ignore the form.
            if constexpr (std::same_as<decltype(value), std::string_view>) {
                out += value;
            } else if (std::isfinite(double(value))) {
                AppendNumber(out, Decimal(value), form);
            } else {
                out += ToText(value);
            }
        },
        argument.Get());
}

// Formats one pair of braces. Returns false if it is malformed.
bool AppendHole(std::string& out, std::string_view hole, std::span<const FormatArg> arguments) {
    const size_t colon = std::min(hole.find(':'), hole.size());
    const std::optional<int> index = ParseInt(hole.substr(0, colon));
    if (!index || *index < 0) return false;
    const bool known = size_t(*index) < arguments.size();
    if (colon == hole.size()) {
        if (known) AppendPlain(out, arguments[size_t(*index)]);
        return true;
    }
    // The form is read even if the argument is missing, so a malformed one is reported either way.
    const std::optional<NumberForm> form = ReadForm(hole.substr(colon + 1));
    if (form && known) AppendFormed(out, arguments[size_t(*index)], *form);
    return form.has_value();
}

bool AppendAll(std::string& out, std::string_view text, std::span<const FormatArg> arguments) {
    while (!text.empty()) {
        const size_t brace = std::min(text.find_first_of("{}"), text.size());
        out += text.substr(0, brace);
        text.remove_prefix(brace);
        if (text.empty()) break;
        // Doubled braces must be handled before holes: "{{0}}" becomes "{0}" and is not filled in.
        if (text.size() > 1 && text[0] == text[1]) {
            out += text[0];
            text.remove_prefix(2);
            continue;
        }
        const size_t end = text.find('}');
        if (text[0] == '}' || end == std::string_view::npos) return false;
        if (!AppendHole(out, text.substr(1, end - 1), arguments)) return false;
        text.remove_prefix(end + 1);
    }
    return true;
}

}   // namespace

std::string Format(std::string_view text, std::span<const FormatArg> arguments) {
    std::string out;
    if (AppendAll(out, text, arguments)) return out;
    Log(LogLevel::Error, "malformed text: ", text);
    return std::string(text);
}

}   // namespace engine
