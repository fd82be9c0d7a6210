// The loops of PixelOps, written once. Included by each PixelOps*.cpp after it has defined `Lanes`: a number of pixels
// that the processor works on at a time, and `Sampler`, which reads that many along a line.

void Cover(uint32_t* to, int toStride, const uint32_t* from, int fromStride, int width, int height) {
    for (; height > 0; --height, to += toStride, from += fromStride) {
        int x = 0;
        for (; x + Lanes::Count <= width; x += Lanes::Count) {
            const Lanes over = Lanes::Load(from + x);
            Store(to + x, Add(over, Times(Lanes::Load(to + x), Uncovered(over))));
        }
        if (x == width) continue;
        const Lanes over = Lanes::LoadSome(from + x, width - x);
        StoreSome(to + x, Add(over, Times(Lanes::LoadSome(to + x, width - x), Uncovered(over))), width - x);
    }
}

void CoverTinted(uint32_t* to, int toStride, const uint32_t* from, int fromStride, int width, int height,
                 uint32_t tint) {
    const Lanes tints = Lanes::All(tint);
    for (; height > 0; --height, to += toStride, from += fromStride) {
        int x = 0;
        for (; x + Lanes::Count <= width; x += Lanes::Count) {
            const Lanes over = Times(Lanes::Load(from + x), tints);
            Store(to + x, Add(over, Times(Lanes::Load(to + x), Uncovered(over))));
        }
        if (x == width) continue;
        const Lanes over = Times(Lanes::LoadSome(from + x, width - x), tints);
        StoreSome(to + x, Add(over, Times(Lanes::LoadSome(to + x, width - x), Uncovered(over))), width - x);
    }
}

void CoverPlain(uint32_t* to, int toStride, int width, int height, uint32_t color) {
    const Lanes over = Lanes::All(color), rest = Uncovered(over);
    for (; height > 0; --height, to += toStride) {
        int x = 0;
        for (; x + Lanes::Count <= width; x += Lanes::Count) Store(to + x, Add(over, Times(Lanes::Load(to + x), rest)));
        if (x == width) continue;
        StoreSome(to + x, Add(over, Times(Lanes::LoadSome(to + x, width - x), rest)), width - x);
    }
}

void FadeBy(uint32_t* row, const uint32_t* mask, int width, bool inverted) {
    for (int x = 0; x < width; x += Lanes::Count) {
        const int count = width - x < Lanes::Count ? width - x : Lanes::Count;
        const Lanes rest = Uncovered(Lanes::LoadSome(mask + x, count));
        StoreSome(row + x, Times(Lanes::LoadSome(row + x, count), inverted ? rest : Inverse(rest)), count);
    }
}

void Sample(uint32_t* to, int count, const SampleLine& line) {
    Sampler sampler(line);
    for (; count > 0; count -= Lanes::Count, to += Lanes::Count)
        StoreSome(to, sampler.Next(), count < Lanes::Count ? count : Lanes::Count);
}

void CoverSampled(uint32_t* to, int count, const SampleLine& line, uint32_t tint) {
    Sampler sampler(line);
    const Lanes tints = Lanes::All(tint);
    for (; count > 0; count -= Lanes::Count, to += Lanes::Count) {
        const Lanes over = tint == 0xffffffff ? sampler.Next() : Times(sampler.Next(), tints);
        if (count >= Lanes::Count)
            Store(to, Add(over, Times(Lanes::Load(to), Uncovered(over))));
        else
            StoreSome(to, Add(over, Times(Lanes::LoadSome(to, count), Uncovered(over))), count);
    }
}
