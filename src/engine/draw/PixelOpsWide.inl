// A Sampler for the instruction sets that can gather. Included after `Lanes`, `Ints` (as many 32-bit numbers), and the
// functions Ramp, GatherPairs and Between have been defined.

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
        const Pairs upper = GatherPairs(_from, index), lower = GatherPairs(_from + _stride, index);
        const Words across = ShareOf(x), down = ShareOf(y);
        // Two channels of each pixel at a time, each in 16 bits.
        const Words even = Between(Between(Even(upper.Left), Even(lower.Left), down),
                                   Between(Even(upper.Right), Even(lower.Right), down), across);
        const Words odd = Between(Between(Odd(upper.Left), Odd(lower.Left), down),
                                  Between(Odd(upper.Right), Odd(lower.Right), down), across);
        return {decltype(Lanes::Value)(even | odd << 8)};
    }

private:
    static Ints Clamped(Ints value, Ints low, Ints high) {
        value = value < low ? low : value;
        return value > high ? high : value;
    }
    static Words Even(Words pixels) { return pixels & 0x00ff00ff; }
    static Words Odd(Words pixels) { return pixels >> 8 & 0x00ff00ff; }
    // The upper seven bits of the fraction, as a share of 32768 in both halves.
    static Words ShareOf(Ints coordinate) {
        const Words share = Words(coordinate) >> 1 & 0x7f00;
        return share | share << 16;
    }

    const uint32_t* _from;
    int32_t _stride;
    Words _x, _y;   // unsigned, because the lanes beyond a row's end may wrap around
    uint32_t _stepX, _stepY;
    Ints _minX, _maxX, _minY, _maxY;
};
