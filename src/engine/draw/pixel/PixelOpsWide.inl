// A Sampler for the instruction sets that can gather. Included after `Lanes`, `Ints` (as many 32-bit numbers), and the
// functions Ramp, GatherPairs and Between have been defined.

[[gnu::always_inline]] inline Ints Clamped(Ints value, Ints low, Ints high) {
    value = value < low ? low : value;
    return value > high ? high : value;
}

// Bilinear filtering of the four pixels around each point (x, y).
[[gnu::always_inline]] inline Lanes Filtered(const Pairs& upper, const Pairs& lower, Ints x, Ints y) {
    // The upper seven bits of the fraction, as a share of 32768 in both halves.
    Words across = Words(x) >> 1 & 0x7f00, down = Words(y) >> 1 & 0x7f00;
    across |= across << 16;
    down |= down << 16;
    // Two channels of each pixel at a time, each in 16 bits.
    constexpr uint32_t two = 0x00ff00ff;
    const Words even = Between(Between(upper.Left & two, lower.Left & two, down),
                               Between(upper.Right & two, lower.Right & two, down), across);
    const Words odd = Between(Between(upper.Left >> 8 & two, lower.Left >> 8 & two, down),
                              Between(upper.Right >> 8 & two, lower.Right >> 8 & two, down), across);
    return {decltype(Lanes::Value)(even | odd << 8)};
}

class Sampler {
public:
    explicit Sampler(const SampleLine& line)
        : _from(line.From),
          _stride(line.Stride),
          _x(Ramp() * static_cast<uint32_t>(line.StepX) + static_cast<uint32_t>(line.X)),
          _y(Ramp() * static_cast<uint32_t>(line.StepY) + static_cast<uint32_t>(line.Y)),
          _stepX(static_cast<uint32_t>(line.StepX) * Lanes::Count),
          _stepY(static_cast<uint32_t>(line.StepY) * Lanes::Count),
          _minX(Ints{} + line.MinX),
          _maxX(Ints{} + line.MaxX),
          _minY(Ints{} + line.MinY),
          _maxY(Ints{} + line.MaxY) {}

    [[gnu::always_inline]] Lanes Next() {
        const Ints x = Clamped(Ints(_x), _minX, _maxX), y = Clamped(Ints(_y), _minY, _maxY);
        _x += _stepX;
        _y += _stepY;
        const Ints index = (y >> 16) * _stride + (x >> 16);
        return Filtered(GatherPairs(_from, index), GatherPairs(_from + _stride, index), x, y);
    }

private:
    const uint32_t* _from;
    int32_t _stride;
    Words _x, _y;   // unsigned, because the lanes beyond a row's end may wrap around
    uint32_t _stepX, _stepY;
    Ints _minX, _maxX, _minY, _maxY;
};
